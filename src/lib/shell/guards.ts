import type { Href } from 'expo-router';
import type { StoreState } from '../store';

type Session = Pick<StoreState, 'authed' | 'needsProfile'>;

/** Whether the user is signed in and has a name and a handle. */
export const isSettled = ({ authed, needsProfile }: Session): boolean => authed && !needsProfile;

/** The first screen for this user. */
export const homeOf = ({ authed, needsProfile }: Session) => {
  if (!authed) return '/(auth)/welcome' satisfies Href;
  return needsProfile ? ('/(auth)/profile' satisfies Href) : ('/(tabs)/chats' satisfies Href);
};

/** These screens redirect by themselves. */
const OWN_WAY: readonly string[] = ['index', '+not-found'];

/** These screens need no account. */
const OPEN_TO_ALL: readonly string[] =
  process.env.EXPO_PUBLIC_SHOWROOM === '1' ? ['terms', 'showroom'] : ['terms'];

/** Returns the screen to show instead of the current one, or null. Takes its route's segments. */
export function guard([first, second]: readonly string[], session: Session): Href | null {
  if (first === undefined || OWN_WAY.includes(first) || OPEN_TO_ALL.includes(first)) return null;
  const home = homeOf(session);
  const signsIn = first === '(auth)';
  if (!session.authed) return signsIn || first === 'join' ? null : home;
  if (session.needsProfile) return signsIn && second === 'profile' ? null : home;
  return signsIn ? home : null;
}
