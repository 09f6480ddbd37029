import { Image } from 'expo-image';
import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { GifPictureProps } from './gif-picture-props';

/**
 * An animated picture that can be stopped. Browsers always animate it, so its first frame is
 * painted on a canvas that is shown instead.
 */
export function GifPicture({ picture, isPlaying, fit }: GifPictureProps) {
  const still = useRef<HTMLCanvasElement>(null);
  const paint = () => {
    const canvas = still.current;
    const moving = canvas?.parentElement?.querySelector('img');
    if (!canvas || !moving) return;
    canvas.width = moving.naturalWidth;
    canvas.height = moving.naturalHeight;
    canvas.getContext('2d')?.drawImage(moving, 0, 0);
  };
  return (
    <>
      <Image
        key={String(isPlaying)}
        {...picture}
        contentFit={fit}
        accessible={false}
        onLoad={paint}
        style={[StyleSheet.absoluteFill, !isPlaying && styles.unseen]}
      />
      {!isPlaying && <canvas ref={still} style={{ ...FILL, objectFit: fit }} />}
    </>
  );
}

const FILL = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const;

const styles = StyleSheet.create({ unseen: { opacity: 0 } });
