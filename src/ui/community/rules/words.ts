/** The words and phrases of a text, separated by lines or commas. Ignores single letters. */
export const wordsIn = (typed: string): string[] =>
  typed
    .split(/[\r\n,،]+/)
    .map((word) => word.trim())
    .filter((word) => word.length >= 2);
