/*
 * Decides which view of a chat's info to show. The key on the id gives each chat fresh state, so a
 * draft doesn't carry over to the next one. After that, the chat and the rights from the store
 * lead to the notice for an unknown chat, the restricted view or the full one, which switches
 * between viewing and managing.
 */
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { type CommunityRights, useCommunityRights } from '../../common/community-rights';
import { UnknownChat } from '../../common/CommunityPage';
import { Header, Screen, useStepBack } from '../../kit';
import { ManageMode } from './ManageMode';
import { RestrictedChatInfo } from './RestrictedChatInfo';
import { useInfoActions } from './use-info-actions';
import { useJoinRequests } from './use-join-requests';
import { useProfileForm } from './use-profile-form';
import { ViewMode } from './ViewMode';

/** A chat's info and members. Its team can switch to the chat's management. */
export const ChatInfo = ({ id }: { id: string }) => <InfoOfChat key={id} id={id} />;

function InfoOfChat({ id }: { id: string }) {
  const chat = useStore(({ chats }) => chats[id]);
  const rights = useCommunityRights(id);
  if (!chat || !rights) {
    return (
      <Screen>
        <Header title={t('chat.info.groupInformationId')} />
        <UnknownChat id={id} />
      </Screen>
    );
  }
  return rights.isRestricted ? (
    <RestrictedChatInfo chat={chat} />
  ) : (
    <CommunityInfo chat={chat} rights={rights} />
  );
}

/**
 * Separate from `InfoOfChat` because these hooks need a chat and its rights, and hooks can't be
 * called after an early return.
 */
function CommunityInfo({ chat, rights }: { chat: ChatRecord; rights: CommunityRights }) {
  const academy = useStore(({ academies }) => academies[chat.academy_id ?? '']);
  const act = useInfoActions(chat);
  const requests = useJoinRequests(chat.id, rights);
  const form = useProfileForm(chat, rights);
  // Without the right to manage, the card shows. If the right returns, so does the open form.
  const isManaging = form.draft !== null && rights.canManage;
  // Tied to `isManaging` and not to the draft alone, so that a form hidden for lack of rights
  // isn't what a step back closes.
  useStepBack(isManaging, form.close);
  const shared = { chat, rights, academy, act };
  return isManaging ? (
    <ManageMode {...shared} form={form} requests={requests} />
  ) : (
    <ViewMode {...shared} onEdit={form.open} />
  );
}
