/** What a field for a username keeps of what is typed into it. */
export const typedUsername = (text: string): string =>
  text.replace(/[^A-Za-z0-9_@]/g, '').toLowerCase();
