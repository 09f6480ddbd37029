import { useEffect, useState } from 'react';
import { errText } from '@/lib/error-texts';
import { closeMuteOptions, useMuteTarget } from '@/lib/mute-target';
import { toast } from '../kit';
import type { MuteSheet as Sheet } from './MuteSheet';

/** Shows the mute sheet for the chats that `useMuteTarget` names. Its code comes with the first use. */
export function MuteSheetHost() {
  const target = useMuteTarget((state) => state.target);
  const [MuteSheet, setMuteSheet] = useState<typeof Sheet>();
  const isAwaited = !!target && !MuteSheet;

  useEffect(() => {
    if (!isAwaited) return undefined;
    let isShown = true;
    import('./MuteSheet').then(
      (module) => {
        if (isShown) setMuteSheet(() => module.MuteSheet);
      },
      (error: unknown) => {
        if (!isShown) return;
        closeMuteOptions();
        toast(errText(error), 'err');
      },
    );
    return () => {
      isShown = false;
    };
  }, [isAwaited]);

  return target && MuteSheet ? <MuteSheet key={target.ids.join(',')} target={target} /> : null;
}
