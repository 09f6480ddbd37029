/*
 * Shows a hidden message in one of two forms, depending on whether its text is there: a warning
 * above the pale text, or bars in place of the words with a note below.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { legible, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { TextIcon } from './TextIcon';

interface HiddenBlockProps {
  /**
   * Missing and empty text both lead to the bars.
   */
  text?: string;
  ink: string;
  /** Of the bubble. */
  background: string;
}

/** A message that moderation took out of sight; the team still gets its text. */
export function HiddenBlock({ text, ink, background }: HiddenBlockProps) {
  const theme = useTheme();
  if (text) {
    // Adjusted to the bubble's background, as the note lies directly on it.
    const warn = legible(theme.warn, background);
    return (
      <View style={styles.block}>
        <View style={styles.note}>
          <TextIcon name="lock" size={13} color={warn} />
          <Txt w="bold" size={12} color={warn} style={styles.words}>
            {t('Bubble.hiddenFromMembersPressAndHoldToBubble')}
          </Txt>
        </View>
        <Txt
          size={15.5}
          color={ink}
          textFlow="content"
          cacheText={false}
          selectable={false}
          style={styles.pale}
        >
          {text}
        </Txt>
      </View>
    );
  }
  // The number and widths of the bars are fixed, so they tell nothing about the length of the
  // hidden text.
  return (
    <View style={[styles.block, styles.empty]}>
      {BARS.map((width) => (
        <View key={width} style={[styles.bar, { width, backgroundColor: ink }]} />
      ))}
      <View style={styles.note}>
        <TextIcon name="lock" size={13} color={theme.ink3} />
        <Txt size={12} dim={3} style={styles.words}>
          {t('Bubble.contentHiddenUnderCommunityRulesBubble')}
        </Txt>
      </View>
    </View>
  );
}

/**
 * Each width is also the React key of its bar, so no two may be equal. In a block 210 wide, '70%'
 * gives a bar of 147.
 */
const BARS = ['95%', '70%', '82%'] as const;

const styles = StyleSheet.create({
  block: { gap: 4 },
  empty: { width: 210, maxWidth: '100%', gap: 6, paddingTop: 4 },
  note: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  words: { flexShrink: 1 },
  pale: { opacity: 0.7 },
  bar: { height: 11, borderRadius: 6, opacity: 0.13 },
});
