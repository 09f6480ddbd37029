/** Hears of a network that is there again. The result ends that. */
export function followNetwork(listener: () => void): () => void {
  window.addEventListener('online', listener);
  return () => window.removeEventListener('online', listener);
}

/** The browser knows at once, the sockets after a while. */
export const hasNetwork = (): boolean => navigator.onLine;
