/** Tells the open request screens that something about a chat's requests changed; they reload by themselves. */
type Listener = (chatId: string) => void;

const listeners = new Set<Listener>();

export function subscribePrivateRequests(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const invalidatePrivateRequests = (chatId: string): void =>
  listeners.forEach((listener) => listener(chatId));
