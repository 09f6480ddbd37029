import { countLabel } from '@/i18n/format';
import { isPrivateStaff } from '@/lib/private-messages';
import type { ChatRecord, SupportRecord } from '@/lib/records';

/** What the coach does with a support chat. */
export type SupportChange = 'close' | 'reopen';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** How long a chat stays open; rounded up, so that it never closes earlier than it says. */
export const timeLeft = (left: number): string =>
  left > HOUR
    ? countLabel(Math.ceil(left / HOUR), 'hour')
    : countLabel(Math.max(1, Math.ceil(left / MINUTE)), 'minute');

/** Whether the user still has their role in the group that the chat came from. True if unknown. */
export function isStillEntitled(role: SupportRecord['role'], group: ChatRecord | undefined) {
  if (!group) return true;
  return role === 'coach' ? isPrivateStaff(group) : group.role === 'member';
}

/** Whether a new chat can follow a closed one. */
export const isRenewable = (role: SupportRecord['role'], group: ChatRecord | undefined): boolean =>
  isStillEntitled(role, group) && !!(group?.private_chat ?? true);
