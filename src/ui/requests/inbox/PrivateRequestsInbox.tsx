/*
 * Decides whether the user gets the inbox or only an empty notice. With a group, the right to
 * review that group counts; without one, reviewing a single group is enough.
 */
import { t } from '@/i18n';
import { canReviewPrivateRequests } from '@/lib/private-requests';
import { useStore } from '@/lib/store';
import { OnceSynced } from '../../common/OnceSynced';
import { Empty, Header, Screen } from '../../kit';
import { InboxList } from './InboxList';
import { hasReviewerGroup } from './lists';

/** The requests that the user reviews: of one group, or of all. */
export function PrivateRequestsInbox({ groupId }: { groupId?: string }) {
  const account = useStore(({ me }) => me?.id);
  const title = useStore(({ chats }) =>
    groupId === undefined ? undefined : chats[groupId]?.title,
  );
  const mayReview = useStore(({ chats }) =>
    groupId === undefined ? hasReviewerGroup(chats) : canReviewPrivateRequests(chats[groupId]),
  );
  if (mayReview && account !== undefined) {
    // Without a group, the key for account `a` is `a:`; with group `g` it is `a:g`. A change of
    // either mounts a new InboxList with a new store, so one account's requests never show up for
    // the next.
    return <InboxList key={`${account}:${groupId ?? ''}`} groupId={groupId} title={title} />;
  }
  return (
    <Screen>
      <Header title={t('privateRequests.title')} subtitle={title} />
      <OnceSynced>
        <Empty
          icon="chats"
          title={t('privateRequests.empty')}
          sub={t('privateRequests.emptyWithoutGroups')}
        />
      </OnceSynced>
    </Screen>
  );
}
