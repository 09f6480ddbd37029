import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { joinDiscoveredChat } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyPageAnswer, SupportGroupRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { type Load, useChanges } from '../kit';

/** What is said of an answer that leads to no other screen. */
function tell(outcome: string): void {
  if (outcome === 'needs_access') {
    toast(t('explore.thisCommunityIsForSubscribersOnlySignIn'), 'err');
  } else if (!['member', 'needs_verify', 'join_form'].includes(outcome)) {
    toast(t('academy.weSentYourRequestToTheAcademyWell'));
  }
}

/** Opens a group for its members, and asks for the others to be let in. */
export function useGroupJoining({ show, reload }: Load<AcademyPageAnswer>) {
  const [joining, change] = useChanges();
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
      done: (outcome, stays) => {
        if (!stays()) return; // whoever comes back finds the page loaded anew
        tell(outcome);
        if (outcome === 'pending') showPending(id);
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
