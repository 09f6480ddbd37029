/*
 * Shows a GIF or a sticker that plays by itself or is started and stopped by presses, depending on
 * the `autoplayGif` preference. The tile sets the size, GifPicture fills it, and a small tag marks
 * a picture that stands still.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { SAID } from '../common/said';
import { Press, Txt } from '../kit';
import { GifPicture } from './GifPicture';
import { tileHeight } from './message-parts';
import { usePicture } from './use-picture';

const GIF_WIDTH = 230;
const STICKER = 150;

interface GifMediaProps {
  uri: string;
  protectedContent: boolean;
  w?: number;
  h?: number;
  sticker: boolean;
}

export function GifMedia({ uri, protectedContent, w = 200, h = 200, sticker }: GifMediaProps) {
  // When true, the press is disabled and the tile is announced as an image instead of a button.
  const playsAlways = usePrefs((prefs) => prefs.autoplayGif);
  // Local to this tile, so starting one picture leaves the others still.
  const [wasStarted, setWasStarted] = useState(false);
  const isPlaying = playsAlways || wasStarted;
  const picture = usePicture(uri, { protectedContent });
  // A sticker is 150 by 150 whatever `w` and `h` say, and is fitted whole. A GIF is 230 wide with
  // a height from its proportions, and is cropped to fill the tile.
  const size = sticker
    ? { width: STICKER, height: STICKER }
    : { width: GIF_WIDTH, height: tileHeight(GIF_WIDTH, { w, h, otherwise: 1 }, 100, 320) };
  return (
    <Press
      haptic={false}
      dim={false}
      disabled={playsAlways}
      accessibilityRole={playsAlways ? 'image' : 'button'}
      accessibilityLabel={t(sticker ? 'admin.chat.stickerId' : 'media.animatedGif')}
      onPress={() => setWasStarted(!wasStarted)}
      {...(playsAlways && SAID)}
      style={[styles.tile, size, !sticker && styles.rounded]}
    >
      <GifPicture picture={picture} isPlaying={isPlaying} fit={sticker ? 'contain' : 'cover'} />
      {!isPlaying && (
        <View style={styles.tag}>
          <Txt w="bold" size={11} color="#fff">
            {t('Bubble.gifBubble')}
          </Txt>
        </View>
      )}
    </Press>
  );
}

const styles = StyleSheet.create({
  tile: { maxWidth: '100%', overflow: 'hidden' },
  rounded: { borderRadius: 11 },
  tag: {
    position: 'absolute',
    top: 7,
    left: 7,
    paddingHorizontal: 6,
    borderRadius: 6,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});
