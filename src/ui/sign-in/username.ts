/**
 * Holds the lengths and the pattern that a username must match.
 */
export const SHORTEST_USERNAME = 5;
export const LONGEST_USERNAME = 32;

/**
 * One letter and 4 to 31 more characters make 5 to 32, as above. Capitals fail, so callers lower
 * the case first.
 */
export const isUsername = (text: string): boolean => /^[a-z][a-z0-9_]{4,31}$/.test(text);
