import { dateNow } from '@/platform/time';
import { saveChatChanges } from '../../db';
import { expireChatMute, nextMuteExpiry } from '../../mute';
import { publish, state } from '../state';
import { updateChatIndex } from './chat-index';

/** Timers can't wait longer; a later end is reached in several waits. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

let timer: ReturnType<typeof setTimeout> | undefined;

export const stopMuteTimer = (): void => clearTimeout(timer);

/** One timer wakes the store at the next end of a timed mute. */
export function scheduleMuteExpiry(): void {
  stopMuteTimer();
  const next = nextMuteExpiry(Object.values(state().chats));
  if (!Number.isFinite(next)) return;
  const wait = Math.max(0, Math.min(next - dateNow(), LONGEST_WAIT_MS));
  timer = setTimeout(refreshMuteExpirations, wait);
}

/** Ends the mutes whose time is over. */
export function refreshMuteExpirations(): void {
  const now = dateNow();
  const ended = Object.values(state().chats).flatMap((chat) => {
    const current = expireChatMute(chat, now);
    return current === chat ? [] : [current];
  });
  if (ended.length > 0) {
    saveChatChanges(ended);
    publish(updateChatIndex(state(), ended));
  }
  scheduleMuteExpiry();
}
