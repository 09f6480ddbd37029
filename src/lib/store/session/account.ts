/*
 * Loads the signed-in account and hands it on: to storage, where the next start finds it, to the
 * store, and to the private requests. Calls of `refreshMe` may overlap, so the session token and
 * two counters decide which answers are used. `startRequestSession` is also called at a start with
 * a stored account, before the server has answered.
 */
import { getToken } from '../../api';
import { ask } from '../../ask';
import { kvSet } from '../../db';
import { setPrivateRequestAccess, startPrivateRequestSession } from '../../private-requests';
import type { MeAnswer, MeRecord, IncompleteMeRecord } from '../../records';
import { completeMe } from '../../records/complete';
import { hasSynced, sync } from '../chats/sync';
import { publish, state } from '../state';
import { rereadMixedWindows } from '../window/window';
import { keepSwitches } from './switches';

export const lacksProfile = (me: MeRecord): boolean => !me.name || !me.username;

/** Keeps the known name and username if the answer lacks them. */
function named(user: IncompleteMeRecord): IncompleteMeRecord {
  const { me } = state();
  // Names held for a different user id aren't carried over.
  const known = me?.id === user.id ? me : undefined;
  return { ...user, name: user.name ?? known?.name, username: user.username ?? known?.username };
}

let looks = 0;
/** Number of the latest request whose answer was shown. */
let lookShown = 0;

/** Reloads the account. Ignores answers of an earlier session, or overtaken by a newer one. */
export async function refreshMe(): Promise<MeAnswer> {
  const token = getToken();
  looks += 1;
  const look = looks;
  const answer = await ask('GET /me');
  // If request 2 is answered first, `lookShown` is 2 and the late answer to 1 is not stored,
  // though its caller still gets it. Answered in order, both are shown.
  if (getToken() !== token || look < lookShown) return answer;
  lookShown = look;
  const { features, device_controls, has_earnings } = answer;
  const me = completeMe(named(answer.user));
  const myAcademies = answer.academies ?? [];
  // Read before `publish`, which sets `me`.
  const wasKnown = !!state().me;
  kvSet('me', me);
  kvSet('myAcademies', myAcademies);
  publish({
    me,
    myAcademies,
    needsProfile: lacksProfile(me),
    features: features ?? {},
    device_controls: device_controls ?? undefined,
    has_earnings,
  });
  keepSwitches(state());
  if (!wasKnown) rereadMixedWindows();
  startRequestSession(me.id);
  return answer;
}

export function startRequestSession(userId: string): void {
  startPrivateRequestSession(userId, (chat) => {
    // Also true for a chat that the store doesn't hold.
    if (!state().chats[chat.id]?.role) void sync(true);
  });
  setPrivateRequestAccess(state().chats, hasSynced());
}
