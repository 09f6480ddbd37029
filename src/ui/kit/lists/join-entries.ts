/** The earlier entries, then the new ones; one that comes again keeps its place and takes its latest form. */
export const joinEntries = <Entry extends { id: string }>(
  earlier: readonly Entry[] = [],
  more: readonly Entry[] = [],
): Entry[] => [...new Map([...earlier, ...more].map((entry) => [entry.id, entry])).values()];
