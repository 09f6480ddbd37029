/**
 * Stores drafts on the device; private texts are never stored. New messages and edits are stored
 * apart, because another tab may be changing the other one.
 */
import { flushWrites, keptMap } from '@/lib/db';
import { isProtectedChat } from '@/lib/private-messages';
import { sameJson } from '@/lib/same-json';
import { useStore } from '@/lib/store';
import type { StoredDraft } from './draft';

type Message = Pick<StoredDraft, 'text' | 'ents' | 'reply'>;
type Edits = Pick<StoredDraft, 'edit' | 'others'>;

export const NOTHING: StoredDraft = { text: '', ents: [] };

const messages = keptMap<Message>('halfTexts');
const edits = keptMap<Edits>('halfEdits');

const messageOf = ({ text, ents, reply }: StoredDraft): Message | null =>
  text ? { text, ents, ...(reply && { reply }) } : null;
const editsOf = ({ edit, others }: StoredDraft): Edits | null =>
  edit ? { edit, ...(others && { others }) } : null;

/** Calls `listener` when another tab has sent or discarded a text. */
export const followEnds = (listener: (chatId: string, text: string) => void): void =>
  messages.follow((chatId, now, was) => {
    if (!now && was) listener(chatId, was.text);
  });

export function keptDraft(chatId: string): StoredDraft | undefined {
  const message = messages.get(chatId);
  const edit = edits.get(chatId);
  return message || edit ? { ...NOTHING, ...message, ...edit } : undefined;
}

/** Writes only what this tab has changed since `earlier`: another tab may write in this chat. */
function keep<Part extends object>(
  map: ReturnType<typeof keptMap<Part>>,
  chatId: string,
  now: Part | null,
  earlier: Part | null,
): void {
  if (sameJson(now, earlier)) return;
  if (!now) return map.forget(chatId, earlier);
  const { chats } = useStore.getState();
  if (!map.get(chatId)) for (const [id] of map.all()) if (!(id in chats)) map.forget(id);
  map.put(chatId, now);
}

export function keepDraft(
  chatId: string,
  draft: StoredDraft,
  earlier = keptDraft(chatId) ?? NOTHING,
): void {
  const chat = useStore.getState().chats[chatId];
  if (!chat || isProtectedChat(chat, chatId)) return;
  keep(messages, chatId, messageOf(draft), messageOf(earlier));
  keep(edits, chatId, editsOf(draft), editsOf(earlier));
  // Written together with the outbox, or the next start could offer a text that was sent.
  if (earlier.text && !draft.text) flushWrites().catch(() => undefined);
}
