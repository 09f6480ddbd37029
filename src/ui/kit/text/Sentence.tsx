import type { ReactNode } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';

interface SentenceProps {
  /** What screen readers say in place of the pieces. */
  says: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Content that is drawn in pieces, such as the columns of a row, and read out as one sentence. */
export function Sentence({ says, style, children }: SentenceProps) {
  return (
    <View
      accessible
      accessibilityLabel={says}
      // In browsers, only images have their label read out in place of their content.
      role={Platform.select({ web: 'img' })}
      style={style}
    >
      {children}
    </View>
  );
}
