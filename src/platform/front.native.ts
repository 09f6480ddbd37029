import type { FrontOptions } from './front';

/** Phones block covered screens by themselves. */
export const comeToFront = (_view: unknown, _options: FrontOptions) => () => undefined;
