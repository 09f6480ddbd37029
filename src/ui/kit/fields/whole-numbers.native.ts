/** Phones cut a line where reading ends, which leaves the beginning of a number. */
export const withWholeNumbers = (text: string) => text;
