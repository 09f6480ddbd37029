import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { joinOutcome } from '@/lib/discovery';
import type { InvitePageAnswer } from '@/lib/records';
import { completeListed } from '@/lib/records/complete';
import { forgetInvite } from '@/lib/shell/saved-links';

/** The server itself doesn't know the link, or no longer; a line that fails says nothing about it. */
export const isInvalidLink = (error: unknown): boolean =>
  isRefusal(error) && [400, 404, 410].includes(error.status);

/** What a link leads to. One that was kept over the sign-in is done with once the server has answered. */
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
