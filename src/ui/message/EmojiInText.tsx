import { type CSSProperties, useState } from 'react';
import { emojiUrl, officialXml } from '@/lib/emoji';
import { addressOfDrawing } from '@/platform/drawing';
import type { EmojiInTextProps } from './emoji-in-text-props';

/** A message may have a hundred of them: each is one element, and as light as can be. */
export function EmojiInText({ id, alt, size }: EmojiInTextProps) {
  const [isMissing, setMissing] = useState(false);
  if (isMissing) {
    return (
      <span role="img" aria-label={alt} style={{ ...placeOf(size), ...lettersOf(size) }}>
        {alt}
      </span>
    );
  }
  const xml = officialXml(id);
  return (
    <img
      alt={alt}
      draggable={false}
      src={xml ? addressOfDrawing(xml) : emojiUrl(id)}
      onError={() => setMissing(true)}
      style={placeOf(size)}
    />
  );
}

/** It stands a little below the line, and doesn't make that higher than the others. */
const placeOf = (size: number): CSSProperties => ({
  display: 'inline-block',
  width: size,
  height: size,
  margin: `${-0.2 * size}px 1px 0`,
  objectFit: 'contain',
  pointerEvents: 'none', // a finger that holds it holds the message
  transform: `translateY(${0.18 * size}px)`,
});

/** By its lower edge too, whatever its letters say. */
const lettersOf = (size: number): CSSProperties => ({
  overflow: 'hidden',
  fontSize: 0.8 * size,
  lineHeight: `${size}px`,
  textAlign: 'center',
});
