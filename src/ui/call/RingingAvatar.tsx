import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Avatar, useReducedMotion } from '../kit';
import { useAvatarSize } from '../kit/look/theme';

const SIZE = 120;
const BEAT = { duration: 1_600, easing: Easing.out(Easing.quad) };
const STRONGEST = 0.45;

interface RingingAvatarProps {
  name: string;
  seed: string;
  rings: boolean;
}

/** The person's picture. While it rings, a disc behind it lights up and fades. */
export function RingingAvatar({ name, seed, rings }: RingingAvatarProps) {
  const isStill = useReducedMotion();
  const disc = useAvatarSize(SIZE) + 8;
  const beat = useSharedValue(0);
  useEffect(() => {
    beat.set(0);
    if (rings && !isStill) beat.set(withRepeat(withTiming(1, BEAT), -1));
  }, [beat, isStill, rings]);
  const faded = useAnimatedStyle(() => ({ opacity: STRONGEST * (1 - beat.get()) }));
  return (
    <View style={[styles.place, { width: disc, height: disc }]}>
      {rings && <Animated.View style={[styles.disc, { borderRadius: disc / 2 }, faded]} />}
      <Avatar name={name} seed={seed} size={SIZE} />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', justifyContent: 'center', marginBottom: 8 },
  disc: { ...StyleSheet.absoluteFill, backgroundColor: '#fff' },
});
