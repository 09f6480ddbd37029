import { ask } from '@/lib/ask';
import { addition, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { dateNow } from '@/platform/time';
import { inviteBody, type InviteForm } from './new-invite';

/** A community's invite links, and the time of the request. */
export async function loadInvites(chatId: string) {
  const answer = await ask('GET /chats/:id/invites', { id: chatId });
  return { invites: answer.invites, at: dateNow() };
}

/** How far a link's expiry may be from the requested one: clocks differ, and calls take time. */
const SAME_TIME_MS = 15 * 60_000;

/**
 * Returns the new link. Null if the answer was lost and the link is for one person: the list
 * doesn't tell for whom, and another admin's link would be useless.
 */
export async function createInvite(chatId: string, form: InviteForm): Promise<string | null> {
  const pressedAt = dateNow();
  const answer = await once(
    'POST /chats/:id/invites',
    { id: chatId, body: inviteBody(form) },
    addition(
      `invite link to ${chatId}`,
      async () => (await loadInvites(chatId)).invites,
      (invite, { body }) => {
        const end = body.expires_in === null ? null : pressedAt + body.expires_in * 1_000;
        const endsThen =
          end === null || invite.expires_at === null
            ? end === invite.expires_at
            : Math.abs(invite.expires_at - end) < SAME_TIME_MS;
        return (
          endsThen &&
          sameText(invite.label, body.label) &&
          invite.max_uses === body.max_uses &&
          invite.needs_approval === body.needs_approval &&
          invite.email_locked === (body.email !== undefined)
        );
      },
    ),
  );
  if ('invite' in answer) return answer.invite.url;
  return answer.email_locked ? null : answer.url;
}
