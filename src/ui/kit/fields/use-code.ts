import { useEffect, useEffectEvent, useState } from 'react';
import { errText } from '@/lib/error-texts';
import { missingCode } from '@/lib/missing-code';
import { afterPaint } from '@/lib/store/session/after-paint';
import { toast } from '@/lib/toast';
import { needed, OutdatedPage } from '@/platform/needed-code';

/**
 * Fetches a part of the app's code on first use. If that fails, tells the user and calls `failed`,
 * which must reset `isAwaited` so that the next use tries again.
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
    needed(begin()).then(
      (module) => isWanted && setCode(module),
      (error: unknown) => {
        if (!isWanted) return;
        give();
        if (!(error instanceof OutdatedPage)) toast(errText(missingCode(error)), 'err');
      },
    );
    return () => {
      isWanted = false;
    };
  }, [isMissing]);
  return code;
}

/** After this time, the screen is open and its own requests are mostly done. */
const CALM_MS = 1_500;

/** Fetches code that a press will need: after the screen has opened, before the press. */
export function useCodeAhead(fetchCode: () => Promise<unknown>): void {
  const begin = useEffectEvent(fetchCode);
  useEffect(() => afterPaint(() => void begin().catch(() => undefined), CALM_MS), []);
}
