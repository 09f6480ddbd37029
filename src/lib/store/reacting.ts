import { isRefusal } from '../api-error';
import { carryOut } from '../carry-out';
import { hasPrivateVisibility } from '../private-messages';
import { canReactToMessage, isAllowedReaction } from '../reaction-rules';
import type { MessageRecord, Reactions } from '../records';
import { completeReactions } from '../records/complete';
import { state } from './state';
import { logStorageFailure } from './storage-failure';
import { writeHistoryCache } from './window/history-cache';
import { fetchMessage } from './window/history-page';
import { sameHistory } from './window/same-history';
import { heldMessage } from './window/timeline-merge';
import { mergeMessages } from './window/window-merge';

/** The latest change of the user's reaction to a message, while the server hasn't answered. */
interface PendingReaction {
  emoji: string | null;
  /** The message with this change. */
  optimistic: MessageRecord;
  /** The message as the server last confirmed it, or as it was before the user's first tap. */
  confirmed: MessageRecord;
  done: Promise<void>;
}

/** By chat id and `seq`. */
const pendingReactions = new Map<string, PendingReaction>();

const keyOf = (chatId: string, seq: number) => `${chatId}:${seq}`;

export const pendingReactionOn = (
  chatId: string,
  seq: number,
): Pick<PendingReaction, 'emoji'> | undefined => pendingReactions.get(keyOf(chatId, seq));

/** Sets a user's reaction in the message. Each user has one at most; null removes it. */
export function withReaction(
  message: MessageRecord,
  userId: string,
  emoji: string | null,
): MessageRecord {
  const reactions: Reactions = {};
  for (const [key, users] of Object.entries(message.reactions)) {
    const others = users.filter((id) => id !== userId);
    if (others.length > 0) reactions[key] = others;
  }
  if (emoji) reactions[emoji] = [...(reactions[emoji] ?? []), userId];
  return { ...message, reactions };
}

const reactionOf = ({ reactions }: MessageRecord, userId: string): string | null =>
  Object.keys(reactions).find((key) => reactions[key]!.includes(userId)) ?? null;

export interface ReactOptions {
  /** For a double tap, which never removes a reaction. */
  ensure?: boolean;
  /** Receives every new copy, for a message that the window doesn't hold. */
  onUpdate?: (message: MessageRecord) => void;
}

/**
 * Sets or removes the user's reaction: shown at once, sent after earlier changes to the same
 * message. If the latest change fails, the server's last confirmed reactions are shown again.
 */
export async function react(
  chatId: string,
  message: MessageRecord,
  emoji: string | null,
  { ensure, onUpdate }: ReactOptions = {},
): Promise<void> {
  const myId = state().me?.id;
  const { seq } = message;
  if (!myId || seq === null) return;
  const key = keyOf(chatId, seq);
  const previous = pendingReactions.get(key);
  const live = () => heldMessage(state().msgs[chatId] ?? [], seq);
  const base = live() ?? previous?.optimistic ?? (onUpdate && message);
  const isAllowed = (target: MessageRecord) => {
    const chat = state().chats[chatId];
    return canReactToMessage(chat, target, false, myId) && isAllowedReaction(chat, emoji);
  };
  if (!base?.reactions || !isAllowed(base)) return;
  if (ensure && reactionOf(base, myId) === emoji) return;

  const isCurrent = sameHistory(chatId);
  const hasAccess = () => isCurrent() && hasPrivateVisibility(state().chats[chatId], base, myId);
  const show = ({ reactions, rev }: MessageRecord) => {
    const held = live();
    if (!hasAccess() || held?.kind === 'deleted') return;
    // A copy that arrived meanwhile may hold newer reactions of others: then only the user's own is
    // changed. The server's answer has no `rev`.
    const isOutrun = held?.rev != null && !(rev != null && held.rev <= rev);
    const shown = isOutrun
      ? withReaction(held, myId, reactionOf({ ...held, reactions }, myId)).reactions
      : reactions;
    if (held) mergeMessages(chatId, [{ ...held, reactions: shown }]);
    onUpdate?.({ ...base, reactions: shown });
  };

  const change: PendingReaction = {
    emoji,
    optimistic: withReaction(base, myId, emoji),
    confirmed: previous?.confirmed ?? base,
    done: Promise.resolve(),
  };
  const isLatest = () => pendingReactions.get(key) === change;
  const send = async () => {
    await previous?.done.catch(() => undefined);
    if (previous) change.confirmed = previous.confirmed;
    if (hasAccess() && isAllowed(live() ?? base)) {
      const answer = await carryOut('POST /chats/:id/messages/:seq/react', {
        id: chatId,
        seq,
        body: { emoji },
      });
      const reactions = completeReactions(answer.message.reactions);
      change.confirmed = { ...change.confirmed, reactions, rev: undefined };
    }
    if (isLatest()) show(change.confirmed);
  };
  show(change.optimistic);
  pendingReactions.set(key, change);
  change.done = send();
  try {
    await change.done;
  } catch (error) {
    if (isLatest()) show(change.confirmed);
    const isOpen = () => isCurrent() && !pendingReactions.has(key);
    if (!isRefusal(error)) lookAgain(chatId, seq, isOpen).catch(() => undefined);
    throw error;
  } finally {
    if (isLatest()) pendingReactions.delete(key);
  }
}

/** After a reaction without a clear answer: fetches the message to see if the server has it. */
async function lookAgain(chatId: string, seq: number, isOpen: () => boolean): Promise<void> {
  const message = await fetchMessage(chatId, seq);
  if (!message || !isOpen()) return;
  writeHistoryCache(chatId, [message]).catch(logStorageFailure);
  mergeMessages(chatId, [message]);
}
