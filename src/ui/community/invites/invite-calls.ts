import { ask } from '@/lib/ask';
import { addition, once } from '@/lib/doubt';
import type { InviteRecord } from '@/lib/records';
import { dateNow } from '@/platform/time';
import { inviteBody, type InviteForm } from './new-invite';

/** The links of a community, and when they were asked for. */
export async function loadInvites(chatId: string) {
  const answer = await ask('GET /chats/:id/invites', { id: chatId });
  return { invites: answer.invites, at: dateNow() };
}

export async function createInvite(chatId: string, form: InviteForm): Promise<InviteRecord> {
  const answer = await once(
    'POST /chats/:id/invites',
    { id: chatId, body: inviteBody(form) },
    addition(
      `invite link to ${chatId}`,
      async () => (await loadInvites(chatId)).invites,
      ({ max_uses, needs_approval }, { body }) =>
        max_uses === body.max_uses && needs_approval === body.needs_approval,
    ),
  );
  return 'invite' in answer ? answer.invite : answer;
}
