/** Built-in emoji, and custom ones that the app has come across. */
import { t } from '@/i18n';
import { mediaUrl } from '../media';
import * as drawings from './drawings';

export interface EmojiRecord {
  id: string;
  /** The accessible label of the emoji's button. */
  name: string;
  /** The plain emoji that replaces it in texts. */
  alt: string;
  /** SVG of a built-in emoji. */
  xml?: string;
  /** Picture of a custom emoji. */
  url?: string;
}

/** Ids in messages of others may hold anything; only valid ones may become part of a URL. */
export const isEmojiId = (id: unknown): id is string =>
  typeof id === 'string' && /^[a-z0-9_]{2,40}$/.test(id);

let official: readonly EmojiRecord[] | undefined;

/** The built-in emoji, in display order. */
export const getOfficialEmoji = (): readonly EmojiRecord[] =>
  (official ??= [
    { id: 's_bull', alt: '📈', name: t('emoji.greenCandle'), xml: drawings.bull },
    { id: 's_bear', alt: '📉', name: t('emoji.redCandleEmoji'), xml: drawings.bear },
    { id: 's_rocket', alt: '🚀', name: t('chat.reactions.rocketId'), xml: drawings.rocket },
    { id: 's_target', alt: '🎯', name: t('emoji.targetEmoji'), xml: drawings.target },
    { id: 's_stop', alt: '🛑', name: t('emoji.stopLossEmoji'), xml: drawings.stop },
    { id: 's_fire', alt: '🔥', name: t('chat.reactions.fireId'), xml: drawings.fire },
    { id: 's_diamond', alt: '💎', name: t('emoji.diamondEmoji'), xml: drawings.diamond },
    { id: 's_bag', alt: '💰', name: t('chat.reactions.profitId'), xml: drawings.bag },
    { id: 's_bell', alt: '🔔', name: t('admin.chat.signalId'), xml: drawings.bell },
    { id: 's_crown', alt: '👑', name: t('emoji.crownEmoji'), xml: drawings.crown },
  ]);

let officialById: Map<string, EmojiRecord> | undefined;

function findOfficial(id: string): EmojiRecord | undefined {
  if (!id.startsWith('s_')) return undefined;
  officialById ??= new Map(getOfficialEmoji().map((emoji) => [emoji.id, emoji]));
  return officialById.get(id);
}

const remembered = new Map<string, EmojiRecord>();

/** Keeps emoji of the server's lists, because the composer needs their plain emoji. */
export function rememberEmoji(list: readonly EmojiRecord[]): void {
  for (const emoji of list) remembered.set(emoji.id, emoji);
}

export const findEmoji = (id: string): EmojiRecord | undefined =>
  remembered.get(id) ?? findOfficial(id);

export const officialXml = (id: string): string | null => findOfficial(id)?.xml ?? null;

const EXTENSIONS: Readonly<Record<string, string>> = { p: 'png', w: 'webp', g: 'gif', j: 'jpg' };

/** The address of a custom emoji's picture. The last character of its id tells the format. */
export const emojiUrl = (id: string): string =>
  mediaUrl(`e/${id}.${EXTENSIONS[id.slice(-1)] ?? 'png'}`);

/** The key of a reaction with a custom or built-in emoji. A plain emoji is its own key. */
export const reactionKey = (id: string): string => `:${id}:`;

export const reactionCustomId = (key: string): string | null =>
  /^:([a-z0-9_]{2,40}):$/.exec(key)?.[1] ?? null;

/** The accessible name of a reaction. Screen readers name plain emoji themselves. */
export function reactionName(key: string): string {
  const id = reactionCustomId(key);
  return id ? (findEmoji(id)?.name ?? t('chat.audit.customEmojiId')) : key;
}
