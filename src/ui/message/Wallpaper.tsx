import { memo } from 'react';
import { StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useTheme } from '../kit/look/theme';
import { ground } from './wallpaper-ground';

/** The picture is made for a phone. */
const WIDEST = 480;

const background = ({ uri }: { uri: string }) =>
  ({
    flex: 1,
    backgroundImage: `url(${uri})`,
    backgroundSize: 'cover',
    backgroundPosition: 'center',
  }) as ViewStyle;

const LIGHT = background(require('../../../assets/wallpaper-light.webp') as { uri: string });
const DARK = background(require('../../../assets/wallpaper-dark.webp') as { uri: string });

/**
 * The picture behind a conversation. The browser has a background at hand sooner than a picture of its own. In a wide
 * window it isn't blown up but repeated, each time the other way round, so that the edges meet.
 */
export const Wallpaper = memo(function Wallpaper() {
  const { dark } = useTheme();
  const { width } = useWindowDimensions();
  const times = Math.ceil(width / WIDEST);
  return (
    <View style={[styles.whole, dark ? ground.dark : ground.light]}>
      {Array.from({ length: times }, (_, place) => (
        <View key={place} style={[dark ? DARK : LIGHT, place % 2 === 1 && styles.turned]} />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  whole: { ...StyleSheet.absoluteFill, flexDirection: 'row', pointerEvents: 'none' },
  turned: { transform: [{ scaleX: -1 }] },
});
