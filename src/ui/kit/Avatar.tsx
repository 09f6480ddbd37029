import { Image } from 'expo-image';
import { use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { avatarInitials } from '@/i18n/text';
import { keptStyle } from '../kept-styles';
import { useAvatarSize } from '../theme';
import { legible } from './legible';
import { PicturesWait } from './pictures-wait';
import { Txt } from './Txt';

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

/** The same key has the same colour on every device. */
export function avatarColour(key: string): string {
  let hash = 0;
  for (let i = 0; i < key.length; i += 1) hash = (Math.imul(hash, 31) + key.charCodeAt(i)) | 0;
  return COLOURS[Math.abs(hash) % COLOURS.length] ?? COLOURS[0];
}

export interface AvatarProps {
  uri?: string | null;
  name: string;
  size?: number;
  /** The id of the person or chat: its colour stays when the name changes. */
  seed?: string;
}

export function Avatar({ uri, name, size = 48, seed }: AvatarProps) {
  const side = useAvatarSize(size);
  const circle = circleOf(side);
  const [broken, setBroken] = useState<string>();
  const waits = use(PicturesWait);
  if (uri && waits) return <View style={circle} />;
  if (uri && uri !== broken) {
    return (
      <Image
        accessible={false}
        source={uri}
        contentFit="cover"
        transition={150}
        cachePolicy="memory-disk"
        recyclingKey={uri}
        onError={() => setBroken(uri)}
        style={circle}
      />
    );
  }
  return (
    <View
      style={[styles.initials, circle, paintOf(legible(avatarColour(seed || name || '?'), WHITE))]}
    >
      <Txt
        w="bold"
        size={size * 0.36}
        color={WHITE}
        center
        numberOfLines={1}
        accessible={false}
        style={lineOf(size * 0.5)}
      >
        {avatarInitials(name)}
      </Txt>
    </View>
  );
}

const circleOf = keptStyle((side: number) => ({
  width: side,
  height: side,
  borderRadius: side / 2,
}));
const paintOf = keptStyle((backgroundColor: string) => ({ backgroundColor }));
const lineOf = keptStyle((lineHeight: number) => ({ lineHeight }));

const styles = StyleSheet.create({
  initials: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', flexShrink: 0 },
});
