import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { joinDiscoveredChat, type Unsettled } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyPageAnswer, SupportGroupRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useDeclined } from '../common/use-hub-events';
import { type Load, useChanges } from '../kit';

function tell({ kind }: Unsettled): void {
  if (kind === 'needs_access') {
    toast(t('explore.thisCommunityIsForSubscribersOnlySignIn'), 'err');
  } else toast(t('academy.weSentYourRequestToTheAcademyWell'));
}

/** Opens a group for its members, and asks for the others to be let in. */
export function useGroupJoining({ show, reload }: Load<AcademyPageAnswer>) {
  const [joining, change] = useChanges();
  useDeclined(reload);
  /** At once: nobody is to ask again while the page loads. */
  const showPending = (id: string) =>
    show((page) => ({
      ...page,
      chats: page.chats.map((group) => (group.id === id ? { ...group, status: 'pending' } : group)),
    }));
  const join = ({ id, status }: SupportGroupRecord) => {
    if (status === 'member') {
      openChatScreen(id);
      return;
    }
    void change(id, (stays) => joinDiscoveredChat({ id, joined: false }, stays), {
      done: (left, stays) => {
        if (!stays()) return; // whoever comes back finds the page loaded anew
        if (left) tell(left);
        if (left?.kind === 'pending') showPending(id);
        reload();
      },
      failed: (error, stays) => {
        if (!stays()) return;
        toast(errText(error), 'err');
        if (error instanceof ApiError && error.code === 'banned') reload();
      },
    });
  };
  return { joining, join };
}
