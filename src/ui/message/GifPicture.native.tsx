import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import type { GifPictureProps } from './gif-picture-props';

/** An animated picture that can be stopped. */
export const GifPicture = ({ picture, isPlaying, fit }: GifPictureProps) => (
  <Image
    key={String(isPlaying)}
    {...picture}
    autoplay={isPlaying}
    contentFit={fit}
    accessible={false}
    style={StyleSheet.absoluteFill}
  />
);
