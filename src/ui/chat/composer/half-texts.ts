/** Texts that wait half-written in their chats while the app is closed. What is private leaves nothing behind. */
import { flushWrites, followSetting, kvGet, kvSet } from '@/lib/db';
import type { EncodedDraft } from '@/lib/emoji';
import { isProtectedChat } from '@/lib/private-messages';
import { sameJson } from '@/lib/same-json';
import { useStore } from '@/lib/store';

type HalfTexts = Readonly<Record<string, EncodedDraft>>;

const NOTHING: EncodedDraft = { text: '', ents: [] };

const KEY = 'halfTexts';
followSetting(KEY, () => undefined); // tabs tell each other: what was sent in one isn't offered in another

const held = (): HalfTexts => kvGet<HalfTexts>(KEY) ?? {};

export const halfTextOf = (chatId: string): EncodedDraft | undefined => held()[chatId];

/** An empty text ends it. */
export function keepHalfText(chatId: string, text: EncodedDraft): void {
  const { chats } = useStore.getState();
  const chat = chats[chatId];
  const before = held();
  if (!chat || isProtectedChat(chat, chatId)) return;
  if (sameJson(before[chatId] ?? NOTHING, text)) return;
  const others = Object.entries(before).filter(([id]) => id !== chatId && id in chats);
  kvSet(KEY, Object.fromEntries(text.text ? [...others, [chatId, text]] : others));
  // Or the next start might offer once more what was sent.
  if (!text.text) flushWrites().catch(() => undefined);
}
