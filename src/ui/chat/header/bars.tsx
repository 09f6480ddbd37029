/** The bars below a chat's title. */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeOut } from 'react-native-reanimated';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { useStore } from '@/lib/store';
import {
  CutText,
  Glass,
  Icon,
  Press,
  Txt,
  underWhite,
  useLineHeight,
  useReducedMotion,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { quotedText } from '../../message/quoted-text';
import { setHiddenSenders } from '../people/hidden-senders';
import { useIsCramped } from '../use-is-cramped';
import { shownPin } from './pins';
import { useStoredMessage } from './use-stored-message';

/**
 * Built once and shared by the bars here; a bar takes 180 ms to fade out.
 */
const EXIT = FadeOut.duration(180);

/** Appears without a fade, which would begin as an empty band. */
function Bar({ children }: { children: ReactNode }) {
  // With reduced motion there is no exit animation, so the bar vanishes at once.
  const isStill = useReducedMotion();
  return (
    <Animated.View exiting={isStill ? undefined : EXIT} style={styles.inset}>
      {children}
    </Animated.View>
  );
}

/**
 * Keeps no state: the header decides when the bar is there, and the whole bar is one button. The
 * pill at its end is only drawn and has no press of its own.
 */
export function VoiceRoomBar({ onPress }: { onPress: () => void }) {
  const theme = useTheme();
  const { accentInk } = theme;
  // One colour serves as the bar's background and as the pill's text, while accentInk serves as
  // the bar's text and the pill's background. Change them as a pair, or one of the two becomes
  // hard to read.
  const accent = underWhite(theme, theme.accent);
  return (
    <Bar>
      <Press onPress={onPress} style={[styles.room, { backgroundColor: accent }]}>
        <Icon name="mic" color={accentInk} />
        <View style={styles.texts}>
          <Txt w="bold" color={accentInk} numberOfLines={1}>
            {t('chat.liveVoiceRoomId')}
          </Txt>
          <Txt size={12.5} color={accentInk} numberOfLines={1}>
            {t('chat.tapToJoinAndListenId')}
          </Txt>
        </View>
        <View style={[styles.join, { backgroundColor: accentInk }]}>
          <Txt w="bold" size={13} color={accent}>
            {t('explore.joinExplore')}
          </Txt>
        </View>
      </Press>
    </Bar>
  );
}

/**
 * The common form of ScopeBar and HiddenPeopleBar: a text and one action. It doesn't close itself;
 * it goes when its parent stops drawing it.
 */
function PeopleBar({
  text,
  action,
  onPress,
}: {
  text: string;
  action: string;
  onPress: () => void;
}) {
  const theme = useTheme();
  return (
    <Bar>
      <Glass radius={14} style={styles.people}>
        <Icon name="users" size={20} color={theme.accent} />
        <Txt size={13.5} numberOfLines={2} style={styles.texts}>
          {text}
        </Txt>
        <Press onPress={onPress} style={styles.action}>
          <Txt w="bold" size={13.5} color={theme.accent}>
            {action}
          </Txt>
        </Press>
      </Glass>
    </Bar>
  );
}

/** Names the people to whom the timeline is limited. */
export function ScopeBar({
  names,
  onShowAll,
}: {
  names: readonly string[];
  onShowAll: () => void;
}) {
  // An unknown name arrives as '', and the general word for a member is shown instead. So ['']
  // still reads as one person, while two or more entries show only their number.
  const [name = ''] = names;
  const text =
    names.length === 1
      ? t('chat.youOnlySeeMessagesFromId', {
          arg1: name ? localizeDisplayName(name) : t('explore.memberExplore'),
        })
      : t('chat.youOnlySeeMessagesFromPeopleId', { length: names.length });
  return <PeopleBar text={text} action={t('chat.showAllId')} onPress={onShowAll} />;
}

/** Says how many people's messages the user has hidden in this chat. */
export function HiddenPeopleBar({
  chatId,
  count,
  onGone,
}: {
  chatId: string;
  count: number;
  onGone: () => void;
}) {
  const text =
    count === 1
      ? t('chat.messagesFromOnePersonAreHiddenId')
      : t('chat.messagesFromPeopleAreHiddenId', { length: count });
  // An empty list unhides everybody in this chat at once, not one person at a time. The caller is
  // told afterwards.
  const show = () => {
    setHiddenSenders(chatId, []);
    onGone();
  };
  return <PeopleBar text={text} action={t('chat.showMessagesId')} onPress={show} />;
}

/**
 * One shared empty list stands in for pins or messages that the store doesn't have, so renders
 * don't create new ones.
 */
const NONE: readonly never[] = [];
/**
 * These two sizes are used for the texts and for the reserved height. Changing a size only at the
 * text would make that height wrong.
 */
const LABEL = 13;
const MESSAGE = 13.5;

/** The chat's pinned messages, one at a time. */
export function PinnedBar({
  chatId,
  onJump,
  isHidden,
  onGone,
}: {
  chatId: string;
  onJump: (seq: number) => void;
  isHidden: boolean;
  onGone: () => void;
}) {
  const theme = useTheme();
  const pins = useStore((state) => state.pins[chatId]) ?? NONE;
  const messages = useStore((state) => state.msgs[chatId]) ?? NONE;
  const isCramped = useIsCramped();
  // Only ever grows; shownPin takes the remainder. With three pins, four taps show place 1, which
  // reads as the second of three.
  const [taps, setTaps] = useState(0);
  /** The pins that the user has dismissed. The bar returns when the pins change. */
  const [dismissed, setDismissed] = useState('');
  // Keeps its height without the message, which loads late: the timeline below must not move.
  const minHeight = useLineHeight(LABEL) + useLineHeight(MESSAGE);
  const pin = shownPin(pins, messages, taps);
  // Asks the device only if the timeline lacks the message; 0 asks for nothing. This and the other
  // hooks must stay above the early return, since React needs the same hooks at each render.
  const stored = useStoredMessage(chatId, pin && !pin.message ? pin.seq : 0);
  // The pins as one text, such as "12,40". A new pin 57 makes it "12,40,57", which no longer
  // equals the dismissed text, so the bar returns. Pins with deleted messages are included, though
  // shownPin skips them.
  const all = pins.join(',');
  // Hiding happens in here and not by unmounting, so the place and the dismissal survive a scope
  // or a cramped screen.
  if (isHidden || isCramped || !pin || all === dismissed) return null;

  // The stored message fills in only while the timeline has none. If both are missing, the bar
  // keeps its label and height.
  const { seq, message = stored, place, count } = pin;
  // Jumps to the pin on show, then moves on: with pins 12 and 40, the first tap goes to 12 and
  // leaves 40 in the bar.
  const jump = () => {
    onJump(seq);
    setTaps(taps + 1);
  };
  return (
    <Bar>
      <Glass radius={14} clip style={styles.pinned}>
        <Press haptic={false} onPress={jump} style={styles.pin}>
          <View style={[styles.stripe, { backgroundColor: theme.accent }]} />
          <View style={[styles.texts, styles.pinTexts, { minHeight }]}>
            <Txt w="bold" size={LABEL} color={theme.accent} numberOfLines={1}>
              {count > 1
                ? t('chat.pinnedMessageOfId', { arg1: place + 1, length: count })
                : t('chat.pinnedMessageId')}
            </Txt>
            {message && (
              <CutText size={MESSAGE} lines={1} textFlow="content" cacheText={false}>
                {quotedText(message)}
              </CutText>
            )}
          </View>
        </Press>
        <Press
          haptic={false}
          hitSlop={6}
          accessibilityLabel={t('chat.hidePinned')}
          onPress={() => {
            // Lost on unmount, so the dismissal isn't remembered beyond this mount.
            setDismissed(all);
            onGone();
          }}
          style={styles.close}
        >
          <Icon name="close" size={18} color={theme.ink2} />
        </Press>
      </Glass>
    </Bar>
  );
}

/**
 * The minWidth of 0 on the texts lets long lines be cut instead of widening the row.
 */
const styles = StyleSheet.create({
  inset: { marginHorizontal: 8 },
  texts: { flex: 1, minWidth: 0 },
  pinTexts: { justifyContent: 'center' },
  room: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: 14,
    paddingHorizontal: 14,
    paddingVertical: 6,
  },
  join: { borderRadius: 14, paddingHorizontal: 14, paddingVertical: 4 },
  people: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 12,
  },
  action: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 12, maxWidth: '45%' },
  pinned: { minHeight: 46, flexDirection: 'row', alignItems: 'center', paddingEnd: 6 },
  pin: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 10,
    paddingVertical: 6,
  },
  stripe: { width: 3, alignSelf: 'stretch', borderRadius: 2 },
  close: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});
