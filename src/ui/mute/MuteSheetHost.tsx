import { useState } from 'react';
import { closeMuteOptions, type MuteTargetRecord, useMuteTarget } from '@/lib/mute-target';
import { useCode, useCodeAhead } from '../kit';

const fetchSheet = () => import('./MuteSheet');

/** Shows the mute sheet for the chats that `useMuteTarget` names. */
export function MuteSheetHost() {
  const target = useMuteTarget((state) => state.target);
  useCodeAhead(fetchSheet);
  const code = useCode(!!target, fetchSheet, closeMuteOptions);
  // Keeps the sheet mounted while it closes. Each opening mounts a new one.
  const [shown, setShown] = useState<{ target: MuteTargetRecord; visit: number }>();
  if (target && target !== shown?.target) setShown({ target, visit: (shown?.visit ?? 0) + 1 });
  return shown && code ? (
    <code.MuteSheet key={shown.visit} open={target !== null} target={shown.target} />
  ) : null;
}
