import { closeMuteOptions, useMuteTarget } from '@/lib/mute-target';
import { useCode } from '../kit';

/** Shows the mute sheet for the chats that `useMuteTarget` names. */
export function MuteSheetHost() {
  const target = useMuteTarget((state) => state.target);
  const code = useCode(!!target, () => import('./MuteSheet'), closeMuteOptions);
  return target && code ? <code.MuteSheet key={target.ids.join(',')} target={target} /> : null;
}
