import type { ReactNode } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';

interface SentenceProps {
  /** What is heard in place of the pieces. */
  says: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** What is drawn in pieces, such as the columns of a row, and heard as one sentence. */
export function Sentence({ says, style, children }: SentenceProps) {
  return (
    <View
      accessible
      accessibilityLabel={says}
      // A browser's readers take a name in place of the content only where that counts as one picture.
      role={Platform.select({ web: 'img' })}
      style={style}
    >
      {children}
    </View>
  );
}
