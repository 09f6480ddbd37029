/** Tells open screens that a chat's requests have changed, so that they reload. */
type Listener = (chatId: string) => void;

const listeners = new Set<Listener>();

export function subscribePrivateRequests(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const invalidatePrivateRequests = (chatId: string): void =>
  listeners.forEach((listener) => listener(chatId));
