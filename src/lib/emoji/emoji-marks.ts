import type { TextEntityRecord } from '../records';
import { soundEntities } from './entities';

/**
 * A text field holds nothing but text. So a custom emoji is written as its plain emoji and an invisible mark:
 * a variation selector, which belongs to the sign before it and is deleted along with it.
 */
const FIRST_MARK = 0xe0100;
const MARKS = 240;
const ANY_MARK = /[\u{e0100}-\u{e01ef}]/u;
const ALL_MARKS = /[\u{e0100}-\u{e01ef}]/gu;

export const stripMarks = (text: string): string => text.replace(ALL_MARKS, '');

export interface EncodedText {
  text: string;
  ents: TextEntityRecord[];
}

/** The custom emoji of one text that is being written. */
export class EmojiMarks {
  /** In the order of their first use: the place of an id is the number of its mark. */
  ids: string[] = [];

  /** What emoji of a stored message were written as: after a restart nothing else may know. */
  private readonly loaded = new Map<string, Set<string>>();

  /** The text to insert for an emoji. */
  token({ id, alt }: { id: string; alt: string }): string {
    return alt + this.markOf(id);
  }

  has(text: string): boolean {
    return this.ids.length > 0 && ANY_MARK.test(text);
  }

  /** The message to send. A mark whose emoji was edited away leaves nothing behind. */
  encode(draft: string, altOf: (id: string) => string | null | undefined): EncodedText {
    const ents: TextEntityRecord[] = [];
    let text = '';
    for (const sign of draft.trim()) {
      const mark = (sign.codePointAt(0) ?? 0) - FIRST_MARK;
      if (mark < 0 || mark >= MARKS) {
        text += sign;
        continue;
      }
      const id = this.ids[mark];
      if (id === undefined) continue;
      const alt = [altOf(id), ...(this.loaded.get(id) ?? [])].find(
        (one) => typeof one === 'string' && text.endsWith(one),
      );
      if (typeof alt === 'string') {
        ents.push({ o: text.length - alt.length, l: alt.length, e: id });
      }
    }
    return { text, ents };
  }

  /** Starts anew with a stored message, and gives the text to edit. */
  load(text: string, ents: readonly TextEntityRecord[] | null | undefined): string {
    this.ids = [];
    this.loaded.clear();
    let draft = '';
    let end = 0;
    for (const { o, l, e } of soundEntities(text, ents)) {
      const alts = this.loaded.get(e) ?? new Set();
      this.loaded.set(e, alts.add(text.slice(o, o + l)));
      draft += text.slice(end, o + l) + this.markOf(e);
      end = o + l;
    }
    return draft + text.slice(end);
  }

  /** Nothing when all marks are taken: the emoji then stays a plain one. */
  private markOf(id: string): string {
    let place = this.ids.indexOf(id);
    if (place < 0) {
      if (this.ids.length >= MARKS) return '';
      place = this.ids.push(id) - 1;
    }
    return String.fromCodePoint(FIRST_MARK + place);
  }
}
