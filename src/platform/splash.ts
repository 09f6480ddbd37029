/** The page's splash screen is part of index.html, so that it shows before any script runs. */
export const keepSplash = (): void => undefined;

export const hideSplash = (): void => document.getElementById('splash')?.remove();
