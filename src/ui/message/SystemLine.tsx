import { StyleSheet, View } from 'react-native';
import { systemMessageText } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';
import { Txt } from '../kit';
import { useTheme } from '../theme';

/** Something that happened in the chat. In a support chat it is told without a name. */
export function SystemLine({ m, support }: { m: MessageRecord; support: boolean }) {
  const theme = useTheme();
  const backgroundColor = theme.dark ? 'rgba(0,0,0,0.35)' : 'rgba(40,70,50,0.28)';
  return (
    <View style={styles.row}>
      <View style={[styles.pill, { backgroundColor }]}>
        <Txt w="bold" size={12} color="#fff" center>
          {systemMessageText(m.text, support ? undefined : m.sender.name)}
        </Txt>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', paddingVertical: 6, paddingHorizontal: 24 },
  pill: { borderRadius: 10, paddingHorizontal: 10, paddingVertical: 2, maxWidth: '100%' },
});
