/** Where the app itself has announced a code. */
const awaited = new Set<string>();

/** The sign-in, which sends a code to the address at once. Opened by a link, it only fills the field in. */
export function emailHref(email: string | null) {
  if (email) awaited.add(email);
  return { pathname: '/(auth)/email', params: email ? { email } : {} } as const;
}

export const isAwaited = (email: string): boolean => awaited.has(email);
