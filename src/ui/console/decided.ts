import { errText } from '@/lib/error-texts';
import { toast, type Visit } from '../kit';

/** What follows a decision about something that stays in its list. After a failure it may have been done all the same. */
export const decided = (notice: string, reload: () => void) => ({
  done: (_: unknown, stays: Visit) => {
    if (stays()) toast(notice);
    reload();
  },
  failed: (error: unknown, stays: Visit) => {
    if (stays()) toast(errText(error), 'err');
    reload();
  },
});
