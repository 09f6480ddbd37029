/** Checks parts of links from outside the app before they become part of a request's path. */

export const isChatId = (text: unknown): text is string =>
  typeof text === 'string' && /^[A-Za-z0-9_-]{3,64}$/.test(text);

/** A token of an invitation or payment link. Dots alone would lead to another path. */
export const isLinkToken = (text: unknown): text is string =>
  typeof text === 'string' && /^(?!\.+$)[A-Za-z0-9._~-]{1,256}$/.test(text);
