/*
 * Lists the members banned from a chat, each with a button that lifts the ban. `unban` sends the
 * change and, once it has succeeded, shows a toast and loads the list again. The row isn't removed
 * by hand: it goes when the reloaded list no longer has it.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import type { UserRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, Row, Section, ScreenAwaited, useChanges, useLoad, usePortions } from '../../kit';
import { PersonRow } from '../PersonRow';

/** The banned members. The team can let them join again. */
export function BannedMembers({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(
    chatId,
    async () => (await ask('GET /chats/:id/banned', { id: chatId })).users,
  );
  const [changing, change] = useChanges();
  // The user's id names the change, so the loading state shows on that person's button only.
  const unban = ({ id }: UserRecord) =>
    change(id, () => carryOut('POST /chats/:id/members/:uid/unban', { id: chatId, uid: id }), {
      done: () => {
        toast(t('chat.permissions.banLiftedThisMemberCanJoinAgainId'));
        reload();
      },
    });
  // Null until the list is ready, which keeps "not loaded" apart from "nobody is banned".
  const users = loaded.kind === 'ready' ? loaded.value : null;
  // A hook, so it must run before the list is loaded too, with an empty one.
  const [shown, more] = usePortions(users ?? []);
  return (
    <Section title={t('chat.permissions.bannedMembersId', { length: users?.length ?? '…' })}>
      {users === null ? (
        <ScreenAwaited loaded={loaded} retry={reload} />
      ) : users.length === 0 ? (
        <Row title={t('chat.permissions.noBannedMembersId')} />
      ) : (
        shown.map((user) => (
          <PersonRow key={user.id} person={user}>
            <Button
              small
              kind="secondary"
              title={t('chat.permissions.unbanId')}
              about={localizeDisplayName(user.name)}
              loading={changing.has(user.id)}
              onPress={() => void unban(user)}
            />
          </PersonRow>
        ))
      )}
      {more}
    </Section>
  );
}
