import { Platform, StyleSheet, Text, View } from 'react-native';
import { isRTL, textDirection } from '@/i18n';
import { paragraphDirection } from '@/i18n/text';
import { Txt, type TxtProps } from '@/ui/kit/Txt';

export interface ChatPreviewProps {
  /** With a colon and a blank; '' for nobody. */
  sender: string;
  senderColor: string;
  text: string;
  lines: number;
  sensitive: boolean;
}

/** A browser would drop a common blank at the end of a line. */
const COLON = ':\u00a0';

/** What was last written in a chat, and by whom. */
export function ChatPreview({ sender, senderColor, text, lines, sensitive }: ChatPreviewProps) {
  const look: TxtProps = { size: 14.5, dim: 2, numberOfLines: lines, cacheText: !sensitive };
  const line = sender + text;
  const runsBothWays = textDirection(line) !== textDirection(text + sender);
  // A browser cuts a line off at its edge, where words that run the other way begin. So they get a line of their own.
  if (Platform.OS === 'web' && lines === 1 && runsBothWays) {
    const writingDirection = paragraphDirection(line, isRTL);
    const isTurned = (writingDirection === 'rtl') !== isRTL;
    return (
      <View style={styles.place}>
        <View style={[styles.parts, isTurned && styles.turned]}>
          <Txt {...look} color={senderColor} style={[styles.part, styles.sender]}>
            {sender.replace(/: $/, '')}
          </Txt>
          <Txt {...look} color={senderColor} style={[styles.part, { writingDirection }]}>
            {COLON}
          </Txt>
          <Txt {...look} style={[styles.part, styles.words]}>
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
  parts: {
    flexDirection: 'row',
    alignItems: 'baseline',
    alignSelf: 'flex-start',
    maxWidth: '100%',
  },
  turned: { flexDirection: 'row-reverse' },
  part: { flexShrink: 0, paddingHorizontal: 0 },
  sender: { maxWidth: '60%' },
  words: { flexShrink: 1, minWidth: 0 },
});
