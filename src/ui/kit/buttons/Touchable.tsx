import {
  type GestureResponderEvent,
  type PointerEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { CALM, HELD } from '../motion/motion';

export interface TouchableProps extends Omit<PressableProps, 'style'> {
  style?: StyleProp<ViewStyle>;
}

type MenuRequest = GestureResponderEvent & { nativeEvent: { pointerType?: string } };

/** Shows a press without the page's default delay. Phones don't know the prop. */
const atOnce = { delayPressIn: 0 } as object;

const STRAY = 10;

/** Where and when the pointer last went down, and whether a long press has followed. */
let down = { time: 0, x: 0, y: 0, isLong: false };

const noteDown = ({ nativeEvent }: { nativeEvent: object }) => {
  const { timeStamp: time, pageX: x, pageY: y } = nativeEvent as MouseEvent;
  down = { time, x, y, isLong: false };
};

/** Detects a long press by the events' own times, since a busy page may run its timer too late. */
function wasHeld({ nativeEvent }: { nativeEvent: object }, delay: number): boolean {
  const { detail, timeStamp, pageX, pageY } = nativeEvent as MouseEvent;
  const isByPointer = detail > 0;
  const hasStayed = Math.hypot(pageX - down.x, pageY - down.y) <= STRAY;
  return isByPointer && hasStayed && timeStamp - down.time >= delay;
}

/**
 * Shrinks a little under the finger, by CSS: a list full of these costs nothing to set up. The
 * right mouse button and the menu key do what a long press does.
 */
export function Touchable({ style, ...rest }: TouchableProps) {
  const isReduced = usePrefs(({ reduceMotion }) => reduceMotion);
  const { onPress, onLongPress, onPointerDown, onTouchEnd, delayLongPress, disabled } = rest;
  const onContextMenu = (event: MenuRequest) => {
    event.preventDefault();
    if (event.nativeEvent.pointerType !== 'touch') onLongPress?.(event); // else it has already run
  };
  const withMenu = onLongPress &&
    !disabled && {
      onContextMenu,
      onPointerDown: (event: PointerEvent) => {
        noteDown(event);
        onPointerDown?.(event);
      },
      onLongPress: (event: GestureResponderEvent) => {
        down.isLong = true;
        onLongPress(event);
      },
      onTouchEnd: (event: GestureResponderEvent) => {
        if (down.isLong) event.preventDefault(); // else it clicks what has opened beneath
        onTouchEnd?.(event);
      },
      onPress: (event: GestureResponderEvent) =>
        (wasHeld(event, delayLongPress ?? Infinity) ? onLongPress : onPress)?.(event),
    };
  return (
    <Pressable
      {...atOnce}
      {...rest}
      {...withMenu}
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
