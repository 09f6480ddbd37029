/** Addresses for which the app itself has announced a code. */
const awaited = new Set<string>();

/** The sign-in for an address. Sends a code at once; the same link from outside doesn't. */
export function emailHref(email: string | null) {
  if (email) awaited.add(email);
  return { pathname: '/(auth)/email', params: email ? { email } : {} } as const;
}

export const isAwaited = (email: string): boolean => awaited.has(email);
