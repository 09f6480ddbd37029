/*
 * Draws one emoji from the first source that works: a drawing kept as XML, then a picture loaded
 * by address, then the plain characters in `alt`.
 */
import { Image } from 'expo-image';
import { memo, useState } from 'react';
import { Text } from 'react-native';
import { emojiUrl, officialXml } from '@/lib/emoji';
import { Drawing } from '@/platform/drawing';

interface EmoProps {
  id: string;
  size?: number;
  /** The plain emoji in its place, shown if the picture was deleted. */
  alt?: string;
}

/** One emoji, known by its id. */
export const Emo = memo(function Emo({ id, size = 22, alt }: EmoProps) {
  const [isMissing, setMissing] = useState(false);
  const xml = officialXml(id);
  if (xml) return <Drawing xml={xml} size={size} />;
  // Without `alt` the failed image stays in place and keeps its space. At the default size of 22
  // the letters are 17.6 high in a line of 22.
  if (isMissing && alt) {
    return (
      <Text allowFontScaling={false} style={{ fontSize: 0.8 * size, lineHeight: size }}>
        {alt}
      </Text>
    );
  }
  return (
    <Image
      source={{ uri: emojiUrl(id) }}
      contentFit="contain"
      cachePolicy="memory-disk"
      accessible={false}
      onError={() => setMissing(true)}
      accessibilityLabel=""
      style={{ width: size, height: size }}
    />
  );
});
