import { Image } from 'expo-image';
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import darkPicture from '../../../assets/wallpaper-dark.webp';
import lightPicture from '../../../assets/wallpaper-light.webp';
import { useTheme } from '../theme';

/** The picture behind a conversation. */
export const Wallpaper = memo(function Wallpaper() {
  const { dark } = useTheme();
  return (
    <Image
      source={dark ? darkPicture : lightPicture}
      contentFit="cover"
      cachePolicy="memory"
      accessible={false}
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
    />
  );
});
