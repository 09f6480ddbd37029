import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, Platform, StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { t } from '@/i18n';
import { Icon, Press, Txt, useOnceOnline } from '../kit';
import { usePicture } from '../message/use-picture';
import { along, type Place, usePhotoHand } from './photo-hand';
import { PhotoTouch } from './PhotoTouch';

interface ImagePageProps {
  pageKey: string;
  uri: string;
  thumb?: string;
  protectedMedia: boolean;
  /** Whether it is the page in front. */
  active: boolean;
  width: number;
  height: number;
  /** How far the page in front is dragged up or down. */
  y: SharedValue<number>;
  /** The photo's label for screen readers. */
  label: string;
  /** Place of the small picture from which the photo opens, and to which it returns. */
  from?: Place;
  /** Progress of the viewer's opening, from 0 to 1. */
  presence: SharedValue<number>;
  onTap: () => void;
  onClose: () => void;
  setPagingLocked: (pageKey: string, isLocked: boolean) => void;
}

/** Each press on "Try again" starts another cycle. From the second on, all caches are skipped. */
const FIRST_LOAD = { cycle: 0, failed: false };

/** A full-screen photo. Two fingers or a double tap zoom it; one finger moves or closes it. */
export function ImagePage(props: ImagePageProps) {
  const { pageKey, uri, thumb, protectedMedia, active, width, height, y, label } = props;
  const { from, presence, onTap, onClose, setPagingLocked } = props;
  const [load, setLoad] = useState(FIRST_LOAD);
  /** Whether there is anything to see yet. */
  const [isThere, setThere] = useState(false);
  const [isHeld, setHeld] = useState(false);
  const isDirect = load.cycle > 0;
  const access = { protectedContent: protectedMedia, isActive: active };
  const photo = usePicture(uri, { ...access, isDirect });
  const small = usePicture(isDirect ? undefined : thumb, access);

  const hand = usePhotoHand({
    page: { width, height },
    dragged: y,
    onClose,
    onHeld: (next) => {
      setHeld(next);
      setPagingLocked(pageKey, next);
    },
  });
  const leave = useEffectEvent(() => setPagingLocked(pageKey, false));
  useEffect(() => () => leave(), []);

  const failedToLoad = () => {
    const isKeptCopy = (photo.source as { uri?: string } | null)?.uri !== uri;
    if (!isDirect && isKeptCopy) return setLoad({ cycle: 1, failed: false });
    setThere(false);
    setLoad({ ...load, failed: true });
    return hand.reset();
  };

  const retry = () => setLoad(({ cycle }) => ({ cycle: cycle + 1, failed: false }));
  useOnceOnline(load.failed, retry);

  const dragged = useAnimatedStyle(() => ({
    transform: [{ translateY: active ? y.get() : 0 }],
  }));
  const placed = useAnimatedStyle(() => {
    const own = { x: hand.x.get(), y: hand.y.get(), scale: hand.scale.get() };
    const { x, y: down, scale } = from ? along(from, own, presence.get()) : own;
    return { transform: [{ translateX: x }, { translateY: down }, { scale }] };
  });

  return (
    <PhotoTouch
      hand={hand}
      isActive={active}
      hasPhoto={!load.failed}
      isHeld={isHeld}
      onTap={onTap}
      style={{ width, height }}
    >
      <Animated.View style={[styles.fill, dragged]}>
        {load.failed ? (
          <Failure isActive={active} retry={retry} />
        ) : (
          <Animated.View
            accessible
            accessibilityRole="image"
            tabIndex={0} // scrollable content needs keyboard access
            accessibilityLabel={label}
            style={[styles.fill, styles.photo, placed]}
          >
            {!isThere && <ActivityIndicator color="#fff" style={styles.waiting} />}
            {thumb && !isDirect && (
              <Image
                {...small}
                contentFit="contain"
                onLoad={() => setThere(true)}
                style={styles.whole}
              />
            )}
            <Image
              key={load.cycle}
              {...photo}
              cachePolicy={photo.cachePolicy === 'none' ? 'none' : 'memory'}
              contentFit="contain"
              transition={120}
              onLoad={() => setThere(true)}
              onError={failedToLoad}
              style={styles.whole}
            />
          </Animated.View>
        )}
      </Animated.View>
    </PhotoTouch>
  );
}

function Failure({ isActive, retry }: { isActive: boolean; retry: () => void }) {
  const unavailable = t('file.mediaUnavailable');
  const again = t('common.tryAgain');
  return (
    <View style={[styles.fill, styles.middle]}>
      <Press
        accessibilityLabel={`${unavailable}. ${again}`}
        accessibilityLiveRegion="polite"
        aria-hidden={!isActive}
        onPress={retry}
        style={styles.failure}
      >
        <Icon name="alert" color="#fff" />
        <Txt color="#fff" center>
          {unavailable}
        </Txt>
        <Txt w="bold" color="#fff" center>
          {again}
        </Txt>
      </Press>
    </View>
  );
}

/**
 * Phones decode a photo at the size at which it is drawn, which would blur when zoomed. So it is
 * drawn larger and scaled down. Browsers keep all its pixels.
 */
const DETAIL = Platform.OS === 'web' ? 1 : 2;

const styles = StyleSheet.create({
  fill: { width: '100%', height: '100%' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  photo: { pointerEvents: 'none' },
  waiting: StyleSheet.absoluteFill,
  whole: {
    position: 'absolute',
    top: `${50 - 50 * DETAIL}%`,
    left: `${50 - 50 * DETAIL}%`,
    width: `${100 * DETAIL}%`,
    height: `${100 * DETAIL}%`,
    transform: [{ scale: 1 / DETAIL }],
  },
  failure: { alignItems: 'center', gap: 8, padding: 24 },
});
