import brand from '../../brand.json';

/**
 * Without a setting, the page's own server answers; on a phone, the local server on the developer's machine. While
 * the app is developed, a phone's `location` is where its code comes from: that machine, at another port.
 */
function ownApi(): string {
  if (typeof document !== 'undefined') return `${location.origin}/api`;
  const machine = typeof location === 'undefined' ? 'localhost' : location.hostname;
  return `http://${machine}:8090/api`;
}

/** The platform's own community: everybody can read it, and nobody deletes it or gives it away. */
export const OFFICIAL_CHAT = 'c_kelvor';

/** Who this build is: names, colours, and where its server is. */
export const BRAND = { ...brand, api: process.env.EXPO_PUBLIC_API_URL ?? ownApi() };
