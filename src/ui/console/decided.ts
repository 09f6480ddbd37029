import { isDenied, isRefusal } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { tellUndecided } from '../common/tell-undecided';
import { type Visit } from '../kit';

/** What follows a decision that failed. When it may have been made all the same, every list looks again by itself. */
export const undecided = (reload: () => void) => (error: unknown, stays: Visit) => {
  if (stays()) tellUndecided(error);
  if (isRefusal(error)) reload();
};

/** What follows a change that failed on a screen that loads until it is denied: it goes with the right to it. */
export const refused = (reload: () => void) => (error: unknown, stays: Visit) => {
  if (isDenied(error)) reload();
  else if (stays()) toast(errText(error), 'err');
};

/** What follows a decision about something that stays in its list. */
export const decided = (notice: string, reload: () => void) => ({
  done: (_: unknown, stays: Visit) => {
    if (stays()) toast(notice);
    reload();
  },
  failed: undecided(reload),
});
