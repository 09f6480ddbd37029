import type { ChatRecord } from '../../records';
import type { Incomplete } from '../../records/incomplete';
import { changedSince, type LivePart, stampNow } from '../live/live-stamps';
import { prefsChangedSince, prefVersionNow } from './pref-changes';

/** When a chat record was asked for, counted in local changes. */
export interface FetchMoment {
  prefVersion: number;
  liveStamp: number;
}

/** To be noted before the request. */
export const fetchMoment = (): FetchMoment => ({
  prefVersion: prefVersionNow(),
  liveStamp: stampNow(),
});

/** A fetched chat record, with what was changed here while it was on its way. */
export function mergeFetchedChat<Chat extends Incomplete<ChatRecord>>(
  incoming: Chat,
  held: ChatRecord | undefined,
  moment: FetchMoment,
): Chat {
  if (!held?.role || !incoming.role) return incoming;
  const isNewerHere = (part: LivePart) => changedSince(held.id, part, moment.liveStamp);
  const merged = {
    ...incoming,
    ...prefsChangedSince(held, moment.prefVersion),
    ...(isNewerHere('room') && { room: held.room }),
    ...(isNewerHere('support') && { support: held.support, can_post: held.can_post }),
  };
  if (held.last_seq === incoming.last_seq) {
    const { last_text, last_sender, preview_rev } = held;
    if (isNewerHere('preview')) return { ...merged, last_text, last_sender, preview_rev };
    if (preview_rev && preview_rev > (incoming.preview_rev ?? 0)) return { ...merged, preview_rev };
  }
  return merged;
}
