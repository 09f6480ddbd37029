import { sessionMap } from '@/lib/store/session/session-memory';

/** When the user last sent something from each chat's composer: slow mode counts from there. */
export const lastSendAt = sessionMap<string, number>();
