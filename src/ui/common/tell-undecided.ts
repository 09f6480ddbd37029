import { t } from '@/i18n';
import { isSettledAlready } from '@/lib/api-error';
import { isDecided } from '@/lib/deeds';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';

/** After a decision without success. That nothing waits for one any more is no fault. */
export function tellUndecided(error: unknown): void {
  if (isDecided(error)) toast(errText(error));
  else if (isSettledAlready(error)) toast(t('privateRequests.alreadyDecided'));
  else toast(errText(error), 'err');
}
