import { create } from 'zustand';
import { getToken } from '../api';
import { type QueuedRequest, updatePrivateRequestQueue } from '../db';
import type { inOrder } from '../in-order';
import type { ChatRecord, PrivateRequestRecord } from '../records';
import { canSendPrivateRequest } from './rules';

/** One message that waits to reach a group's team. */
export interface PrivateRequestQueueRecord extends QueuedRequest {
  /** Null while the request that it belongs to does not exist yet. */
  requestId: string | null;
  status: 'queued' | 'failed' | 'sending';
  /** This message creates the request. */
  initial: boolean;
  /**
   * The requests that were known when the creation was sent. Once it is there, the request may exist, so the
   * message is never sent again: it is looked for in the server's list.
   */
  attemptedAgainst?: string[];
  errorCode?: string;
  /** Its request was decided without it: it has left the queue, and stays on the device until a field takes it. */
  keptFor?: Field;
}

/**
 * Where its writer finds a text that didn't get to the team: in the private chat that the request has become, or in
 * the group, where the next request is written. In the group's own chat everybody would read along.
 */
export interface Field {
  place: 'unsent' | 'returned';
  chatId: string;
}

export interface Decision {
  status: 'accepted' | 'rejected' | 'cancelled';
  at: number;
  supportChatId?: string;
}

/** What the signed-in member's queue knows. It is abandoned, not cancelled: each step asks whether it still counts. */
export interface PrivateRequestSession {
  account: string;
  token: string;
  onSupportChat: (chat: ChatRecord) => void;
  access: Readonly<Record<string, ChatRecord>>;
  /** `access` comes from a completed sync; nothing is delivered before. */
  verified: boolean;
  /** Groups that the member can no longer write to. */
  revoked: Set<string>;
  /** Decisions learnt before the server's list shows them, by request. */
  decided: Map<string, Decision>;
  /** What waited for requests that were decided, until the server's list shows which of it arrived. Still on the disk. */
  leftover: PrivateRequestQueueRecord[];
  /** Groups with a withdrawal or discard in progress. */
  cancelling: Set<string>;
  entries: PrivateRequestQueueRecord[];
  sending: string | null;
  hydrated: boolean;
  hydrating?: Promise<void>;
  /** For changes of stored entries. */
  changeInOrder: ReturnType<typeof inOrder>;
  running?: Promise<void>;
  refreshAgain: boolean;
  lastSnapshot: number;
  seenSupport: Set<string>;
}

export interface OwnRequestsState {
  requests: PrivateRequestRecord[];
  chats: ChatRecord[];
  queue: PrivateRequestQueueRecord[];
  loading: boolean;
  loaded: boolean;
  error: unknown;
  /** By group: why its queue was dropped. */
  failureByChat: Readonly<Record<string, string>>;
  /** By private chat: what its request was approved without. */
  unsent: Readonly<Record<string, readonly PrivateRequestQueueRecord[]>>;
  /** By group: what its team never got. */
  returned: Readonly<Record<string, readonly PrivateRequestQueueRecord[]>>;
}

const NOTHING: OwnRequestsState = {
  requests: [],
  chats: [],
  queue: [],
  loading: false,
  loaded: false,
  error: null,
  failureByChat: {},
  unsent: {},
  returned: {},
};

export const useOwnRequestsState = create<OwnRequestsState>()(() => NOTHING);

let session: PrivateRequestSession | null = null;

export const isCurrent = (asked: PrivateRequestSession): boolean =>
  asked === session && getToken() === asked.token;

export const currentSession = (): PrivateRequestSession | null =>
  session && isCurrent(session) ? session : null;

/** Replaces the session; the old one's queue leaves memory, but not the device. */
export function beginSession(next: PrivateRequestSession | null): void {
  if (session) session.entries = [];
  session = next;
  useOwnRequestsState.setState(NOTHING);
}

export const maySend = ({ access }: PrivateRequestSession, chatId: string): boolean =>
  canSendPrivateRequest(access[chatId]);

export const report = (asked: PrivateRequestSession, error: unknown): void => {
  if (isCurrent(asked)) useOwnRequestsState.setState({ error });
};

export function publishQueue(asked: PrivateRequestSession): void {
  if (!isCurrent(asked)) return;
  const queue = asked.entries
    .filter((entry) => !asked.revoked.has(entry.chatId) && maySend(asked, entry.chatId))
    .map((entry) =>
      entry.id === asked.sending ? { ...entry, status: 'sending' as const } : entry,
    );
  useOwnRequestsState.setState({ queue });
}

export interface EntryChange {
  rewritten?: PrivateRequestQueueRecord[];
  dropped?: string[];
}

/** Changes entries on the device first, then in memory. `decide` sees them as they stand when its turn comes. */
export const changeEntries = (
  asked: PrivateRequestSession,
  decide: (entries: readonly PrivateRequestQueueRecord[]) => EntryChange,
): Promise<void> =>
  asked.changeInOrder(async () => {
    if (!isCurrent(asked)) return;
    const { rewritten = [], dropped = [] } = decide(asked.entries);
    const kept = rewritten.filter((entry) => !asked.revoked.has(entry.chatId));
    if (kept.length === 0 && dropped.length === 0) return;
    await updatePrivateRequestQueue(asked.account, kept, dropped);
    if (!isCurrent(asked)) return;
    const byId = new Map(kept.map((entry) => [entry.id, entry]));
    asked.entries = asked.entries
      .filter((entry) => !dropped.includes(entry.id))
      .map((entry) => byId.get(entry.id) ?? entry)
      .filter((entry) => !entry.keptFor);
    publishQueue(asked);
  });

/** Changes fields of one entry; one that has left the queue stays away. */
export const patchEntry = (
  asked: PrivateRequestSession,
  entryId: string,
  change: Partial<PrivateRequestQueueRecord>,
): Promise<void> =>
  changeEntries(asked, (entries) => ({
    rewritten: entries
      .filter((entry) => entry.id === entryId)
      .map((entry) => ({ ...entry, ...change })),
  }));

export const dropEntries = (
  asked: PrivateRequestSession,
  test: (entry: PrivateRequestQueueRecord) => boolean,
): Promise<void> =>
  changeEntries(asked, (entries) => ({
    dropped: entries.filter(test).map((entry) => entry.id),
  }));
