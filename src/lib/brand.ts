import brand from '../../brand.json';

/** Without a setting, the page's own server answers; on a phone, a server on the developer's machine. */
const ownApi = () =>
  typeof location === 'undefined' ? 'http://localhost:8090/api' : `${location.origin}/api`;

/** Who this build is: names, colours, and where its server is. */
export const BRAND = { ...brand, api: process.env.EXPO_PUBLIC_API_URL ?? ownApi() };
