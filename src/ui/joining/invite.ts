import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { joinOutcome } from '@/lib/discovery';
import type { InvitePageAnswer } from '@/lib/records';
import { completeListed } from '@/lib/records/complete';
import { forgetInvite } from '@/lib/shell/saved-links';

/** Whether the server has said that the link is invalid. A lost connection doesn't count. */
export const isInvalidLink = (error: unknown): boolean =>
  isRefusal(error) && [400, 404, 410].includes(error.status);

/**
 * Loads the invite of a link. A link that was kept for after the sign-in is dropped once the server
 * has answered.
 */
export async function fetchInvite(token: string): Promise<InvitePageAnswer> {
  try {
    const answer = await ask('GET /invites/:token', { token });
    forgetInvite();
    return { ...answer, chat: completeListed(answer.chat) };
  } catch (error) {
    if (isInvalidLink(error)) forgetInvite();
    throw error;
  }
}

export const redeem = (token: string) =>
  joinOutcome(carryOut('POST /invites/:token/redeem', { token }));
