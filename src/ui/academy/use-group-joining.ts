/*
 * Turns a press on a group into opening its chat or asking to join, then brings the page in line
 * with the outcome. Changes run under the group's id, so joining can tell which groups are busy.
 * An outcome is shown only while stays() holds, which keeps notices off other screens.
 */
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { joinDiscoveredChat, type Unsettled } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyPageAnswer, SupportGroupRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useDeclined } from '../common/use-hub-events';
import { type Load, useChanges } from '../kit';

/**
 * Only 'needs_access' is told as an error; other kinds are announced as a request that was sent.
 */
function tell({ kind }: Unsettled): void {
  if (kind === 'needs_access') {
    toast(t('explore.thisCommunityIsForSubscribersOnlySignIn'), 'err');
  } else toast(t('academy.weSentYourRequestToTheAcademyWell'));
}

/** Opens a group for its members. For others, asks to join it. */
export function useGroupJoining({ show, reload }: Load<AcademyPageAnswer>) {
  const [joining, change] = useChanges();
  useDeclined(reload);
  /** Shown at once, so that nobody asks again while the page loads. */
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
      // A missing left brings no notice, just the reload. The group is marked as pending before
      // the reload starts, which removes its button at once; after 'needs_access' the status isn't
      // touched.
      done: (left, stays) => {
        if (!stays()) return; // on return, the page loads again
        if (left) tell(left);
        if (left?.kind === 'pending') showPending(id);
        reload();
      },
      failed: (error, stays) => {
        if (!stays()) return;
        toast(errText(error), 'err');
        // A ban means that the status on the page is out of date. Loading again lets the card show
        // the ban in place of its button, while other errors leave the page as it is.
        if (error instanceof ApiError && error.code === 'banned') reload();
      },
    });
  };
  return { joining, join };
}
