/** How often a picture has been asked for. Each press on "Try again" begins another cycle. */
export interface ImageLoad {
  cycle: number;
  tries: number;
  phase: 'loading' | 'retrying' | 'failed';
}

export const FIRST_LOAD: ImageLoad = { cycle: 0, tries: 0, phase: 'loading' };

const MOST_TRIES = 3;
const PAUSE_MS = 1500;

/** The small picture is tried once; where it loads, the bubble never asks for the large one. */
export const triesThumb = ({ cycle, tries }: ImageLoad, hasThumb: boolean): boolean =>
  hasThumb && cycle === 0 && tries === 0;

/** After a failure of the large picture it is loaded past every cache. */
export const isDirectLoad = ({ cycle, tries }: ImageLoad, hasThumb: boolean): boolean =>
  cycle > 0 || tries > (hasThumb ? 1 : 0);

export const afterError = (load: ImageLoad): ImageLoad => ({
  ...load,
  phase: load.tries >= MOST_TRIES ? 'failed' : 'retrying',
});

export const retryDelay = (load: ImageLoad, hasThumb: boolean): number =>
  triesThumb(load, hasThumb) ? 0 : PAUSE_MS * (load.tries + 1);

export const nextTry = (load: ImageLoad): ImageLoad => ({
  ...load,
  tries: load.tries + 1,
  phase: 'loading',
});

export const nextCycle = ({ cycle }: ImageLoad): ImageLoad => ({
  cycle: cycle + 1,
  tries: 0,
  phase: 'loading',
});
