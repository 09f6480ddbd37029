import type { ChatRecord } from '@/lib/records';
import { prefsChangedSince, prefVersionNow } from './chat-prefs';
import { previewChangedSince, previewStampNow } from './preview-stamps';

/** When a chat record was asked for, counted in local changes. */
export interface FetchMoment {
  prefVersion: number;
  previewStamp: number;
}

/** To be noted before the request. */
export const fetchMoment = (): FetchMoment => ({
  prefVersion: prefVersionNow(),
  previewStamp: previewStampNow(),
});

/** A fetched chat record, with what was changed here while it was on its way. */
export function mergeFetchedChat(
  incoming: ChatRecord,
  held: ChatRecord | undefined,
  moment: FetchMoment,
): ChatRecord {
  if (!held?.role || !incoming.role) return incoming;
  let merged = { ...incoming, ...prefsChangedSince(held, moment.prefVersion) };
  if (held.last_seq === incoming.last_seq) {
    const { last_text, last_sender, preview_rev } = held;
    if (previewChangedSince(held.id, moment.previewStamp)) {
      merged = { ...merged, last_text, last_sender, preview_rev };
    } else if (preview_rev && preview_rev > (incoming.preview_rev ?? 0)) {
      merged = { ...merged, preview_rev };
    }
  }
  return merged;
}
