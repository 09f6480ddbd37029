import { t } from '@/i18n';
import { tellError } from '@/lib/checking';
import { isDecided } from '@/lib/deeds';
import { isSettledAlready } from '@/lib/error-texts';
import { toast } from '@/lib/toast';

/** Reports a failed decision. "Already decided" isn't shown as an error. */
export function tellUndecided(error: unknown): void {
  if (isSettledAlready(error) && !isDecided(error)) toast(t('privateRequests.alreadyDecided'));
  else tellError(error);
}
