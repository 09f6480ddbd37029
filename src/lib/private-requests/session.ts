import { create } from 'zustand';
import { getToken } from '../api';
import { type QueuedRequest, updatePrivateRequestQueue } from '../db';
import type { inOrder } from '../in-order';
import type { ChatRecord, PrivateRequestRecord } from '../records';
import { canSendPrivateRequest } from './rules';

/** A message that waits to be sent to a group's team. */
export interface PrivateRequestQueueRecord extends QueuedRequest {
  /** Null until the request exists. */
  requestId: string | null;
  status: 'queued' | 'failed' | 'sending';
  /** This message creates the request. */
  initial: boolean;
  /**
   * The requests that were known when the creating call was sent. Once this is set, the request may
   * exist, so the message is never sent again but searched in the server's list.
   */
  attemptedAgainst?: string[];
  errorCode?: string;
  /**
   * Set if the request was decided without this message: it has left the queue, and stays on the
   * device until a field takes its text.
   */
  keptFor?: Field;
}

/**
 * The field that gets back a text which didn't reach the team: in the private chat that the request
 * became, or in the group, for the next request. Not in the group's own chat, where everybody would
 * read it.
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

/**
 * The state of the signed-in member's queue. A session is replaced, not cancelled, so each step
 * checks whether it is still current.
 */
export interface PrivateRequestSession {
  account: string;
  token: string;
  onSupportChat: (chat: ChatRecord) => void;
  access: Readonly<Record<string, ChatRecord>>;
  /** `access` comes from a finished sync; nothing is sent before. */
  verified: boolean;
  /** Groups that the member can no longer write to. */
  revoked: Set<string>;
  /** Decisions known before the server's list shows them, by request. */
  decided: Map<string, Decision>;
  /** Stored messages of decided requests, until the server's list shows which arrived. */
  leftover: PrivateRequestQueueRecord[];
  /** Groups with a withdrawal or discard in progress. */
  cancelling: Set<string>;
  entries: PrivateRequestQueueRecord[];
  sending: string | null;
  hydrated: boolean;
  hydrating?: Promise<void>;
  /** Runs changes of stored entries one after another. */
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
  /** Why a group's queue was dropped, by group. */
  failureByChat: Readonly<Record<string, string>>;
  /** Messages missing from an accepted request, by private chat. */
  unsent: Readonly<Record<string, readonly PrivateRequestQueueRecord[]>>;
  /** Messages that the team never received, by group. */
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

/** Replaces the session. The old one's queue leaves memory, but stays on the device. */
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

/** Changes entries on the device, then in memory. `decide` gets the latest entries. */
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

/** Changes fields of one entry, unless it has left the queue. */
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
