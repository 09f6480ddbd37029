/** On phones, all keys go to the focused field. */
export const takeKeys =
  (_take: (event: KeyboardEvent) => boolean): (() => void) =>
  () =>
    undefined;
