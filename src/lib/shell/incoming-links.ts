const COMPANY = /^\/(?:@|%40)([A-Za-z0-9_]{2,64})\/?$/;
const SHORT_LINK = /^\/([cu])\/([A-Za-z0-9_@-]{2,64})\/?$/;

const isWebLink = (link: string) => /^https?:\/\//i.test(link);

/** Keeps only the first of several parameters with the same name: screens expect a single value. */
function givenOnce(address: string): string {
  const [path = '', query] = address.split(/\?(.*)/s);
  if (query === undefined) return address;
  const names = new Set<string | undefined>();
  const isFirst = (part: string) => {
    const [name] = new URLSearchParams(part).keys();
    return !names.has(name) && !!names.add(name);
  };
  return `${path}?${query.split('&').filter(isFirst).join('&')}`;
}

/**
 * Returns the route for a link from outside: a URL of the public site, a URL in the app's own
 * scheme, or a path. Unreadable links lead to the start.
 */
export function routeOfLink(link: string): string {
  try {
    const site = isWebLink(link) ? new URL(link) : undefined;
    const bare = link.startsWith('/') ? link : '/' + link.replace(/^[a-z]+:\/\//i, '');
    const path = site?.pathname ?? bare.replace(/[?#].*/s, '');
    const company = COMPANY.exec(path)?.[1];
    if (company) return `/brand/${company}`;
    const [, kind, ref] = SHORT_LINK.exec(path) ?? [];
    if (kind && ref) return `/link/${kind}/${ref}`;
    // The profile form of the sign-in has the same path, but no link needs to lead there.
    if (path === '/profile') return '/(tabs)/profile';
    if (!site) return givenOnce(link);
    // The query names the payment of a paid membership.
    return path.startsWith('/join/') ? path + givenOnce(site.search) : path;
  } catch {
    return '/';
  }
}
