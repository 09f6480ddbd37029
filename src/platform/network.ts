/** Calls the listener when the network is back, until the returned function is called. */
export function followNetwork(listener: () => void): () => void {
  window.addEventListener('online', listener);
  return () => window.removeEventListener('online', listener);
}

/** The browser notices a lost network at once, sockets only after a while. */
export const hasNetwork = (): boolean => navigator.onLine;
