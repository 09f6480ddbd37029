/*
 * Lays the viewer's text over the video in two copies that let touches through to the player
 * below. An effect picks a random place for the moving copy at once and then at a fixed interval,
 * and writes it to two shared values. The animated style reads those values, so the copy moves
 * without a new React render. The fixed copy depends only on the frame's height.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { LeftToRight, Txt, useReducedMotion } from '../../kit';

/**
 * Longer than the glide, so the copy rests for about 8.4 seconds before it moves again.
 */
const EVERY_MS = 11_000;
const GLIDE = { duration: 2600, easing: Easing.inOut(Easing.quad) };
/** The space that the moving copy needs. */
const ROOM = { width: 170, height: 44 };
/** Where the moving copy starts, from the frame's corner. */
const START = 20;

interface WatermarkProps {
  text: string;
  /** The size of the frame that it covers. */
  width: number;
  height: number;
}

/** Shows who is watching, twice over the video: one copy moves, a faint one lies across it. */
export function Watermark({ text, width, height }: WatermarkProps) {
  const isReduced = useReducedMotion();
  const x = useSharedValue(START);
  const y = useSharedValue(START);
  // A new frame size starts this again: the copy heads at once for a place within the new size,
  // and the old timer is cleared so that two never run together.
  useEffect(() => {
    const move = () => {
      // A frame smaller than the copy gives 0, not a negative offset. With a width of 360, `right`
      // lies between 0 and 190.
      const to = (most: number) => Math.random() * Math.max(0, most);
      const [right, down] = [to(width - ROOM.width), to(height - ROOM.height)];
      // With reduced motion the copy still changes place, but jumps there instead of gliding.
      x.set(isReduced ? right : withTiming(right, GLIDE));
      y.set(isReduced ? down : withTiming(down, GLIDE));
    };
    move();
    const timer = setInterval(move, EVERY_MS);
    return () => clearInterval(timer);
  }, [height, isReduced, width, x, y]);
  const moved = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }],
  }));
  return (
    <View aria-hidden style={styles.cover}>
      <LeftToRight style={styles.fill}>
        <Animated.View style={[styles.moving, moved]}>
          <Txt w="bold" size={11.5} color="rgba(255,255,255,0.24)" style={styles.shadow}>
            {text}
          </Txt>
        </Animated.View>
        <View style={[styles.fixed, { bottom: height * 0.42 }]}>
          <Txt size={10} color="rgba(255,255,255,0.09)" style={styles.faintShadow}>
            {text}
          </Txt>
        </View>
      </LeftToRight>
    </View>
  );
}

/**
 * Without an offset the shadow surrounds the letters evenly, which sets pale text off from a
 * bright picture.
 */
const shadow = (color: string, radius: number) => ({
  textShadowColor: color,
  textShadowOffset: { width: 0, height: 0 },
  textShadowRadius: radius,
});

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  fill: { flex: 1 },
  moving: { position: 'absolute', top: 0, start: 0 },
  fixed: {
    position: 'absolute',
    start: 0,
    end: 0,
    alignItems: 'center',
    transform: [{ rotate: '-18deg' }],
  },
  shadow: shadow('rgba(0,0,0,0.34)', 1.5),
  faintShadow: shadow('rgba(0,0,0,0.18)', 1),
});
