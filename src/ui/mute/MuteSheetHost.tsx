import { useEffect, useState } from 'react';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { closeMuteOptions, useMuteTarget } from '@/lib/mute-target';
import { useStore } from '@/lib/store';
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
        const { online } = useStore.getState();
        toast(errText(online ? error : new ApiError(0, 'offline')), 'err');
      },
    );
    return () => {
      isShown = false;
    };
  }, [isAwaited]);

  return target && MuteSheet ? <MuteSheet key={target.ids.join(',')} target={target} /> : null;
}
