import type { FrontOptions } from './front';

/** Phones keep what is covered out of reach by themselves. */
export const comeToFront = (_view: unknown, _options: FrontOptions) => () => undefined;
