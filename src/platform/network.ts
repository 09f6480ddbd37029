/** Hears of a network that is there again. The result ends that. */
export function followNetwork(listener: () => void): () => void {
  window.addEventListener('online', listener);
  return () => window.removeEventListener('online', listener);
}
