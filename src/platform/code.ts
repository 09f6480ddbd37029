const loaded = new Promise<void>((settle) => {
  document.addEventListener('DOMContentLoaded', () => settle(), { once: true });
});

/** Resolves when all of the page's main scripts have loaded. The first runs before the others. */
export const codeLoaded = (): Promise<void> => loaded;
