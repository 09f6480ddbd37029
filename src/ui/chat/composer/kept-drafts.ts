/** Drafts that wait in their chats while the app is closed. What is private leaves nothing behind. */
import { flushWrites, followSetting, kvGet, kvSet } from '@/lib/db';
import { isProtectedChat } from '@/lib/private-messages';
import { sameJson } from '@/lib/same-json';
import { useStore } from '@/lib/store';
import type { StoredDraft } from './draft';

type KeptDrafts = Readonly<Record<string, StoredDraft>>;

export const NOTHING: StoredDraft = { text: '', ents: [] };

const messageOf = ({ text, ents, reply }: StoredDraft) => ({ text, ents, ...(reply && { reply }) });
const editsOf = ({ edit, others }: StoredDraft) => ({
  ...(edit && { edit }),
  ...(others && { others }),
});

const KEY = 'halfTexts';

const held = (): KeptDrafts => kvGet<KeptDrafts>(KEY) ?? {};

type Listener = (chatId: string, text: string) => void;
let onEnd: Listener = () => undefined;

/** Tells of texts that have left their field in another tab. */
export const followEnds = (listener: Listener): void => {
  onEnd = listener;
};

/** As this tab knows them. */
let known: KeptDrafts = {};

followSetting(KEY, () => {
  const before = known;
  known = held();
  for (const [chatId, { text }] of Object.entries(before)) {
    if (text && !known[chatId]?.text) onEnd(chatId, text);
  }
});

export function keptDraft(chatId: string): StoredDraft | undefined {
  known = held();
  return known[chatId];
}

/**
 * An empty draft is forgotten. Another tab may be writing in the same chat: what this one hasn't changed since `earlier`,
 * or ends without having written it last, stays as it is kept.
 */
export function keepDraft(chatId: string, draft: StoredDraft, earlier?: StoredDraft): void {
  const { chats } = useStore.getState();
  const chat = chats[chatId];
  const before = held();
  known = before;
  if (!chat || isProtectedChat(chat, chatId)) return;
  const kept = before[chatId] ?? NOTHING;
  const newest = <Part>(partOf: (draft: StoredDraft) => Part): Part => {
    const now = partOf(draft);
    const last = partOf(earlier ?? kept);
    const isOver = sameJson(now, partOf(NOTHING));
    const isUntouched = sameJson(now, last) || (isOver && !sameJson(last, partOf(kept)));
    return isUntouched ? partOf(kept) : now;
  };
  const next: StoredDraft = { ...newest(messageOf), ...newest(editsOf) };
  if (sameJson(kept, next)) return;
  const others = Object.entries(before).filter(([id]) => id !== chatId && id in chats);
  const isEmpty = !next.text && !next.edit;
  known = Object.fromEntries(isEmpty ? others : [...others, [chatId, next]]);
  kvSet(KEY, known);
  // In one step with the outbox: the next start must not offer what was sent.
  if (!draft.text) flushWrites().catch(() => undefined);
}
