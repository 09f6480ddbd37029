import { errText } from '@/lib/error-texts';
import { goToChat, router } from '@/lib/navigation';
import { openSaved } from '@/lib/store';
import { toast } from '@/lib/toast';
import { useVisit } from '../kit';

/** Opens the saved messages, which may take a while, unless the user has gone elsewhere by then. */
export function useOpenSaved(): () => Promise<void> {
  const visit = useVisit();
  return async () => {
    const stays = visit();
    if (!stays) return;
    try {
      const chatId = await openSaved();
      router.run((bound) => goToChat(bound, chatId), stays);
    } catch (error) {
      if (stays()) toast(errText(error), 'err');
    }
  };
}
