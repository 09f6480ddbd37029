/** Emoji that the app brings along, and those it has met. */
import { t } from '@/i18n';
import { mediaUrl } from '../media';
import * as drawings from './drawings';

export interface EmojiRecord {
  id: string;
  /** Read out as the name of the emoji's button. */
  name: string;
  /** The plain emoji that stands for it in texts. */
  alt: string;
  /** The drawing of a built-in one. */
  xml?: string;
  /** The picture of a custom one. */
  url?: string;
}

/** As ids come in other people's messages: anything else must not end up in an address. */
export const isEmojiId = (id: unknown): id is string =>
  typeof id === 'string' && /^[a-z0-9_]{2,40}$/.test(id);

let official: readonly EmojiRecord[] | undefined;

/** The built-in set, in the order in which it is offered. */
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

/** For records from the server's lists: a text that is being written needs their plain emoji. */
export function rememberEmoji(list: readonly EmojiRecord[]): void {
  for (const emoji of list) remembered.set(emoji.id, emoji);
}

export const findEmoji = (id: string): EmojiRecord | undefined =>
  remembered.get(id) ?? findOfficial(id);

export const officialXml = (id: string): string | null => findOfficial(id)?.xml ?? null;

const EXTENSIONS: Readonly<Record<string, string>> = { p: 'png', w: 'webp', g: 'gif', j: 'jpg' };

/** Where a custom emoji's picture is. Its id is enough: the last character names the format. */
export const emojiUrl = (id: string): string =>
  mediaUrl(`e/${id}.${EXTENSIONS[id.slice(-1)] ?? 'png'}`);

/** What a reaction with a custom or built-in emoji is kept under; a plain emoji is its own key. */
export const reactionKey = (id: string): string => `:${id}:`;

export const reactionCustomId = (key: string): string | null =>
  /^:([a-z0-9_]{2,40}):$/.exec(key)?.[1] ?? null;

/** What a reaction is called, by ear say; a plain emoji has its name from the device. */
export function reactionName(key: string): string {
  const id = reactionCustomId(key);
  return id ? (findEmoji(id)?.name ?? t('chat.audit.customEmojiId')) : key;
}
