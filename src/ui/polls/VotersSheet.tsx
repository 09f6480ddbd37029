import { useEffect, useEffectEvent } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { VotersAnswer } from '@/lib/records';
import { Avatar, legible, Sheet, toast, Txt, useLoad } from '../kit';
import { useTheme } from '../theme';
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
  const voters = path`/chats/${chatId}/messages/${seq}/voters`;
  const { loaded } = useLoad(voters, () => ask<VotersAnswer>('GET', voters));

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
        loaded.value.options.map((option) => (
          <View key={option.id} style={styles.option}>
            <View style={styles.heading}>
              <Txt
                w="bold"
                color={legible(theme.accent, theme.surface)}
                textFlow="content"
                accessibilityRole="header"
                style={styles.shrinks}
              >
                {option.text}
              </Txt>
              <Txt size={13} dim={2}>
                {votesText(option.voters.length)}
              </Txt>
            </View>
            {option.voters.map(({ id, name }) => (
              <View key={id} style={styles.voter}>
                <Avatar size={32} seed={id} name={id.startsWith('anon_') ? '؟' : name} />
                <Txt numberOfLines={1} textFlow="content" style={styles.shrinks}>
                  {name}
                </Txt>
              </View>
            ))}
          </View>
        ))
      ) : (
        <ActivityIndicator color={theme.accent} style={styles.wait} />
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 14, paddingHorizontal: 20, paddingBottom: 8 },
  wait: { marginVertical: 24 },
  option: { gap: 6 },
  heading: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
  },
  voter: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 40 },
  shrinks: { flexShrink: 1 },
});
