import { Platform, StyleSheet, Text, View } from 'react-native';
import { isRTL, textDirection } from '@/i18n';
import { Txt, type TxtProps } from './Txt';

export interface ChatPreviewProps {
  /** With its colon; '' for nobody. */
  sender: string;
  senderColor: string;
  text: string;
  lines: number;
  sensitive: boolean;
}

/** What was last written in a chat, and by whom. */
export function ChatPreview({ sender, senderColor, text, lines, sensitive }: ChatPreviewProps) {
  const look: TxtProps = { size: 14.5, dim: 2, numberOfLines: lines, cacheText: !sensitive };
  const direction = textDirection(sender);
  // A browser cuts a line off at its edge, where words that run the other way begin. So they get a line of their own.
  if (Platform.OS === 'web' && sender && lines === 1 && direction !== textDirection(text)) {
    return (
      <View style={styles.place}>
        <View style={[styles.pair, (direction === 'rtl') !== isRTL && styles.turned]}>
          <Txt {...look} color={senderColor} style={styles.sender}>
            {sender}
          </Txt>
          <Txt {...look} style={styles.words}>
            {text}
          </Txt>
        </View>
      </View>
    );
  }
  return (
    <Txt {...look} style={styles.place}>
      {sender ? <Text style={{ color: senderColor }}>{sender}</Text> : null}
      {text}
    </Txt>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, minWidth: 0 },
  pair: { flexDirection: 'row', alignSelf: 'flex-start', maxWidth: '100%' },
  turned: { flexDirection: 'row-reverse' },
  sender: { flexShrink: 0, maxWidth: '60%' },
  words: { flexShrink: 1, minWidth: 0 },
});
