/*
 * Decides what an invite link leads to: a dead-link notice, the invite itself, or a loading and
 * error state. A well-formed token is looked up once the sign-in is settled. If the answer says
 * that the user is already a member, an effect replaces this screen with the chat, and the loading
 * state stays up meanwhile instead of the invite.
 */
import { useEffect } from 'react';
import { t } from '@/i18n';
import { enterJoinedChat, isLinkToken } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { replaceWithChat } from '@/lib/navigation';
import { isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { DeadLink } from '../common/DeadLink';
import { Header, Screen, SettingsLoadState, useLoad, useVisit } from '../kit';
import { fetchInvite, isInvalidLink } from './invite';
import { InvitePage } from './InvitePage';

/** The screen that an invite link opens. */
export function InviteScreen({ token }: { token: string }) {
  const isSignedIn = useStore(isSettled);
  const isLink = isLinkToken(token);
  // The key is null while the token is malformed or the sign-in isn't settled, and becomes the
  // token once both hold.
  const { loaded, reload } = useLoad(isLink && isSignedIn ? token : null, () => fetchInvite(token));
  const invite = loaded.kind === 'ready' ? loaded.value : null;
  const error = loaded.kind === 'failed' ? loaded.error : null;

  const visit = useVisit();
  const joined = invite?.member ? invite.chat.id : null;
  useEffect(() => {
    const stays = joined === null ? null : visit();
    if (joined === null || !stays) return;
    // A role in the store means that the chat is already known on this device, so it can be opened
    // directly. Otherwise enterJoinedChat has to bring the user in.
    if (useStore.getState().chats[joined]?.role) replaceWithChat(joined, stays);
    else void enterJoinedChat(joined, stays);
  }, [joined, visit]);

  return (
    <Screen>
      <Header title={t('i.inviteToken')} />
      {!isLink || isInvalidLink(error) ? (
        <DeadLink title={t('i.invalidLinkToken')} />
      ) : invite && joined === null ? (
        <InvitePage key={token} token={token} invite={invite} lookAgain={reload} />
      ) : (
        <SettingsLoadState error={error === null ? null : errText(error)} retry={reload} />
      )}
    </Screen>
  );
}
