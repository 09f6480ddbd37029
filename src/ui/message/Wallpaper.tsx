import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme';

const background = ({ uri }: { uri: string }) =>
  ({
    backgroundImage: `url(${uri})`,
    backgroundSize: 'cover',
    backgroundPosition: 'center',
    pointerEvents: 'none',
  }) as ViewStyle;

const LIGHT = background(require('../../../assets/wallpaper-light.webp') as { uri: string });
const DARK = background(require('../../../assets/wallpaper-dark.webp') as { uri: string });

/** The picture behind a conversation. The browser has a background at hand sooner than a picture of its own. */
export const Wallpaper = memo(function Wallpaper() {
  const { dark } = useTheme();
  return <View style={[StyleSheet.absoluteFill, dark ? DARK : LIGHT]} />;
});
