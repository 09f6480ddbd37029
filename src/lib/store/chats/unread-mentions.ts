import { getToken } from '../../api';
import { ApiError } from '../../api-error';
import { ask } from '../../ask';
import { saveChat } from '../../db';
import type { MentionPageRecord, MentionSnapshot } from '../../records';
import { completeMessages } from '../../records/complete';
import { sessionMap } from '../session/session-memory';
import { forChat, publish, state } from '../state';
import { revision } from '../window/history-revision';
import { updateChatIndex } from './chat-index';

/** What this device knows of a chat's mentions beside the list in the state. */
export interface MentionState {
  /**
   * By `seq`: true = reported unread, false = read here or elsewhere. A read mention never becomes
   * unread again.
   */
  seen: Map<number, boolean>;
  /** Incremented by each local change, to recognise answers requested earlier. */
  version: number;
  /** Number of requests that mark mentions as read, queued or running. */
  pending: number;
  /** Resolves after the last of them; they run one after another. */
  tail: Promise<void>;
  /** The server's last answer, restored if these requests fail. */
  confirmed: MentionSnapshot;
}

const SEEN_LIMIT = 500;

const mentionStates = sessionMap<string, MentionState>();

export function mentionState(chatId: string): MentionState {
  let mentions = mentionStates.get(chatId);
  if (!mentions) {
    mentions = {
      seen: new Map(),
      version: 0,
      pending: 0,
      tail: Promise.resolve(),
      confirmed: { unread_seqs: [], unread_count: 0 },
    };
    mentionStates.set(chatId, mentions);
  }
  return mentions;
}

export const hasPendingMark = (chatId: string): boolean =>
  (mentionStates.get(chatId)?.pending ?? 0) > 0;

export const forgetMentions = (chatId: string): void => {
  mentionStates.delete(chatId);
};

/** Notes a mention as read, or with `unread` as reported unread. */
export function recordMention({ seen }: MentionState, seq: number, unread = false): void {
  seen.set(seq, unread);
  if (seen.size > SEEN_LIMIT) seen.delete(seen.keys().next().value!);
}

/** Shows and stores a chat's unread mentions. */
export function applyMentionSnapshot(chatId: string, snapshot: MentionSnapshot): void {
  const before = state();
  const chat = before.chats[chatId];
  const { unread_seqs, unread_count } = snapshot ?? {};
  if (!chat?.role || !Array.isArray(unread_seqs) || !Number.isSafeInteger(unread_count)) return;
  const change = forChat(chatId, { unreadMentionSeqs: unread_seqs }, before);
  if (chat.unread_mentions === unread_count) return publish(change);
  const counted = { ...chat, unread_mentions: unread_count };
  saveChat(counted);
  publish({ ...change, ...updateChatIndex(before, [counted]) });
}

/**
 * Create it before an `await` and call it afterwards: tells whether session, history and membership
 * are unchanged.
 */
function sameAccess(chatId: string): () => boolean {
  const token = getToken();
  const epoch = revision(chatId);
  return () => getToken() === token && revision(chatId) === epoch && !!state().chats[chatId]?.role;
}

/** Messages that mention the user, newest first. */
export async function fetchChatMentions(
  chatId: string,
  { before, limit, unread }: { before?: number; limit?: number; unread?: boolean } = {},
): Promise<MentionPageRecord> {
  const isValid = sameAccess(chatId);
  const { version } = mentionState(chatId);
  const query = { before, limit, unread: unread ? ('1' as const) : undefined };
  const page = await ask('GET /chats/:id/mentions', { id: chatId, query });
  if (!isValid()) throw new ApiError(403, 'not_member');
  const now = mentionState(chatId);
  if (now.version === version && now.pending === 0) applyMentionSnapshot(chatId, page);
  return { ...page, messages: completeMessages(page.messages) };
}

export interface MentionChoice {
  seqs?: number[];
  all?: true;
  up_to?: number;
}

/** Marks mentions as read: at once here, then at the server, one request after another. */
export function markMentionsRead(chatId: string, choice: MentionChoice): Promise<void> {
  const { chats, unreadMentionSeqs } = state();
  const chat = chats[chatId];
  if (getToken() === null || !chat?.role) return Promise.resolve();
  const mentions = mentionState(chatId);
  const { all, up_to = 0 } = choice;
  const seqs = [...new Set(choice.seqs)].filter(
    (seq) =>
      Number.isSafeInteger(seq) &&
      seq > (chat.cleared_seq || 0) &&
      mentions.seen.get(seq) !== false,
  );
  if (!all && !up_to && seqs.length === 0) return Promise.resolve();

  const unread = unreadMentionSeqs[chatId] ?? [];
  const count = chat.unread_mentions || 0;
  if (mentions.pending === 0) mentions.confirmed = { unread_seqs: unread, unread_count: count };
  const isChosen = (seq: number) => !!all || seq <= up_to || seqs.includes(seq);
  const marked = [...new Set([...unread.filter(isChosen), ...seqs])];
  for (const seq of marked) recordMention(mentions, seq);
  applyMentionSnapshot(chatId, {
    unread_seqs: unread.filter((seq) => !isChosen(seq)),
    unread_count: all ? 0 : Math.max(0, count - marked.length),
  });
  mentions.pending += 1;
  mentions.version += 1;
  const { version, tail } = mentions;
  const isValid = sameAccess(chatId);
  const body = seqs.length > 0 ? { ...choice, seqs } : choice;
  mentions.tail = tail.then(() => sendMark({ chatId, mentions, version, marked, isValid, body }));
  return mentions.tail;
}

async function sendMark(mark: {
  chatId: string;
  mentions: MentionState;
  version: number;
  marked: number[];
  isValid: () => boolean;
  body: MentionChoice;
}): Promise<void> {
  const { chatId, mentions, version, marked, isValid, body } = mark;
  const isLatest = () => mentions.version === version;
  let answer: MentionSnapshot | undefined;
  if (isValid()) {
    try {
      answer = await ask('POST /chats/:id/mentions/read', { id: chatId, body });
      mentions.confirmed = answer;
    } catch {
      for (const seq of marked) if (mentions.seen.get(seq) === false) mentions.seen.delete(seq);
      if (isValid() && isLatest()) applyMentionSnapshot(chatId, mentions.confirmed);
    }
  }
  mentions.pending -= 1;
  if (!isValid() || mentions.pending > 0) return;
  if (answer && isLatest()) applyMentionSnapshot(chatId, answer);
  else await fetchChatMentions(chatId, { limit: 1, unread: true }).catch(() => undefined);
}
