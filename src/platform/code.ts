const loaded = new Promise<void>((settle) => {
  document.addEventListener('DOMContentLoaded', () => settle(), { once: true });
});

/** The page's code comes in several files, and the first already runs while the others load. Settles with the last. */
export const codeLoaded = (): Promise<void> => loaded;
