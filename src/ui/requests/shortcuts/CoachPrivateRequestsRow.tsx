import { formatNumber, t } from '@/i18n';
import { canReviewPrivateRequests } from '@/lib/private-requests';
import { useStore } from '@/lib/store';
import { openScreen } from '../../common/open-screen';
import { Pill, Row } from '../../kit';
import { totalOf, useRequestCounts } from './use-request-counts';

/** A row on a group's screen, for users who review its requests. */
export function CoachPrivateRequestsRow({ chatId }: { chatId: string }) {
  const account = useStore(({ me }) => me?.id);
  const mayReview = useStore(({ chats }) => canReviewPrivateRequests(chats[chatId]));
  return mayReview && account !== undefined ? (
    <GroupRequestsShortcut key={`${account}:${chatId}`} groupId={chatId} />
  ) : null;
}

/** Shows the number of waiting requests in the group. */
export function GroupRequestsShortcut({ groupId }: { groupId: string }) {
  const total = totalOf(useRequestCounts(groupId));
  return (
    <Row
      icon="chats"
      title={t('privateRequests.title')}
      right={total > 0 && <Pill text={formatNumber(total)} />}
      onPress={() => openScreen('chat/private-requests', groupId)}
    />
  );
}
