/** The page's splash screen stands in index.html, so that it shows before any script has run. */
export const keepSplash = (): void => undefined;

export const hideSplash = (): void => document.getElementById('splash')?.remove();
