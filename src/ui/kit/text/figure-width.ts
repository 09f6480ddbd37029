const DIGIT = 0.6;

/** The most width that a bold number takes. With less, it would break in two. */
export const figureWidth = (digits: string, size: number): number =>
  Math.ceil(DIGIT * size * digits.length);
