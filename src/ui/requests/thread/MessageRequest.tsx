import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { AccountAwaited } from '../../common/AccountAwaited';
import { Empty, Header, Screen } from '../../kit';
import { ReviewerRequestThread } from '../reviewer/ReviewerRequestThread';
import { StudentRequestThread } from '../student/StudentRequestThread';

export interface MessageRequestProps {
  /** The group. */
  id: string;
  /** The request's id; '' for the member's newest one. */
  request: string;
  /** "pending" or "held" shows the team's side, and names the list to search first. */
  reviewer: string;
  closed: string;
}

/** A private request to a group's team, for its writer or for a reviewer. */
export function MessageRequest({ id, request, reviewer, closed }: MessageRequestProps) {
  const myId = useStore(({ me }) => me?.id);
  if (!id || !myId) {
    return (
      <Screen>
        <Header title={t('privateRequests.title')} />
        {id ? <AccountAwaited /> : <Empty icon="lock" title={t('privateRequests.unavailable')} />}
      </Screen>
    );
  }
  const key = `${myId}:${id}:${request}`; // resets the state for another account, group or request
  if (reviewer === 'pending' || reviewer === 'held') {
    return (
      <ReviewerRequestThread key={key} chatId={id} requestId={request} initialTab={reviewer} />
    );
  }
  return (
    <StudentRequestThread
      key={key}
      chatId={id}
      requestId={request}
      closedRoom={closed || undefined}
    />
  );
}
