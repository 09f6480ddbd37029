/** Phones leave all keys to the field that is written in. */
export const takeKeys =
  (_take: (event: KeyboardEvent) => boolean): (() => void) =>
  () =>
    undefined;
