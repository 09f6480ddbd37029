import type { ChatRecord } from '../../records';
import type { Incomplete } from '../../records/incomplete';
import { changedSince, type LivePart, stampNow } from '../live/live-stamps';
import { prefsChangedSince, prefVersionNow } from './pref-changes';

/** Counters of local changes when a chat record was requested. */
export interface FetchMoment {
  prefVersion: number;
  liveStamp: number;
}

/** Call it before the request. */
export const fetchMoment = (): FetchMoment => ({
  prefVersion: prefVersionNow(),
  liveStamp: stampNow(),
});

/** The server may omit these fields when they are off. None of them affects access to history. */
const SWITCHED = [
  'slow_mode',
  'auto_delete',
  'no_save',
  'locked_content',
  'no_screenshots',
  'hide_members',
  'emoji_mode',
  'reactions',
  'member_perms',
  'write_banned',
  'muted_until',
] as const satisfies (keyof ChatRecord)[];
const OFF = Object.fromEntries(SWITCHED.map((field) => [field, undefined]));

/** Turns off the fields above that a whole record omits, before it is merged into the held one. */
export const withOff = <Chat extends Incomplete<ChatRecord>>(whole: Chat): Chat => ({
  ...OFF,
  ...whole,
});

/** A fetched chat record, with the changes made here during the request. */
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
