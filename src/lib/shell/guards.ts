import type { Href } from 'expo-router';
import type { StoreState } from '../store';

type Session = Pick<StoreState, 'authed' | 'needsProfile'>;

/** Signed in, with a name and a handle. */
export const isSettled = ({ authed, needsProfile }: Session): boolean => authed && !needsProfile;

/** Where the app begins for this user. */
export const homeOf = ({ authed, needsProfile }: Session) => {
  if (!authed) return '/(auth)/welcome' satisfies Href;
  return needsProfile ? ('/(auth)/profile' satisfies Href) : ('/(tabs)/chats' satisfies Href);
};

/** These decide by themselves where to go on. */
const OWN_WAY: readonly string[] = ['index', '+not-found'];

/** Anybody may look at these. */
const OPEN_TO_ALL: readonly string[] =
  process.env.EXPO_PUBLIC_SHOWROOM === '1' ? ['terms', 'showroom'] : ['terms'];

/** The screen that the user must see instead of the current one, given by its route's segments; null lets them stay. */
export function guard([first, second]: readonly string[], session: Session): Href | null {
  if (first === undefined || OWN_WAY.includes(first) || OPEN_TO_ALL.includes(first)) return null;
  const home = homeOf(session);
  const signsIn = first === '(auth)';
  if (!session.authed) return signsIn || first === 'join' ? null : home;
  if (session.needsProfile) return signsIn && second === 'profile' ? null : home;
  return signsIn ? home : null;
}
