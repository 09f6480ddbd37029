import type { MessageRecord } from '../../records';

interface Subscriber {
  listener: (message: MessageRecord) => void;
  onReset: () => void;
}

const subscribers = new Map<string, Set<Subscriber>>();

/**
 * For views that show messages outside the window. `listener` gets each changed message; after
 * `onReset`, all must be loaded again, as changes may have been missed.
 */
export function subscribeMessageUpdates(
  chatId: string,
  listener: (message: MessageRecord) => void,
  onReset: () => void,
): () => void {
  const subscriber = { listener, onReset };
  const ofChat = subscribers.get(chatId) ?? new Set();
  subscribers.set(chatId, ofChat.add(subscriber));
  return () => {
    ofChat.delete(subscriber);
    if (ofChat.size === 0 && subscribers.get(chatId) === ofChat) subscribers.delete(chatId);
  };
}

export function notifyMessageUpdates(chatId: string, messages: readonly MessageRecord[]): void {
  for (const message of messages) {
    subscribers.get(chatId)?.forEach(({ listener }) => listener(message));
  }
}

export const notifyHistoryReset = (chatId: string): void =>
  subscribers.get(chatId)?.forEach(({ onReset }) => onReset());
