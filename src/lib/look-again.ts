const looks = new Set<() => void>();

/** What is shown may be old, as when the answer to a change was lost. Whoever shows the matter looks again. */
export const tellDoubt = (): void => looks.forEach((look) => look());

/** Gives what ends it. */
export function atDoubt(look: () => void): () => void {
  looks.add(look);
  return () => void looks.delete(look);
}
