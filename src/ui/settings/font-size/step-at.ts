/** The nearest of several steps along the way from the side where reading starts. */
export const stepAt = (partFromLeft: number, count: number, isRtl: boolean): number =>
  Math.round((isRtl ? 1 - partFromLeft : partFromLeft) * (count - 1));
