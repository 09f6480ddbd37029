import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { CALM, HELD } from './motion';

export interface TouchableProps extends Omit<PressableProps, 'style'> {
  style?: StyleProp<ViewStyle>;
}

type MenuRequest = GestureResponderEvent & { nativeEvent: { pointerType?: string } };

/**
 * Shrinks a little under the finger. The browser moves it: a list full of these costs nothing to set up.
 * What a long press does, the right button and the menu key do as well.
 */
export function Touchable({ style, ...rest }: TouchableProps) {
  const isReduced = usePrefs(({ reduceMotion }) => reduceMotion);
  const { onLongPress, disabled } = rest;
  const onContextMenu = (event: MenuRequest) => {
    event.preventDefault();
    if (event.nativeEvent.pointerType !== 'touch') onLongPress?.(event); // a finger that holds has done it already
  };
  return (
    <Pressable
      {...rest}
      {...(onLongPress && !disabled ? { onContextMenu } : {})}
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
