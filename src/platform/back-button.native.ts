import type { Closing } from './back-button';

/** A phone tells the topmost window itself. */
export const closeByBackButton = (_own: Closing) => (): void => undefined;
