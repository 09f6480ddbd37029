import { LONGEST_USERNAME } from '../sign-in/username';

/** What a field for a username keeps of what is typed into it: the name, perhaps with an "@" before it. */
export const typedUsername = (text: string): string =>
  text
    .replace(/[^A-Za-z0-9_@]/g, '')
    .toLowerCase()
    .slice(0, LONGEST_USERNAME + 1);
