const COMPANY = /^\/(?:@|%40)([A-Za-z0-9_]{2,64})\/?$/;
const SHORT_LINK = /^\/([cu])\/([A-Za-z0-9_@-]{2,64})\/?$/;

const isWebLink = (link: string) => /^https?:\/\//i.test(link);

/** A parameter that is given twice counts as it was given first: screens take one value of each. */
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
 * The route for a link from outside: an address of the public site, one in the app's own scheme, or a path.
 * Whatever can't be read leads to the start.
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
    // The first profile has this address too, but nobody needs a link to get there.
    if (path === '/profile') return '/(tabs)/profile';
    if (!site) return givenOnce(link);
    // A paid membership finds its payment by the query.
    return path.startsWith('/join/') ? path + givenOnce(site.search) : path;
  } catch {
    return '/';
  }
}
