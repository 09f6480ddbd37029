import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { direction } from '@/i18n';
import { commonDirection } from '@/i18n/text';
import { type Notice, useToast } from '@/lib/toast';
import { underWhite } from '../look/fills';
import { radius, useTheme } from '../look/theme';
import { CALM, useReducedMotion } from '../motion/motion';
import { columns } from '../screen/columns';
import { Txt } from '../text/Txt';
import { useNoticeFloor } from './notice-floor';

const BELOW = 400;
/** The space between a notice and what is below it. */
const GAP = 8;
const LEAVE_MS = 220;

function useKeyboardHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const listeners = [
      Keyboard.addListener('keyboardDidShow', (event) => setHeight(event.endCoordinates.height)),
      Keyboard.addListener('keyboardDidHide', () => setHeight(0)),
    ];
    return () => listeners.forEach((listener) => listener.remove());
  }, []);
  return height;
}

/**
 * The interface's direction, even if the text begins with a name in another script. But a text that
 * is wholly in another script, such as a message, keeps its own: else a name broken across two
 * lines would be out of order.
 */
function directionOf(text: string) {
  const common = commonDirection(text);
  return common === 'auto' ? direction : common;
}

/** Draws the current notice. The root needs one, and so does every window that covers the root. */
export function ToastHost() {
  const theme = useTheme();
  const notice = useToast((state) => state.notice);
  const [shown, setShown] = useState<Notice | null>(null);
  if (notice && notice !== shown) setShown(notice);

  const keyboard = useKeyboardHeight();
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const [end, usual] = keyboard > 0 ? [keyboard, 70] : [insets.bottom, 84];
  const floor = useNoticeFloor(height - insets.top - end) + GAP;
  const bottom = end + Math.max(usual, floor);
  const isReduced = useReducedMotion(false);
  const isShown = notice !== null;
  const [startsAt] = useState(isShown ? 0 : BELOW);
  const offset = useSharedValue(startsAt);
  useEffect(() => {
    const to = isShown ? 0 : BELOW;
    const timing = isShown ? CALM : { duration: LEAVE_MS };
    offset.set(isReduced ? to : withTiming(to, timing));
  }, [isReduced, isShown, offset]);
  useEffect(() => {
    if (isShown) return undefined;
    const timer = setTimeout(() => setShown(null), LEAVE_MS); // readable while it slides out
    return () => clearTimeout(timer);
  }, [isShown]);
  const slide = useAnimatedStyle(() => ({
    opacity: offset.get() > 300 ? 0 : 1,
    transform: [{ translateY: offset.get() }],
  }));

  if (shown === null) return null;
  const ok = theme.dark ? { fill: '#ECEFEE', ink: '#111' } : { fill: '#16201C', ink: '#fff' };
  const { fill, ink } =
    shown.kind === 'err' ? { fill: underWhite(theme, theme.danger), ink: '#fff' } : ok;
  return (
    <View style={[StyleSheet.absoluteFill, styles.frame]}>
      <Animated.View style={[styles.place, { bottom }, slide]}>
        <View style={[columns.panel, styles.box, { backgroundColor: fill }]}>
          <Txt size={14.5} color={ink} style={{ writingDirection: directionOf(shown.text) }}>
            {shown.text}
          </Txt>
        </View>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Without this, browsers scroll the whole page to the notice that waits below.
  frame: { overflow: 'hidden', pointerEvents: 'none' },
  place: { position: 'absolute', left: 16, right: 16 },
  box: { borderRadius: radius.m, paddingHorizontal: 16, paddingVertical: 12 },
});
