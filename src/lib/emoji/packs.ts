/** Custom emoji that the user can pick from, as last sent by the server. */
import { create } from 'zustand';
import { steadyNow } from '@/platform/time';
import { getToken } from '../api';
import { ask } from '../ask';
import type { CustomEmojiRecord, EmojiPackRecord } from '../records';
import { atSignOut } from '../store/session/session-memory';
import { isEmojiId, rememberEmoji } from './official';

interface KeptPack {
  /** When it was fetched; 0 if it is outdated. */
  at: number;
  data: Record<keyof EmojiPackRecord, CustomEmojiRecord[]>;
}

const FRESH_MS = 60_000;

/** Packs by chat id, since they include the chat's own emoji; '-' outside of chats. */
export const usePacks = create<Record<string, KeptPack>>(() => ({}));
atSignOut(() => usePacks.setState({}, true));

export const packKey = (chatId: string | undefined): string => chatId ?? '-';

export const isFreshPack = (pack: KeptPack | undefined): boolean =>
  pack !== undefined && steadyNow() - pack.at < FRESH_MS;

/** After a change of the user's collection: all views that show a pack fetch it again. */
export function dropPackCache(): void {
  const packs = Object.entries(usePacks.getState());
  usePacks.setState(Object.fromEntries(packs.map(([key, { data }]) => [key, { at: 0, data }])));
}

const validEmoji = (list: readonly CustomEmojiRecord[] | null | undefined) =>
  (list ?? []).filter(({ id }) => isEmojiId(id));

export async function fetchPack(chatId: string | undefined): Promise<void> {
  const session = getToken();
  const { mine, saved, chat } = await ask('GET /emoji', { query: { chat: chatId } });
  if (getToken() !== session) return;
  const data = { mine: validEmoji(mine), saved: validEmoji(saved), chat: validEmoji(chat) };
  rememberEmoji([...data.mine, ...data.saved, ...data.chat]);
  usePacks.setState({ [packKey(chatId)]: { at: steadyNow(), data } });
}
