import { ask } from '@/lib/ask';
import type { InviteRecord } from '@/lib/records';
import { sendOnce } from '@/lib/store/delivery/send-once';
import { dateNow } from '@/platform/time';
import { inviteBody, type InviteForm } from './new-invite';

/** The links of a community, and when they were asked for. */
export async function loadInvites(chatId: string) {
  const answer = await ask('GET /chats/:id/invites', { id: chatId });
  return { invites: answer.invites, at: dateNow() };
}

/** The server doesn't tell whose address a link is for, nor how long it was to live. */
const isAsWritten = (invite: InviteRecord, body: ReturnType<typeof inviteBody>): boolean =>
  invite.label === body.label &&
  invite.max_uses === body.max_uses &&
  invite.needs_approval === body.needs_approval &&
  invite.email_locked === (body.email !== undefined) &&
  (invite.expires_at === null) === (body.expires_in === null);

/** Gives the new link. `known` are the links that there were; without them a lost answer can't be made up for. */
export async function createInvite(
  chatId: string,
  form: InviteForm,
  known: readonly InviteRecord[] | undefined,
): Promise<InviteRecord> {
  const body = inviteBody(form);
  let made: InviteRecord | undefined;
  await sendOnce({
    key: JSON.stringify([chatId, body]),
    before: known?.map(({ id }) => id) ?? null,
    isMade: async (before) => {
      const { invites } = before ? await loadInvites(chatId) : { invites: [] };
      made = invites.find((one) => !before?.includes(one.id) && isAsWritten(one, body));
      return made !== undefined;
    },
    send: async () => {
      const answer = await ask('POST /chats/:id/invites', { id: chatId, body });
      made = answer.invite;
    },
  });
  return made!;
}
