/** Drafts that wait in their chats while the app is closed. What is private leaves nothing behind. */
import { flushWrites, followSetting, kvGet, kvSet } from '@/lib/db';
import { isProtectedChat } from '@/lib/private-messages';
import { sameJson } from '@/lib/same-json';
import { useStore } from '@/lib/store';
import type { StoredDraft } from './draft';

type KeptDrafts = Readonly<Record<string, StoredDraft>>;

const NOTHING: StoredDraft = { text: '', ents: [] };

const KEY = 'halfTexts';
followSetting(KEY, () => undefined); // tabs tell each other: what was sent in one isn't offered in another

const held = (): KeptDrafts => kvGet<KeptDrafts>(KEY) ?? {};

export const keptDraft = (chatId: string): StoredDraft | undefined => held()[chatId];

/** An empty draft is forgotten. */
export function keepDraft(chatId: string, draft: StoredDraft): void {
  const { chats } = useStore.getState();
  const chat = chats[chatId];
  const before = held();
  if (!chat || isProtectedChat(chat, chatId)) return;
  if (sameJson(before[chatId] ?? NOTHING, draft)) return;
  const others = Object.entries(before).filter(([id]) => id !== chatId && id in chats);
  const isEmpty = !draft.text && !draft.edit;
  kvSet(KEY, Object.fromEntries(isEmpty ? others : [...others, [chatId, draft]]));
  // In one step with the outbox: the next start must not offer what was sent.
  if (!draft.text) flushWrites().catch(() => undefined);
}
