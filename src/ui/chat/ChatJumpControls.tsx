import { type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { formatNumber, t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import { useStore } from '@/lib/store';
import { Glass, Icon, LeftToRight, Press, type PressProps, Txt, visualSide } from '../kit';
import { useTheme } from '../theme';

const FADE_MS = 150;
/** A chat that opens: what is in view is about to be read, and some buttons go again at once. */
const OPENING_MS = 400;
const SIDE = 44;
const MOST = 99;

export interface ChatJumpControlsHandle {
  /** `canReturn`: there is a place to go back to. */
  update: (show: boolean, canReturn: boolean) => void;
}

interface ChatJumpControlsProps {
  ref: Ref<ChatJumpControlsHandle>;
  id: string;
  /** How much of the timeline is covered from above: where no room is left, the buttons don't lie on the header. */
  top?: number;
  /** From the bottom of the timeline. */
  bottom?: number;
  startingAboveEnd: boolean;
  /** A mention is being looked for. */
  navigatingMention: boolean;
  onDown: () => void;
  onMention: () => void;
  onMentionMenu: () => void;
}

/** The round buttons above the timeline: to the next mention, and down. */
export function ChatJumpControls(props: ChatJumpControlsProps) {
  const { ref, id, top = 0, bottom = 12, navigatingMention } = props;
  const theme = useTheme();
  const [{ show, canReturn }, setState] = useState({
    show: props.startingAboveEnd,
    canReturn: false,
  });
  const [isOpening, setOpening] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setOpening(false), OPENING_MS);
    return () => clearTimeout(timer);
  }, []);
  useImperativeHandle(
    ref,
    () => ({
      update: (nextShow, nextReturn) =>
        setState((now) =>
          now.show === nextShow && now.canReturn === nextReturn
            ? now
            : { show: nextShow, canReturn: nextReturn },
        ),
    }),
    [],
  );
  const unread = useStore(({ chats }) => chats[id]?.unread ?? 0);
  const mentions = useStore(({ chats }) => chats[id]?.unread_mentions ?? 0);

  return (
    <View style={[styles.frame, { top }]}>
      <View style={[styles.column, visualSide('right', 12), { bottom }]}>
        {(mentions > 0 || navigatingMention) && (
          <Round
            isLate={isOpening}
            count={mentions}
            accessibilityLabel={t('chat.jumpMentionCount', { count: formatNumber(mentions) })}
            accessibilityState={{ busy: navigatingMention }}
            onPress={props.onMention}
            onLongPress={props.onMentionMenu}
          >
            <Txt w="bold" size={22} color={theme.accent} center>
              @
            </Txt>
          </Round>
        )}
        {(show || canReturn) && (
          <Round
            isLate={isOpening}
            count={unread}
            accessibilityLabel={commaList([
              t(canReturn ? 'chat.jumpReturn' : 'chat.jumpLatest'),
              unread > 0 && labelled(t('chat.unreadDivider'), formatNumber(unread)),
            ])}
            onPress={props.onDown}
          >
            <Icon name="down" size={23} color={theme.ink2} />
          </Round>
        )}
      </View>
    </View>
  );
}

interface RoundProps extends PressProps {
  count: number;
  /** Is seen a moment after it is there, if it still is by then. */
  isLate: boolean;
}

function Round({ count, isLate, children, ...press }: RoundProps) {
  const entering = FadeIn.duration(FADE_MS);
  return (
    <Animated.View
      entering={isLate ? entering.delay(OPENING_MS) : entering}
      exiting={isLate ? undefined : FadeOut.duration(FADE_MS)}
    >
      <Glass radius={SIDE / 2}>
        <Press {...press} style={styles.round}>
          {children}
        </Press>
      </Glass>
      <Count count={count} />
    </Animated.View>
  );
}

/** The button's own label says it to a screen reader. */
function Count({ count }: { count: number }) {
  const theme = useTheme();
  if (count < 1) return null;
  const text =
    count > MOST ? t('chat.unreadCountCap', { count: formatNumber(MOST) }) : formatNumber(count);
  return (
    <View style={styles.count} aria-hidden importantForAccessibility="no-hide-descendants">
      <LeftToRight
        style={[styles.pill, { backgroundColor: theme.accent, borderColor: theme.surface }]}
      >
        <Txt w="bold" size={11} color={theme.accentInk} center numberOfLines={1}>
          {text}
        </Txt>
      </LeftToRight>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    overflow: 'hidden',
    pointerEvents: 'box-none',
  },
  column: { position: 'absolute', gap: 12, alignItems: 'center', pointerEvents: 'box-none' },
  round: { width: SIDE, height: SIDE, alignItems: 'center', justifyContent: 'center' },
  count: {
    position: 'absolute',
    bottom: SIDE - 11, // large text grows away from the button's sign
    left: -10,
    right: -10,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  pill: { minWidth: 20, minHeight: 17, borderRadius: 9, borderWidth: 1, paddingHorizontal: 3 },
});
