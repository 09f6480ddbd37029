import { isDenied, isRefusal } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { tellUndecided } from '../common/tell-undecided';
import { type Visit } from '../kit';

/** Handles a failed decision. If it may have been made after all, every list reloads by itself. */
export const undecided = (reload: () => void) => (error: unknown, stays: Visit) => {
  if (stays()) tellUndecided(error);
  if (isRefusal(error)) reload();
};

/**
 * Handles a failed change on a screen with `untilDenied`. If the right was lost, the reload removes
 * the data from the screen.
 */
export const refused = (reload: () => void) => (error: unknown, stays: Visit) => {
  if (isDenied(error)) reload();
  else if (stays()) toast(errText(error), 'err');
};

/** Handles a decision about an item that stays in its list. */
export const decided = (notice: string, reload: () => void) => ({
  done: (_: unknown, stays: Visit) => {
    if (stays()) toast(notice);
    reload();
  },
  failed: undecided(reload),
});
