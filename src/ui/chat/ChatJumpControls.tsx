/*
 * Shows up to two round buttons in a column over the timeline, each with a count. The parent tells
 * through `ref` whether the down button is offered, while the unread and mention counts come from
 * the store. The offer is kept as state here, so an update from the parent's scroll handling
 * renders these controls and not the whole conversation. Presses go back to the parent through the
 * callbacks.
 */
import { type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { formatNumber, t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import { useStore } from '@/lib/store';
import {
  Glass,
  Icon,
  LeftToRight,
  Press,
  type PressProps,
  Txt,
  useIsLate,
  visualSide,
  underWhite,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { useIsCramped } from './use-is-cramped';

const FADE_MS = 150;
/** Mentions in view are marked as read within this time, and need no button. */
const READ_MS = 600;
/**
 * Half of it is the corner radius, which makes the button round. The count's lower edge is at 44 -
 * 11 = 33, so the count overlaps the top 11 of the button and the rest stands out above it.
 */
const SIDE = 44;
/**
 * The highest count written out: 99 is shown as it is, 100 and more as the capped text made with
 * 99.
 */
const MOST = 99;

export interface ChatJumpControlsHandle {
  /** `canReturn`: the down button returns from a jump. No buttons before the first call. */
  update: (show: boolean, canReturn: boolean) => void;
}

interface ChatJumpControlsProps {
  ref: Ref<ChatJumpControlsHandle>;
  id: string;
  /** Height covered at the timeline's top: the buttons must not overlap the header. */
  top?: number;
  /** From the bottom of the timeline. */
  bottom?: number;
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
  // Undefined until the parent's first `update`, which is different from an offer with both flags
  // false: in that case the mention button can still appear.
  const [offer, setOffer] = useState<{ show: boolean; canReturn: boolean }>();
  useImperativeHandle(
    ref,
    () => ({
      // Returning the same object when neither flag has changed lets React skip the render, so the
      // parent may call this often.
      update: (show, canReturn) =>
        setOffer((now) =>
          now?.show === show && now.canReturn === canReturn ? now : { show, canReturn },
        ),
    }),
    [],
  );
  // Both counts are selected as plain numbers, so other changes to the chat's record don't render
  // the buttons. A chat that isn't in the store counts as 0.
  const unread = useStore(({ chats }) => chats[id]?.unread ?? 0);
  const mentions = useStore(({ chats }) => chats[id]?.unread_mentions ?? 0);
  // The wait starts with the first `update`, not at mount. If the mentions are read before it
  // ends, the button doesn't appear.
  const hasMentions = useIsLate(offer !== undefined && mentions > 0, READ_MS);
  const isCramped = useIsCramped();
  // Must stay below all the hooks, which have to run in the same order in every render.
  if (isCramped || !offer) return null;
  const { show, canReturn } = offer;

  // Either flag is enough for the down button; `canReturn` also changes its label.
  // `navigatingMention` keeps the mention button in place during the search, even if the count has
  // dropped to 0.
  return (
    <View style={[styles.frame, { top }]}>
      <View style={[styles.column, visualSide('right', 12), { bottom }]}>
        {(hasMentions || navigatingMention) && (
          <Round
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
}

/**
 * The count lies outside `Press`, as a sibling of the glass, and ignores touches. Everything in
 * the props except `count` and `children` is passed on to `Press`.
 */
function Round({ count, children, ...press }: RoundProps) {
  return (
    <Animated.View entering={FadeIn.duration(FADE_MS)} exiting={FadeOut.duration(FADE_MS)}>
      <Glass radius={SIDE / 2}>
        <Press {...press} style={styles.round}>
          {children}
        </Press>
      </Glass>
      <Count count={count} />
    </Animated.View>
  );
}

/** Hidden from screen readers: the button's label includes the count. */
function Count({ count }: { count: number }) {
  const theme = useTheme();
  if (count < 1) return null;
  const text =
    count > MOST ? t('chat.unreadCountCap', { count: formatNumber(MOST) }) : formatNumber(count);
  return (
    <View style={styles.count} aria-hidden importantForAccessibility="no-hide-descendants">
      <LeftToRight
        style={[
          styles.pill,
          { backgroundColor: underWhite(theme, theme.accent), borderColor: theme.surface },
        ]}
      >
        <Txt w="bold" size={11} color={theme.accentInk} center numberOfLines={1}>
          {text}
        </Txt>
      </LeftToRight>
    </View>
  );
}

/**
 * `frame` starts below the covered height and clips, so buttons that don't fit are cut off there
 * instead of overlapping the header. `box-none` lets touches beside the buttons reach the
 * messages.
 */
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
    bottom: SIDE - 11, // large text grows away from the icon
    left: -10,
    right: -10,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  pill: { minWidth: 20, minHeight: 17, borderRadius: 9, borderWidth: 1, paddingHorizontal: 3 },
});
