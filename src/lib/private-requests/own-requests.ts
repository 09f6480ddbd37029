import type { StoreApi, UseBoundStore } from 'zustand';
import { APP_CAP, getToken } from '../api';
import { inOrder } from '../in-order';
import type { ChatRecord } from '../records';
import { hydrate, run } from './delivery';
import {
  beginSession,
  currentSession,
  type OwnRequestsState,
  type PrivateRequestQueueRecord,
  type PrivateRequestSession,
  report,
  useOwnRequestsState,
} from './session';
import { cancel } from './withdrawal';
import { discard, enqueue, retry } from './writing';

const operations = { refresh: () => run(true), enqueue, retry, discard, cancel };

/** The member's own private requests, and the messages that wait to be sent with them. */
export const useOwnPrivateRequestsStore = useOwnRequestsState as unknown as UseBoundStore<
  StoreApi<OwnRequestsState & typeof operations>
>;
useOwnPrivateRequestsStore.setState(operations);

/** Does nothing if the session is running. `onSupportChat` is called once per support chat. */
export function startPrivateRequestSession(
  account: string,
  onSupportChat: (chat: ChatRecord) => void,
): void {
  const token = getToken();
  if (!APP_CAP || token === null || currentSession()?.account === account) return;
  const session: PrivateRequestSession = {
    account,
    token,
    onSupportChat,
    access: {},
    verified: false,
    revoked: new Set(),
    decided: new Map(),
    leftover: [],
    cancelling: new Set(),
    entries: [],
    sending: null,
    hydrated: false,
    changeInOrder: inOrder(),
    refreshAgain: false,
    lastSnapshot: 0,
    seenSupport: new Set(),
  };
  beginSession(session);
  hydrate(session).catch((error: unknown) => report(session, error));
}

/** Unsent messages stay on the device; signing out deletes them. */
export const stopPrivateRequestSession = (): void => beginSession(null);

export const privateRequestQueueFor = (
  queue: readonly PrivateRequestQueueRecord[],
  chatId: string,
  requestId?: string | null,
): PrivateRequestQueueRecord[] =>
  queue.filter((entry) => entry.chatId === chatId && entry.requestId === (requestId ?? null));
