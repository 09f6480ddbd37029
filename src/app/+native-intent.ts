import { routeOfLink } from '@/lib/shell/incoming-links';

/** The router asks this about every link that the system hands to the app. */
export const redirectSystemPath = ({ path }: { path: string }): string => routeOfLink(path);
