/** The step nearest to the finger. Steps begin on the side where reading starts. */
export const stepAt = (partFromLeft: number, count: number, isRtl: boolean): number =>
  Math.round((isRtl ? 1 - partFromLeft : partFromLeft) * (count - 1));
