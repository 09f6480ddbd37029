import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import type { MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { dateNow } from '@/platform/time';
import { useSpokenArrivals } from '../chat/use-spoken-arrivals';
import { Txt, useReducedMotion } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { Heading } from './Heading';
import { latestLines, lineOf } from './message-line';
import type { ChatInView } from './use-chat-in-view';

const NONE: readonly never[] = [];
const ENTER = FadeIn.duration(180);
/** The strip counts as scrolled to its end up to this distance from it. */
const NEAR = 30;
const GAP = 6;

/** In the page, keys scroll it too. */
const byKeys = { tabIndex: 0 } as const;

interface RoomMessagesProps {
  chatId: string;
  chat: ChatInView;
}

/** The latest messages of the chat. It stays at its end until the user scrolls up. */
export function RoomMessages({ chatId, chat }: RoomMessagesProps) {
  const theme = useTheme();
  const isStill = useReducedMotion();
  const messages = useStore((state) => state.msgs[chatId]);
  const myId = useStore(({ me }) => me?.id);
  /**
   * Set while the user has scrolled up: the first line and the height from before. Keeps what they
   * read in place.
   */
  const [held, hold] = useState<{ from?: string; height: number } | null>(null);
  const lines = latestLines(messages ?? NONE, held?.from);
  const last = lines.at(-1);
  useSpokenArrivals(
    messages && lines.map((m) => ({ type: 'msg', key: m.id, m, own: m.sender.id === myId })),
  );
  /** Only messages after this time fade in. */
  const [openedAt] = useState(dateNow);
  const strip = useRef<ScrollView>(null);
  const isAtEnd = useRef(true);
  const toEnd = () => {
    if (isAtEnd.current) strip.current?.scrollToEnd({ animated: false });
  };
  const [wholeLines, measure] = useWholeLines(lines, chat.linesHeight);
  const maxHeight = held?.height ?? wholeLines;
  const isOwn = !!last && last.sender.id === myId;
  const isNew = !!last && last.created_at >= openedAt;
  const showNewLine = useEffectEvent(chat.showNewLine);
  useLayoutEffect(() => {
    if (isOwn) isAtEnd.current = true; // shows users their own new message
    if (isNew) showNewLine(isOwn);
  }, [isNew, isOwn, last?.id]);
  // A full strip loses a line for each new one, so its size can't tell. In a layout effect, since a
  // late scroll event would make it look scrolled up.
  useLayoutEffect(toEnd, [last?.id, maxHeight]);
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <Heading>{t('room.chatId')}</Heading>
      {lines.length === 0 ? (
        <Txt size={13.5} dim={3}>
          {t('room.theseMessagesAreSavedInTheGroupId')}
        </Txt>
      ) : (
        <ScrollView
          ref={strip}
          {...byKeys}
          aria-label={t('room.chatId')}
          nestedScrollEnabled
          keyboardShouldPersistTaps="handled"
          scrollEventThrottle={50}
          onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
            const below = contentSize.height - contentOffset.y - layoutMeasurement.height;
            isAtEnd.current = below < NEAR;
            hold(isAtEnd.current ? null : (held ?? { from: lines[0]?.id, height: maxHeight }));
          }}
          onContentSizeChange={toEnd}
          onLayout={({ nativeEvent: { layout } }) => {
            chat.measured({ heading: layout.y });
            toEnd();
          }}
          style={{ maxHeight }}
          contentContainerStyle={styles.lines}
        >
          {lines.map((message) => (
            <Animated.View
              key={message.id}
              onLayout={({ nativeEvent: { layout } }) => measure(message.id, layout.height)}
              entering={isStill || message.created_at < openedAt ? undefined : ENTER}
            >
              <Line message={message} />
            </Animated.View>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

/** The height of the last lines that fit whole into `most`. */
function useWholeLines(
  lines: readonly MessageRecord[],
  most: number,
): [height: number, measure: (id: string, height: number) => void] {
  const [heights, setHeights] = useState<Readonly<Record<string, number>>>({});
  const measure = (id: string, height: number) =>
    setHeights((before) => (before[id] === height ? before : { ...before, [id]: height }));
  let room = 0;
  for (const { id } of lines.toReversed()) {
    const next = room + (room > 0 ? GAP : 0) + (heights[id] ?? 0);
    if (next > most) break;
    room = next;
  }
  return [room > 0 ? room : most, measure];
}

function Line({ message }: { message: MessageRecord }) {
  const theme = useTheme();
  const { name, text } = lineOf(message);
  if (!name) {
    return (
      <Txt size={13} dim={3}>
        {text}
      </Txt>
    );
  }
  const before = labelled(name, '');
  return (
    <Txt size={14} textFlow="content" content={text}>
      <Txt w="bold" size={14} color={theme.accent}>
        {before}
      </Txt>
      {text}
    </Txt>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.l, padding: 12, gap: 6 },
  lines: { gap: GAP, paddingEnd: 8 }, // keeps lines of the other direction clear of the scroll bar
});
