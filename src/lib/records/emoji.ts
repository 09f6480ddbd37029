/*
 * Types the custom emoji calls and the search for GIFs and stickers. `GET /emoji` answers with the
 * user's own and saved emoji, plus a chat's pack when the query names a chat. `GET /gifs` works in
 * pages: the `next` of one answer is the `offset` of the following request. `emojiAnswers` covers
 * these two reads; the other calls answer with `Done` and have no entry.
 */
import type { Done } from './contract';
import type { Need, Needs } from './needs';

/** A custom emoji as the server keeps it. */
export interface CustomEmojiRecord {
  id: string;
  name: string;
  alt: string;
  url: string;
}

export interface EmojiPackRecord {
  mine: CustomEmojiRecord[];
  saved: CustomEmojiRecord[];
  /** The chat's own pack, if the request names a chat. */
  chat?: CustomEmojiRecord[] | null;
}

/** A GIF or a sticker of the provider. */
export interface GifItemRecord {
  id: string;
  preview?: string;
  url: string;
  w: number;
  h: number;
}

export interface GifsAnswer {
  items: GifItemRecord[];
  /** The offset of the next page. */
  next?: number | null;
}

export interface EmojiCalls {
  'GET /emoji': { query: { chat?: string }; answer: EmojiPackRecord };
  'POST /emoji': {
    /**
     * The caller sends the emoji's id along, so a repeated request names the same emoji instead of
     * asking for a second one.
     */
    body: { id: string; name: string; alt: string; chat?: string };
    answer: Done;
    repeat: 'with its id';
  };
  'DELETE /emoji/:id': { answer: Done; repeat: 'until answered' };
  'POST /emoji/:id/save': { answer: Done; repeat: 'until answered' };
  'DELETE /emoji/:id/save': { answer: Done; repeat: 'until answered' };
  'GET /gifs': {
    query: { type: 'gifs' | 'stickers'; q?: string; offset?: number };
    answer: GifsAnswer;
  };
}

const customEmojiNeeds = {
  id: 'text',
  name: 'text',
  alt: 'text',
} satisfies Need<CustomEmojiRecord>;

const emojiPackNeeds = {
  mine: [customEmojiNeeds],
  saved: [customEmojiNeeds],
  chat: ['perhaps', [customEmojiNeeds]],
} satisfies Need<EmojiPackRecord>;

/**
 * `w` and `h` are needed so that the item's proportions are known before its picture loads.
 * `preview` is optional in the record and isn't listed.
 */
const gifItemNeeds = {
  id: 'text',
  url: 'text',
  w: 'number',
  h: 'number',
} satisfies Need<GifItemRecord>;

const gifsNeeds = { items: [gifItemNeeds] } satisfies Need<GifsAnswer>;

export const emojiAnswers = {
  'GET /emoji': emojiPackNeeds,
  'GET /gifs': gifsNeeds,
} satisfies Needs<EmojiCalls>;
