/** Phones cut a line off where reading stops. */
export const withWholeNumbers = (text: string) => text;
