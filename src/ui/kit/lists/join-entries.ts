/** Appends new entries to earlier ones. One that comes again is updated in its old place. */
export const joinEntries = <Entry extends { id: string }>(
  earlier: readonly Entry[] = [],
  more: readonly Entry[] = [],
): Entry[] => [...new Map([...earlier, ...more].map((entry) => [entry.id, entry])).values()];
