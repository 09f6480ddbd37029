/*
 * Fills the space behind a conversation with a bundled picture, chosen by the theme's `dark` flag,
 * which lets touches through.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useTheme } from '../kit/look/theme';
import { ground } from './wallpaper-ground';

/**
 * On native platforms `require` gives a number for a bundled image, hence the cast.
 */
const LIGHT = require('../../../assets/wallpaper-light.webp') as number;
const DARK = require('../../../assets/wallpaper-dark.webp') as number;

/** The picture behind a conversation. */
export const Wallpaper = memo(function Wallpaper() {
  const { dark } = useTheme();
  return (
    <Image
      source={dark ? DARK : LIGHT}
      contentFit="cover"
      cachePolicy="memory"
      accessible={false}
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, dark ? ground.dark : ground.light]}
    />
  );
});
