export const SHORTEST_USERNAME = 5;
export const LONGEST_USERNAME = 32;

/** What stays of the typed text. */
export const typedUsername = (text: string): string => text.replace(/\W/g, '').toLowerCase();

export const isUsername = (text: string): boolean => /^[a-z][a-z0-9_]{4,31}$/.test(text);
