/** Appends new entries to earlier ones. A known entry is updated and keeps its place. */
export const joinEntries = <Entry extends { id: string }>(
  earlier: readonly Entry[] = [],
  more: readonly Entry[] = [],
): Entry[] => [...new Map([...earlier, ...more].map((entry) => [entry.id, entry])).values()];
