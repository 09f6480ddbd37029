/** The words and phrases of a text that has one a line, or commas between them. A single letter is none. */
export const wordsIn = (typed: string): string[] =>
  typed
    .split(/[\r\n,،]+/)
    .map((word) => word.trim())
    .filter((word) => word.length >= 2);
