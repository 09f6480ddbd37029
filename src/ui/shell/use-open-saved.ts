import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { goToChat, router } from '@/lib/navigation';
import { openSaved } from '@/lib/store';
import { toast, toastWhile } from '@/lib/toast';
import { useVisit } from '../kit';

/** Time before a notice is shown: one that disappears at once would only irritate. */
const PATIENCE_MS = 400;

/** Opens the saved messages, unless the user leaves the screen while they load. */
export function useOpenSaved(): () => Promise<void> {
  const visit = useVisit();
  return async () => {
    const stays = visit();
    if (!stays) return;
    const opening = openSaved();
    const late = setTimeout(() => {
      if (stays()) toastWhile(t('privateRequests.opening'), opening).catch(() => undefined);
    }, PATIENCE_MS);
    try {
      const chatId = await opening;
      router.run((bound) => goToChat(bound, chatId), stays);
    } catch (error) {
      if (stays()) toast(errText(error), 'err');
    } finally {
      clearTimeout(late);
    }
  };
}
