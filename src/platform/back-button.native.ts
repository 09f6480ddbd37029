import type { Closing } from './back-button';

/** Phones send the back button to the topmost window by themselves. */
export const closeByBackButton = (_own: Closing) => (): void => undefined;
