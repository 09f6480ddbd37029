/*
 * Opens a sheet with the voters of one poll, grouped by option. The answer is loaded when the
 * sheet is mounted, with a spinner until it arrives; a failure shows a toast and closes the sheet.
 * The loaded options are flattened into one list of rows, which is drawn in growing slices.
 */
import { memo, useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { VotersAnswer } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Avatar, legible, Sheet, Txt, useLoad } from '../kit';
import { useTheme } from '../kit/look/theme';
import { votesText } from './poll-rules';

interface VotersSheetProps {
  chatId: string;
  seq: number;
  question: string;
  onClose: () => void;
}

/** Who voted for what. */
export function VotersSheet({ chatId, seq, question, onClose }: VotersSheetProps) {
  const theme = useTheme();
  // The key names both chat and message, since the answer depends on both.
  const { loaded } = useLoad(`${chatId} ${seq}`, () =>
    ask('GET /chats/:id/messages/:seq/voters', { id: chatId, seq }),
  );

  // As an effect event it sees the latest onClose without being a dependency. Otherwise the new
  // function that PollCard passes on each render would run the effect again and repeat the toast.
  const giveUp = useEffectEvent((error: unknown) => {
    toast(errText(error), 'err');
    onClose();
  });
  useEffect(() => {
    if (loaded.kind === 'failed') giveUp(loaded.error);
  }, [loaded]);

  return (
    <Sheet open onClose={onClose} accessibilityLabel={question} bodyStyle={styles.body}>
      <Txt w="bold" size={17} numberOfLines={2} textFlow="content" accessibilityRole="header">
        {question}
      </Txt>
      {loaded.kind === 'ready' ? (
        <Voters {...loaded.value} />
      ) : (
        <ActivityIndicator color={theme.accent} style={styles.wait} />
      )}
    </Sheet>
  );
}

/** Rows drawn at once, to fill the sheet. There may be thousands, so the others follow in steps. */
const AT_FIRST = 20;
/**
 * With 200 rows the list grows from 20 to 80, 140 and 200, in three steps.
 */
const PIECE = 60;
const PAUSE_MS = 50;

function Voters({ options }: VotersAnswer) {
  // Each option is followed by its voters. Someone who chose several options appears under each of
  // them, so the key needs the option's id too.
  const rows = options.flatMap(({ id, text, voters }) => [
    <OptionRow key={id} text={text} votes={voters.length} />,
    ...voters.map((voter) => <VoterRow key={`${id} ${voter.id}`} {...voter} />),
  ]);
  const [shown, setShown] = useState(AT_FIRST);
  const isWhole = shown >= rows.length;
  // Depends on isWhole and not on shown, so one timer runs through all the steps and is cleared
  // once every row is included.
  useEffect(() => {
    if (isWhole) return undefined;
    const timer = setInterval(() => setShown((before) => before + PIECE), PAUSE_MS);
    return () => clearInterval(timer);
  }, [isWhole]);
  // The last step may go past the end, which slice allows.
  return rows.slice(0, shown);
}

/**
 * The elements are made anew at each step; memo spares the rows already drawn from rendering
 * again.
 */
const OptionRow = memo(function OptionRow({ text, votes }: { text: string; votes: number }) {
  const theme = useTheme();
  return (
    <View style={styles.option}>
      <Txt
        w="bold"
        color={legible(theme.accent, theme.surface)}
        textFlow="content"
        accessibilityRole="header"
        style={styles.shrinks}
      >
        {text}
      </Txt>
      <Txt size={13} dim={2} style={styles.count}>
        {votesText(votes)}
      </Txt>
    </View>
  );
});

/**
 * Ids that start with "anon_" get a question mark in the avatar, while the name beside it stays.
 */
const VoterRow = memo(function VoterRow({ id, name }: { id: string; name: string }) {
  return (
    <View style={styles.voter}>
      <Avatar size={32} seed={id} name={id.startsWith('anon_') ? '؟' : name} />
      <Txt numberOfLines={1} textFlow="content" style={styles.shrinks}>
        {name}
      </Txt>
    </View>
  );
});

const styles = StyleSheet.create({
  body: { paddingHorizontal: 20, paddingBottom: 8 },
  wait: { marginVertical: 24 },
  option: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 14,
  },
  voter: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  shrinks: { flexShrink: 1 },
  count: { flexShrink: 0 },
});
