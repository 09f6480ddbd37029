/**
 * There is no page to wait for, so this resolves at once.
 */
export const codeLoaded = (): Promise<void> => Promise.resolve();
