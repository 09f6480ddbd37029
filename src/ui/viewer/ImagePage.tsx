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
  /** What the photo is called. */
  label: string;
  /** Where it comes from when the viewer opens, and returns to. */
  from?: Place;
  /** How far the viewer has come: from 0 to 1. */
  presence: SharedValue<number>;
  onTap: () => void;
  onClose: () => void;
  setPagingLocked: (pageKey: string, isLocked: boolean) => void;
}

/** Each press on "Try again" begins another cycle; from the second on the photo comes straight from the network. */
const FIRST_LOAD = { cycle: 0, failed: false };

/** A photo on the whole screen: enlarged by two fingers or two taps, moved by one, dragged away to close. */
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
            tabIndex={0} // what scrolls in a page must be reached by keys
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
 * Phones decode a photo as large as it is drawn, which would blur once it is enlarged: so it is drawn larger and
 * shown smaller. A browser keeps it whole.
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
