import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { LeftToRight, Txt } from '../kit';

interface SampleBubbleProps {
  text: string;
  /** The user's own stand at the right in every language, those of others at the left. */
  mine?: boolean;
  ink?: string;
  /** Background, corners and the most that it takes of the width. */
  style: ViewStyle;
  /** Above the text. */
  children?: ReactNode;
}

/** A message as large as the user has chosen, where there is no chat. */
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
