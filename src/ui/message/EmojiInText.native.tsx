import { StyleSheet, View } from 'react-native';
import { Emo } from './Emo';
import type { EmojiInTextProps } from './emoji-in-text-props';

/** Text aligns this view by its lower edge, because its content is positioned absolutely. */
export const EmojiInText = ({ id, alt, size }: EmojiInTextProps) => (
  <View
    role="img"
    aria-label={alt}
    style={{ width: size + 2, height: size, transform: [{ translateY: 0.18 * size }] }}
  >
    <View style={[StyleSheet.absoluteFill, styles.picture]}>
      <Emo id={id} size={size} alt={alt} />
    </View>
  </View>
);

const styles = StyleSheet.create({ picture: { alignItems: 'center', justifyContent: 'center' } });
