import { useEffect, useEffectEvent, useState } from 'react';
import { errText } from '@/lib/error-texts';
import { missingCode } from '@/lib/missing-code';
import { afterPaint } from '@/lib/store/session/after-paint';
import { toast } from '@/lib/toast';
import { needed, OutdatedPage } from '@/platform/needed-code';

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

/** The screen has opened by then, and nothing waits for the line. */
const CALM_MS = 1_500;

/** For code that is wanted by a press: it comes after the screen, and before the press. */
export function useCodeAhead(fetchCode: () => Promise<unknown>): void {
  const begin = useEffectEvent(fetchCode);
  useEffect(() => afterPaint(() => void begin().catch(() => undefined), CALM_MS), []);
}
