const reloads = new Set<() => void>();

/** Makes all open views reload: after a lost answer, their data may be outdated. */
export const reloadViews = (): void => reloads.forEach((reload) => reload());

/** Registers a reload; returns a function that removes it. */
export function onReloadViews(reload: () => void): () => void {
  reloads.add(reload);
  return () => void reloads.delete(reload);
}
