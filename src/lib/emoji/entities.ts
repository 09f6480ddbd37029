import type { TextEntityRecord } from '../records';
import { isEmojiId } from './official';

export interface EmojiPart {
  /** The emoji's id. */
  e: string;
  /** The text that it replaces. */
  alt: string;
}

export type TextPart = string | EmojiPart;

/** Sorts entities, and drops those that overlap an earlier one or don't fit the text. */
export function validEntities(
  text: string,
  ents: readonly TextEntityRecord[] | null | undefined,
): TextEntityRecord[] {
  let end = 0;
  return [...(ents ?? [])]
    .sort((a, b) => a.o - b.o)
    .filter(({ o, l, e }) => {
      const isValid = o >= end && l >= 0 && o + l <= text.length && isEmojiId(e);
      if (isValid) end = o + l;
      return isValid;
    });
}

/** Splits a text into plain text and emoji. */
export function splitEnts(
  text: string,
  ents: readonly TextEntityRecord[] | null | undefined,
): TextPart[] {
  if (!ents?.length) return [text];
  const parts: TextPart[] = [];
  let end = 0;
  for (const { o, l, e } of validEntities(text, ents)) {
    if (o > end) parts.push(text.slice(end, o));
    end = o + l;
    parts.push({ e, alt: text.slice(o, end) });
  }
  if (end < text.length) parts.push(text.slice(end));
  return parts;
}

const MOST_BIG_EMOJI = 3;

/** Whether a message is only a few emoji, which are then drawn large. */
export function onlyEmoji(parts: readonly TextPart[]): boolean {
  const words = parts.filter((part) => typeof part === 'string');
  const count = parts.length - words.length;
  return count > 0 && count <= MOST_BIG_EMOJI && words.every((word) => word.trim() === '');
}
