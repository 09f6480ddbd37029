import { Image } from 'expo-image';
import { use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { roundInitials } from '@/i18n/text';
import { useIsLate } from './loading/use-is-late';
import { useOnceOnline } from './loading/use-once-online';
import { keptStyle } from './look/kept-styles';
import { legible } from './look/legible';
import { useAvatarSize } from './look/theme';
import { isAtHand, noteAtHand, noteGone } from './pictures-at-hand';
import { PicturesWait } from './pictures-wait';
import { Txt } from './text/Txt';

const COLOURS = [
  '#0B7A63',
  '#3B6FB6',
  '#B5543C',
  '#7A4FB0',
  '#A27A12',
  '#2E8A9C',
  '#B03C6E',
  '#4F7A2E',
] as const;

const WHITE = '#ffffff';

/** The colour for a key, the same on every device. */
export function avatarColour(key: string): string {
  let hash = 0;
  for (let i = 0; i < key.length; i += 1) hash = (Math.imul(hash, 31) + key.charCodeAt(i)) | 0;
  return COLOURS[Math.abs(hash) % COLOURS.length] ?? COLOURS[0];
}

export interface AvatarProps {
  uri?: string | null;
  name: string;
  size?: number;
  /** The id of the person or chat. It keeps the colour when the name changes. */
  seed?: string;
  /** For people who have written in private: their picture isn't stored on the device. */
  isPrivate?: boolean;
}

const FADE_MS = 150;
/** After this time, a picture at hand has loaded, or the cache has lost it. */
const LATE_MS = 400;

/**
 * The picture of a person or a chat. Initials stand in for one that is missing or still loading.
 * One that is at hand appears at once, without initials or fading.
 */
export function Avatar({ uri, name, size = 48, seed, isPrivate = false }: AvatarProps) {
  const circle = circleOf(useAvatarSize(size));
  const waits = use(PicturesWait);
  const [outcome, setOutcome] = useState<{ uri: string; as: 'shown' | 'broken' }>();
  const result = outcome?.uri === uri ? outcome?.as : undefined;
  const known = uri && isAtHand(uri) ? 'shown' : result;
  const isLate = useIsLate(known === 'shown' && !result, LATE_MS);
  const cover = () => {
    if (!uri) return;
    noteAtHand(uri, isPrivate);
    setOutcome({ uri, as: 'shown' });
  };
  const giveUp = () => {
    if (!uri) return;
    noteGone(uri);
    setOutcome({ uri, as: 'broken' });
  };
  useOnceOnline(known === 'broken', () => setOutcome(undefined));
  return (
    <View style={[styles.place, circle]}>
      {(known !== 'shown' || isLate) && (
        <Initials name={name} size={size} colour={avatarColour(seed || name || '?')} />
      )}
      {uri && known !== 'broken' && (known || !waits) ? (
        <Image
          accessible={false}
          source={uri}
          contentFit="cover"
          transition={known ? 0 : FADE_MS}
          cachePolicy={isPrivate ? 'memory' : 'memory-disk'}
          recyclingKey={uri}
          onLoad={() => setTimeout(cover, FADE_MS)}
          onError={giveUp}
          style={[styles.picture, circle]}
        />
      ) : null}
    </View>
  );
}

/** Hidden from screen readers: the text beside it says the name. */
const Initials = ({ name, size, colour }: { name: string; size: number; colour: string }) => (
  <View aria-hidden style={[styles.initials, paintOf(legible(colour, WHITE))]}>
    <Txt
      w="bold"
      size={size * 0.36}
      color={WHITE}
      center
      numberOfLines={1}
      ellipsizeMode="clip"
      accessible={false}
      style={lineOf(size * 0.5)}
    >
      {roundInitials(name)}
    </Txt>
  </View>
);

const circleOf = keptStyle((side: number) => ({
  width: side,
  height: side,
  borderRadius: side / 2,
}));
const paintOf = keptStyle((backgroundColor: string) => ({ backgroundColor }));
const lineOf = keptStyle((lineHeight: number) => ({ lineHeight }));

const styles = StyleSheet.create({
  place: { overflow: 'hidden', flexShrink: 0 },
  initials: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  picture: { position: 'absolute' },
});
