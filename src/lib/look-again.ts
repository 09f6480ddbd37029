const looks = new Set<() => void>();

/** Makes all open views reload: after a lost answer, their data may be outdated. */
export const tellDoubt = (): void => looks.forEach((look) => look());

/** Registers a reload; returns a function that removes it. */
export function atDoubt(look: () => void): () => void {
  looks.add(look);
  return () => void looks.delete(look);
}
