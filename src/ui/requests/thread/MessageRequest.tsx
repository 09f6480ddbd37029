import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { AccountAwaited } from '../../common/AccountAwaited';
import { Empty, Header, Screen } from '../../kit';
import { ReviewerRequestThread } from '../reviewer/ReviewerRequestThread';
import { StudentRequestThread } from '../student/StudentRequestThread';

export interface MessageRequestProps {
  /** The group. */
  id: string;
  /** Empty for the member's newest one. */
  request: string;
  /** "pending" or "held" opens the team's side, which looks in that list first. */
  reviewer: string;
  closed: string;
}

/** A private request to a group's team, from the side that the address names. */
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
  const key = `${myId}:${id}:${request}`; // nothing of another account, group or request stays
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
