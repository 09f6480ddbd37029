const DIGIT = 0.6;

/** So wide is a number at most, in bold and as a part of its size. A narrower place would break it in two. */
export const figureWidth = (digits: string, size: number): number =>
  Math.ceil(DIGIT * size * digits.length);
