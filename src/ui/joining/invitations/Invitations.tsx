/*
 * Lists the open invitations and sends the user's answers. Each answer is tracked under its chat
 * id, so several cards can be busy independently. An answer goes through sendAnswer, which also
 * works out whether an unclear or late result still matches what the user chose. Then the card
 * leaves the list, and an accepted community opens.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { decidedBefore, decision } from '@/lib/deeds';
import { enterJoinedChat } from '@/lib/discovery';
import { once } from '@/lib/doubt';
import { isSettledAlready } from '@/lib/error-texts';
import type { InvitationRecord } from '@/lib/records';
import { completeInvitations } from '@/lib/records/complete';
import { sync, useStore } from '@/lib/store';
import {
  columns,
  Empty,
  FocusArea,
  Header,
  RowGuard,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  useChanges,
  useFailureNotice,
  useLoad,
} from '../../kit';
import { InvitationCard } from './InvitationCard';

async function fetchInvitations(): Promise<InvitationRecord[]> {
  const answer = await ask('GET /me/invites');
  return completeInvitations(answer.invites);
}

async function sendAnswer(chatId: string, accept: boolean): Promise<void> {
  const chats = async () => (await fetchInvitations()).map(({ chat }) => chat);
  // Syncs first, because the role in the store may be older than the answer. A role that is
  // present after that counts as membership.
  const hasJoined = async () => {
    await sync(true);
    return !!useStore.getState().chats[chatId]?.role;
  };
  try {
    // The decision carries the means to check an uncertain result: the invitations still open, and
    // whether membership matches the choice. For a decline, no role gives false === false, so the
    // state agrees with the answer.
    await once(
      'POST /me/invites/:id',
      { id: chatId, body: { accept } },
      decision('invitation', chatId, chats, async () => (await hasJoined()) === accept),
    );
  } catch (error) {
    // An invitation that was settled already counts as success, unless the user accepted and still
    // has no role after a sync. Other errors pass on unchanged.
    if (!isSettledAlready(error)) throw error;
    if (accept && !(await hasJoined())) throw decidedBefore(); // on another device
  }
}

/** Invitations to communities, which the user accepts or declines. */
export function Invitations() {
  const { loaded, reload, show } = useLoad('invitations', fetchInvitations);
  const [answering, change] = useChanges();
  useFailureNotice(loaded);

  const answer = ({ chat: { id } }: InvitationRecord, accept: boolean) =>
    change(
      id,
      async (stays) => {
        // The answer must be through before the chat is entered, since membership starts with it.
        await sendAnswer(id, accept);
        if (accept) await enterJoinedChat(id, stays);
      },
      {
        done: () => {
          // Filters the list as it is shown now, not as it was at the press, so that cards removed
          // by other answers in the meantime don't return.
          show((shown) => shown.filter(({ chat }) => chat.id !== id));
          // A decline stays on this screen, so the list is fetched again. An accepted invitation
          // leads on to its chat instead.
          if (!accept) reload();
        },
      },
    );
  return (
    <Screen>
      <Header title={t('settings.invitationsSettings')} />
      <FocusArea isList style={styles.place}>
        {loaded.kind !== 'ready' ? (
          <ScreenAwaited loaded={loaded} retry={reload} />
        ) : loaded.value.length === 0 ? (
          <SafeScrollView>
            <Empty icon="mail" title={t('invites.none')} sub={t('invites.whenHidden')} />
          </SafeScrollView>
        ) : (
          <SafeScrollView contentContainerStyle={[columns.panel, styles.list]}>
            {loaded.value.map((invitation) => (
              <RowGuard key={invitation.chat.id} of={invitation}>
                <InvitationCard
                  invitation={invitation}
                  isBusy={answering.has(invitation.chat.id)}
                  onAnswer={(accept) => void answer(invitation, accept)}
                />
              </RowGuard>
            ))}
          </SafeScrollView>
        )}
      </FocusArea>
    </Screen>
  );
}

const styles = StyleSheet.create({ place: { flex: 1 }, list: { gap: 12, padding: 16 } });
