import type { DropWatcher } from './file-drop';

export type { DropWatcher };

/** Phones have no file drops. */
export const watchDrops = (_watcher: DropWatcher) => () => undefined;
