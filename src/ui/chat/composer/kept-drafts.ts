/**
 * Drafts that wait in their chats while the app is closed. What is private leaves nothing behind. The new message and
 * the edits are kept apart: another tab may be at the other one.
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

/** Tells of texts that have left their field in another tab. */
export const followEnds = (listener: (chatId: string, text: string) => void): void =>
  messages.follow((chatId, now, was) => {
    if (!now && was) listener(chatId, was.text);
  });

export function keptDraft(chatId: string): StoredDraft | undefined {
  const message = messages.get(chatId);
  const edit = edits.get(chatId);
  return message || edit ? { ...NOTHING, ...message, ...edit } : undefined;
}

/** What this tab hasn't changed since `earlier` stays as it is kept: another one may be writing in the same chat. */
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
  // In one step with the outbox: the next start must not offer what was sent.
  if (earlier.text && !draft.text) flushWrites().catch(() => undefined);
}
