import { memo } from 'react';
import { StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useTheme } from '../kit/look/theme';
import { ground } from './wallpaper-ground';

/** The picture is made for phones, up to this width. */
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
 * The picture behind a conversation. Browsers paint a background sooner than an image element. Wide
 * windows repeat the picture instead of enlarging it, mirrored each time so that the edges match.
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
