/** Phones have no Escape key. */
export const closeByEscape =
  (_close: () => void): (() => void) =>
  () =>
    undefined;
