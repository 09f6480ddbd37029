/** How often a picture was requested. Each press on "Try again" starts another cycle. */
export interface ImageLoad {
  cycle: number;
  tries: number;
  phase: 'loading' | 'retrying' | 'failed';
}

export const FIRST_LOAD: ImageLoad = { cycle: 0, tries: 0, phase: 'loading' };

const MOST_TRIES = 3;
const PAUSE_MS = 1500;

/** The thumbnail is tried once. If it loads, the large picture is never requested. */
export const triesThumb = ({ cycle, tries }: ImageLoad, hasThumb: boolean): boolean =>
  hasThumb && cycle === 0 && tries === 0;

/** After a failure, the large picture is loaded without any cache. */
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
