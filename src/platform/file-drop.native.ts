import type { DropWatcher } from './file-drop';

export type { DropWatcher };

/** Nothing is dragged onto a phone's app. */
export const watchDrops = (_watcher: DropWatcher) => () => undefined;
