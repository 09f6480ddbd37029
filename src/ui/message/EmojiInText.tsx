import { type CSSProperties, useState } from 'react';
import { emojiUrl, officialXml } from '@/lib/emoji';
import { addressOfDrawing } from '@/platform/drawing';
import type { EmojiInTextProps } from './emoji-in-text-props';

/** A message may have a hundred of them, so each is a single element. */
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

/** Stands slightly below the baseline, without making its line higher. */
const placeOf = (size: number): CSSProperties => ({
  display: 'inline-block',
  width: size,
  height: size,
  margin: `${-0.2 * size}px 1px 0`,
  objectFit: 'contain',
  pointerEvents: 'none', // a long press is for the message
  transform: `translateY(${0.18 * size}px)`,
});

/** Hidden overflow aligns the element by its lower edge, not by its letters. */
const lettersOf = (size: number): CSSProperties => ({
  overflow: 'hidden',
  fontSize: 0.8 * size,
  lineHeight: `${size}px`,
  textAlign: 'center',
});
