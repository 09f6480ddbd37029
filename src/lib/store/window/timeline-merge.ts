import {
  hasPrivateVisibility,
  isPrivateMessage,
  isProtectedChat,
  timelineOrder,
} from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import { sameJson } from '../../same-json';
import { withPendingEdit } from '../pending-edits';

/** A window's messages by id, the accepted ones also by `seq`. */
type Index = Map<string | number, MessageRecord>;

/** Created by the first merge into a window, then passed on to the merged window. */
const indexes = new WeakMap<readonly MessageRecord[], Index>();

function enter(index: Index, message: MessageRecord): void {
  index.set(message.id, message);
  if (message.seq != null) index.set(message.seq, message);
}

function leave(index: Index, message: MessageRecord): void {
  for (const key of [message.id, message.seq]) {
    if (key != null && index.get(key) === message) index.delete(key);
  }
}

function indexOf(messages: readonly MessageRecord[]): Index {
  let index = indexes.get(messages);
  if (!index) {
    index = new Map();
    for (const message of messages) enter(index, message);
    indexes.set(messages, index);
  }
  return index;
}

/** The accepted message with that number, if the window holds it. */
export const heldMessage = (
  messages: readonly MessageRecord[],
  seq: number,
): MessageRecord | undefined => indexOf(messages).get(seq);

const inMergeOrder = (copies: readonly MessageRecord[], prepend: boolean) =>
  prepend ? [...copies].reverse() : copies;

/** Drops copies with a lower `rev` than the held one, or than an earlier one in the list. */
export function newerCopies(
  held: readonly MessageRecord[],
  incoming: readonly MessageRecord[],
  prepend = false,
): readonly MessageRecord[] {
  if (incoming.every((copy) => copy.rev == null)) return incoming;
  const index = indexOf(held);
  const taken = new Map<number, MessageRecord>();
  const newer = inMergeOrder(incoming, prepend).filter((copy) => {
    if (copy.seq == null) return true;
    const known = (taken.get(copy.seq) ?? index.get(copy.seq))?.rev;
    if (known != null && copy.rev != null && copy.rev < known) return false;
    taken.set(copy.seq, copy);
    return true;
  });
  return inMergeOrder(newer, prepend);
}

/** Adds to the server's copy what only this device or the previous copy knows. */
function completed(
  told: MessageRecord,
  existing: MessageRecord | undefined,
  unsent: MessageRecord | undefined,
  chat: ChatRecord | undefined,
): MessageRecord {
  const copy = chat ? withPendingEdit(chat.id, told) : told;
  const file = copy.local_uri ? undefined : (existing ?? unsent)?.local_uri;
  const keepsFile =
    file &&
    copy.kind !== 'video' &&
    !isPrivateMessage(copy) &&
    !isProtectedChat(chat, chat?.id ?? '');
  const keepsMention =
    copy.mentions_me === undefined &&
    existing?.mentions_me !== undefined &&
    copy.kind !== 'deleted';
  if (!keepsFile && !keepsMention) return copy;
  return {
    ...copy,
    ...(keepsFile && { local_uri: file }),
    ...(keepsMention && {
      mentions_me: existing.mentions_me,
      mention_read: existing.mention_read,
      mention_kind: existing.mention_kind,
    }),
  };
}

/** Also true for anonymous senders, and before the account is known: both may be the user. */
export const mayBeMine = ({ sender }: MessageRecord, myId: string | null | undefined): boolean =>
  !myId || sender?.id === myId || !!sender?.anon;

/** The index for an accepted message: after equal ones, or before them with `prepend`. */
function placeOf(rows: readonly MessageRecord[], message: MessageRecord, prepend: boolean): number {
  let low = 0;
  let high = rows.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    const other = rows[middle]!;
    const order = other.seq == null ? 1 : timelineOrder(other, message);
    if (order < 0 || (order === 0 && !prepend)) low = middle + 1;
    else high = middle;
  }
  return low;
}

/**
 * Merges copies of messages into a window: accepted ones in timeline order, unsent ones at the end.
 * Each message appears once, whichever arrives first, the sender's copy or the server's. Returns
 * the same array if nothing changed.
 */
export function mergeTimeline(
  held: MessageRecord[],
  incoming: readonly MessageRecord[],
  chat: ChatRecord | undefined,
  myId: string | null | undefined,
  prepend = false,
): MessageRecord[] {
  const index = indexOf(held);
  let rows = held;
  const change = () => {
    if (rows === held) rows = [...held];
    return rows;
  };
  const remove = (message: MessageRecord) => {
    change().splice(rows.indexOf(message), 1);
    leave(index, message);
  };

  for (const copy of inMergeOrder(incoming, prepend)) {
    if (isPrivateMessage(copy) && !hasPrivateVisibility(chat, copy, myId)) continue;
    const namesake = index.get(copy.id);
    if (copy.seq == null && namesake?.seq != null) continue; // accepted meanwhile
    const existing = copy.seq == null ? namesake : index.get(copy.seq);
    const isUnsent = copy.seq != null && namesake?.seq === null && mayBeMine(copy, myId);
    const unsent = isUnsent ? namesake : undefined;
    const message = completed(copy, existing, unsent, chat);
    if (existing && !unsent && sameJson(existing, message)) continue;

    if (unsent) remove(unsent);
    if (existing?.created_at === message.created_at) {
      change()[rows.indexOf(existing)] = message;
      leave(index, existing);
    } else {
      if (existing) remove(existing);
      const at = message.seq == null ? rows.length : placeOf(rows, message, prepend);
      change().splice(at, 0, message);
    }
    enter(index, message);
  }
  if (rows !== held) {
    indexes.delete(held);
    indexes.set(rows, index);
  }
  return rows;
}
