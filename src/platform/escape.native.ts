/** Phones have no such key. */
export const closeByEscape =
  (_close: () => void): (() => void) =>
  () =>
    undefined;
