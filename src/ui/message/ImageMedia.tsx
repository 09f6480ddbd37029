/*
 * Shows a picture in a tile, retries failed loads and at last offers "Try again". The `load` state
 * drives it: an error moves it on through afterError, a timer leads from `retrying` to the next
 * try, and a press or a return online starts a new cycle after `failed`. The same state decides
 * between the thumbnail and the full picture. A change of address starts all this afresh.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { t } from '@/i18n';
import { openViewer } from '../common/open-viewer';
import { Icon, Press, Txt, useOnceOnline } from '../kit';
import { useTheme } from '../kit/look/theme';
import { BubbleMediaTap, type OnMediaTouch } from './BubbleMediaTap';
import {
  afterError,
  FIRST_LOAD,
  isDirectLoad,
  nextCycle,
  nextTry,
  retryDelay,
  triesThumb,
} from './image-loading';
import { tileHeight } from './message-parts';
import { usePicture } from './use-picture';

export const TILE_WIDTH = 250;

interface ImageMediaProps {
  uri: string;
  thumb?: string;
  protectedContent: boolean;
  w?: number;
  h?: number;
  /** It is being sent. */
  pending?: boolean;
  chatId: string;
  /**
   * Without a number, a protected picture cannot be opened; one that has a number can.
   */
  seq?: number | null;
  radius?: number;
  /** What screen readers call it. */
  label: string;
  onMediaTouch?: OnMediaTouch;
  /** Reports touches on "Try again" to the bubble. */
  retryTouch?: ViewProps;
}

export function ImageMedia({
  uri,
  thumb,
  protectedContent,
  w = 1,
  h = 1,
  pending,
  chatId,
  seq,
  radius = 11,
  label,
  onMediaTouch,
  retryTouch,
}: ImageMediaProps) {
  const theme = useTheme();
  const hasThumb = !!thumb;
  const [load, setLoad] = useState(FIRST_LOAD);
  /** The first address shown. Later ones have the same picture; fading in would turn it pale. */
  const [firstShown, setFirstShown] = useState<string>();
  // Once sent, the picture has the server's address. The device's copy stays until that is loaded.
  const address = `${uri} ${thumb}`;
  const [loadedFrom, setLoadedFrom] = useState(address);
  // Done while rendering, not in an effect, so React renders again at once and the new address is
  // not shown with the old load state.
  if (loadedFrom !== address) {
    setLoadedFrom(address);
    // A copy, because `onError` compares load states by identity. With FIRST_LOAD itself, a late
    // error of the former address could pass for one of the new address.
    setLoad({ ...FIRST_LOAD });
  }
  // Only `retrying` sets a timer. The cleanup stops it when `load` changes or the tile goes away,
  // so an old timer cannot overwrite a newer state.
  useEffect(() => {
    if (load.phase !== 'retrying') return undefined;
    const timer = setTimeout(() => setLoad(nextTry(load)), retryDelay(load, hasThumb));
    return () => clearTimeout(timer);
  }, [load, hasThumb]);
  // Does the same as a press on "Try again", but without the user.
  useOnceOnline(load.phase === 'failed', () => setLoad(nextCycle(load)));

  // Only the tile may show the thumbnail; the viewer is given `uri` in any case.
  const picture = usePicture(triesThumb(load, hasThumb) ? thumb : uri, {
    protectedContent,
    isDirect: isDirectLoad(load, hasThumb),
  });
  // Shared by the picture and the failure notice, so the tile keeps its size when one replaces the
  // other.
  const tile = {
    width: TILE_WIDTH,
    height: tileHeight(TILE_WIDTH, { w, h, otherwise: 1 }, 120, 340),
    borderRadius: radius,
    backgroundColor: theme.surface2,
  };

  // Here a press starts a new cycle instead of opening the viewer. `retryTouch` sits on a View
  // around the Press, so it does not replace the Press's own handlers.
  if (load.phase === 'failed') {
    const unavailable = t('file.mediaUnavailable');
    const again = t('common.tryAgain');
    return (
      <View {...retryTouch}>
        <Press
          haptic={false}
          accessibilityLabel={`${unavailable}. ${again}`}
          accessibilityLiveRegion="polite"
          onPress={() => setLoad(nextCycle(load))}
          style={[styles.tile, styles.failed, tile]}
        >
          <Icon name="alert" color={theme.ink3} />
          <Txt size={13} dim={2} center>
            {unavailable}
          </Txt>
          <Txt size={13} w="bold" color={theme.accent} center>
            {again}
          </Txt>
        </Press>
      </View>
    );
  }

  // The image's key holds the cycle and the try, so each new attempt mounts a fresh image. When
  // only the address changes and both numbers stay the same, the image is kept, along with its old
  // picture. The first address fades in over 180 ms, later ones appear at once.
  return (
    <BubbleMediaTap
      onMediaTouch={onMediaTouch}
      label={label}
      open={(picture) => openViewer({ uri, chatId, seq }, picture)}
      disabled={protectedContent && seq == null}
    >
      <View style={[styles.tile, tile]}>
        <Image
          key={`${load.cycle} ${load.tries}`}
          {...picture}
          recyclingKey={null} // keeps the old picture until the next one is loaded
          contentFit="cover"
          transition={firstShown === undefined || firstShown === address ? 180 : 0}
          onLoad={() => setFirstShown((first) => first ?? address)}
          accessible={false}
          onError={() =>
            // Ignores errors of an earlier attempt.
            setLoad((now) => (now === load && now.phase === 'loading' ? afterError(now) : now))
          }
          style={StyleSheet.absoluteFill}
        />
        {pending && (
          <View style={[StyleSheet.absoluteFill, styles.veil]}>
            <View style={styles.waits}>
              <Icon name="clock" size={20} color="#fff" />
            </View>
          </View>
        )}
      </View>
    </BubbleMediaTap>
  );
}

/**
 * `veil` darkens the whole tile while the picture is being sent, and `waits` is the darker square
 * behind the clock, which keeps the white icon visible on a bright picture.
 */
const styles = StyleSheet.create({
  tile: { maxWidth: '100%', overflow: 'hidden' },
  failed: { alignItems: 'center', justifyContent: 'center', gap: 4, padding: 8 },
  veil: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.25)',
  },
  waits: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
