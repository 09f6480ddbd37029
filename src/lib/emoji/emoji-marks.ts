import type { TextEntityRecord } from '../records';
import { validEntities } from './entities';

/**
 * A text field holds only text. So a custom emoji is written as its plain emoji plus an invisible
 * mark: a variation selector, which belongs to the character before it and is deleted with it.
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

/** The custom emoji in one draft. */
export class EmojiMarks {
  /** In order of first use: the index of an id is the number of its mark. */
  ids: string[] = [];

  /** The plain emoji in a stored message, by id: after a restart, only it may know them. */
  private readonly loaded = new Map<string, Set<string>>();

  token({ id, alt }: { id: string; alt: string }): string {
    return alt + this.markOf(id);
  }

  has(text: string): boolean {
    return this.ids.length > 0 && ANY_MARK.test(text);
  }

  /** The message to send. Drops marks whose emoji has been deleted. */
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

  /** Starts over with a stored message, and returns the text to edit. */
  load(text: string, ents: readonly TextEntityRecord[] | null | undefined): string {
    this.ids = [];
    this.loaded.clear();
    let draft = '';
    let end = 0;
    for (const { o, l, e } of validEntities(text, ents)) {
      const alts = this.loaded.get(e) ?? new Set();
      this.loaded.set(e, alts.add(text.slice(o, o + l)));
      draft += text.slice(end, o + l) + this.markOf(e);
      end = o + l;
    }
    return draft + text.slice(end);
  }

  /** Returns '' when all marks are taken: the emoji then stays a plain one. */
  private markOf(id: string): string {
    let place = this.ids.indexOf(id);
    if (place < 0) {
      if (this.ids.length >= MARKS) return '';
      place = this.ids.push(id) - 1;
    }
    return String.fromCodePoint(FIRST_MARK + place);
  }
}
