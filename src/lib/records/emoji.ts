import type { Done } from './calls';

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
  /** The chat's own pack; empty when no chat is asked about. */
  chat: CustomEmojiRecord[];
}

/** A GIF or a sticker of the provider. */
export interface GifItemRecord {
  id: string;
  preview: string;
  url: string;
  w: number;
  h: number;
}

export interface GifsAnswer {
  items: GifItemRecord[];
  /** The offset of the next page. */
  next: number | null;
}

export interface EmojiCalls {
  'GET /emoji': EmojiPackRecord;
  'POST /emoji': Done;
  'DELETE /emoji/:id': Done;
  'POST /emoji/:id/save': Done;
  'DELETE /emoji/:id/save': Done;
  'GET /gifs': GifsAnswer;
}
