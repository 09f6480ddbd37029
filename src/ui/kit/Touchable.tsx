import { Pressable, type PressableProps, StyleSheet, type ViewStyle } from 'react-native';
import type { StyleProp } from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { CALM, HELD } from './motion';

export interface TouchableProps extends Omit<PressableProps, 'style'> {
  style?: StyleProp<ViewStyle>;
}

/** Shrinks a little under the finger. The browser moves it: a list full of these costs nothing to set up. */
export function Touchable({ style, ...rest }: TouchableProps) {
  const isReduced = usePrefs(({ reduceMotion }) => reduceMotion);
  return (
    <Pressable
      {...rest}
      style={({ pressed }) => [style, pressed ? styles.held : !isReduced && styles.goingBack]}
    />
  );
}

const styles = StyleSheet.create({
  held: { transform: [{ scale: HELD }] },
  goingBack: {
    transitionProperty: 'transform',
    transitionDuration: `${CALM.duration}ms`,
    transitionTimingFunction: 'ease-out',
  } as ViewStyle,
});
