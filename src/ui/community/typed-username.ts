import { LONGEST_USERNAME } from '../sign-in/username';

/** Keeps the characters that a typed username may have, with an "@" before it. */
export const typedUsername = (text: string): string =>
  text
    .replace(/[^A-Za-z0-9_@]/g, '')
    .toLowerCase()
    .slice(0, LONGEST_USERNAME + 1);
