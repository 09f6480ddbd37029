import { t } from '@/i18n';
import { joinDiscoveredChat } from '@/lib/discovery';
import type { ListedChatRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useNamedChange } from '../kit';

interface ListJoining {
  /** Loads the list again: it shows who is a member and who waits. */
  reload: () => void;
  /** Called if the community is for subscribers only. */
  needsAccess: (chatId: string) => void;
}

/** Joins communities of a list with one press, one at a time. Opens those that the user is in. */
export function useListJoining({ reload, needsAccess }: ListJoining) {
  const [joining, change] = useNamedChange();
  const join = (chat: Pick<ListedChatRecord, 'id' | 'joined'>) =>
    void change(chat.id, (stays) => joinDiscoveredChat(chat, stays), {
      done: (left, stays) => {
        if (!left) return;
        const isForSubscribers = left.kind === 'needs_access';
        if (!isForSubscribers) reload();
        if (!stays()) return;
        if (isForSubscribers) needsAccess(chat.id);
        else toast(t('explore.joinRequestSentWellLetYouKnowExplore'));
      },
    });
  return { joining, join };
}
