import { useEffect, useEffectEvent, useState } from 'react';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';

/**
 * A part of the app whose code comes with its first use. When it can't be fetched the user is told, and `failed` ends
 * the waiting, so that the next use tries again.
 */
export function useCode<Module extends object>(
  isAwaited: boolean,
  fetchCode: () => Promise<Module>,
  failed: () => void,
): Module | undefined {
  const [code, setCode] = useState<Module>();
  const begin = useEffectEvent(fetchCode);
  const give = useEffectEvent(failed);
  const isMissing = isAwaited && !code;
  useEffect(() => {
    if (!isMissing) return undefined;
    let isWanted = true;
    begin().then(
      (module) => isWanted && setCode(module),
      (error: unknown) => {
        if (!isWanted) return;
        give();
        const { online } = useStore.getState();
        toast(errText(online ? error : new ApiError(0, 'offline')), 'err');
      },
    );
    return () => {
      isWanted = false;
    };
  }, [isMissing]);
  return code;
}
