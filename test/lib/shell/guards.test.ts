/*
 * Checks where guard sends a user, given the parts of the current route and the state of the
 * session. It returns the route to go to, or null to stay, and the table compares three sessions
 * at each place.
 */
import { guard } from '@/lib/shell/guards';

const signedOut = { authed: false, needsProfile: false };
const unnamed = { authed: true, needsProfile: true };
const settled = { authed: true, needsProfile: false };

const welcome = '/(auth)/welcome';
const profile = '/(auth)/profile';
const chats = '/(tabs)/chats';

test.each([
  // [place, signed out, without a profile, signed in]
  ['', null, null, null],
  ['index', null, null, null],
  ['+not-found', null, null, null],
  ['terms', null, null, null],
  ['(auth)/welcome', null, profile, chats],
  ['(auth)/profile', null, null, chats],
  ['join/[id]', null, profile, null],
  ['i/[token]', welcome, profile, null],
  ['(tabs)/chats', welcome, profile, null],
  ['chat/[id]', welcome, profile, null],
  ['showroom', welcome, profile, null],
])('at "%s" users go to %s signed out, %s without a profile, %s signed in', (place, ...homes) => {
  // Splitting an empty place gives one empty part; the filter turns it into no parts.
  const segments = place.split('/').filter(Boolean);
  expect([signedOut, unnamed, settled].map((session) => guard(segments, session))).toEqual(homes);
});
