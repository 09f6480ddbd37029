import brand from '../../brand.json';

/**
 * Without a setting, a page uses its own server, and a phone the local server on the developer's
 * machine. In development, a phone's `location` is that machine, at another port.
 */
function ownApi(): string {
  if (typeof document !== 'undefined') return `${location.origin}/api`;
  const machine = typeof location === 'undefined' ? 'localhost' : location.hostname;
  return `http://${machine}:8090/api`;
}

/** The platform's own community. Everybody can read it; nobody can delete it or transfer it. */
export const OFFICIAL_CHAT = 'c_kelvor';

/** This build's names, colours and server address. */
export const BRAND = { ...brand, api: process.env.EXPO_PUBLIC_API_URL ?? ownApi() };
