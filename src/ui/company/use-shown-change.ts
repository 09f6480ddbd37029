import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { useNamedChange } from '../kit';

export type ShownChange = (what: string, save: () => Promise<void>, saved?: () => void) => void;

/** One change at a time. It ends when the screen shows what has become of it, for which `refresh` loads it again. */
export function useShownChange(
  refresh: () => Promise<unknown>,
): [running: string | null, change: ShownChange] {
  const [running, changeOne] = useNamedChange();
  const change: ShownChange = (what, save, saved) => {
    let isSaved = false;
    void changeOne(
      what,
      async (stays) => {
        await save();
        isSaved = true;
        if (stays()) saved?.();
        await refresh();
      },
      {
        failed: (error, stays) => {
          if (isSaved) return; // only the news of it is late
          if (stays()) toast(errText(error), 'err');
          void refresh(); // an answer that was lost is no refusal
        },
      },
    );
  };
  return [running, change];
}
