import { routeOfLink } from '@/lib/shell/incoming-links';

/** The router calls this for every link that the system opens in the app. */
export const redirectSystemPath = ({ path }: { path: string }): string => routeOfLink(path);
