import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { jumpFlashSerial, subscribeJumpFlash } from '@/lib/jump-flash';
import { useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';

const STRENGTH = 0.22;
const easing = Easing.out(Easing.quad);

/** Lights up a row of the timeline that somebody has jumped to. */
export function JumpFlashSlot({ chatId, seq }: { chatId: string; seq: number }) {
  const serial = useSyncExternalStore(
    (listener) => subscribeJumpFlash(chatId, seq, listener),
    () => jumpFlashSerial(chatId, seq),
  );
  return serial !== 0 && <JumpFlash key={serial} />;
}

/** Keyboard navigation in the page finds the message by it. */
const LIT: object = { dataSet: { lit: '' } };

function JumpFlash() {
  const theme = useTheme();
  // With reduced motion, a steady light of the same length replaces the flash.
  const isSteady = useReducedMotion();
  const light = useSharedValue(isSteady ? 1 : 0);
  useEffect(() => {
    if (isSteady) return;
    const rise = withTiming(1, { duration: 150, easing });
    light.set(withSequence(rise, withTiming(0, { duration: 900, easing })));
  }, [isSteady, light]);
  const lit = useAnimatedStyle(() => ({ opacity: STRENGTH * light.get() }));
  return (
    <Animated.View
      {...LIT}
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, { backgroundColor: theme.gold }, lit]}
    />
  );
}
