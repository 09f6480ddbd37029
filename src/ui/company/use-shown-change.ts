import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { useNamedChange } from '../kit';

export type ShownChange = (what: string, save: () => Promise<void>, saved?: () => void) => void;

/** One change at a time. It ends when the screen shows the result, which `refresh` loads. */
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
          if (isSaved) return; // it is saved, only `refresh` has failed
          if (stays()) toast(errText(error), 'err');
          void refresh(); // the server may have saved it
        },
      },
    );
  };
  return [running, change];
}
