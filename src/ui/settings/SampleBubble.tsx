import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { LeftToRight, Txt } from '../kit';

interface SampleBubbleProps {
  text: string;
  /** The user's own messages are on the right in every language, others on the left. */
  mine?: boolean;
  ink?: string;
  /** Background, corners and the largest width. */
  style: ViewStyle;
  /** Above the text. */
  children?: ReactNode;
}

/** A sample message in the user's text size. */
export function SampleBubble({ text, mine, ink, style, children }: SampleBubbleProps) {
  const size = usePrefs((prefs) => prefs.textSize);
  return (
    <LeftToRight>
      <View style={[styles.bubble, mine && styles.mine, style]}>
        {children}
        <Txt size={size} color={ink} textFlow="content">
          {text}
        </Txt>
      </View>
    </LeftToRight>
  );
}

const styles = StyleSheet.create({
  bubble: { alignSelf: 'flex-start', paddingHorizontal: 12, paddingVertical: 8 },
  mine: { alignSelf: 'flex-end' },
});
