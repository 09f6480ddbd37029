import { askForLink } from '../../api/device-link';
import type { World } from '../../world';
import { DAY } from '../scenery';

/**
 * The member's phone is linked, a television asks to be, and a computer shows the code ABCD-EFGH.
 */
export function ownDevices(world: World) {
  const patient = { isNearby: true, expiresAt: world.now() + 365 * DAY };
  const linked = { decision: 'approve', linkedAt: world.now() - 40 * DAY } as const;
  askForLink(world, 'u_sam', 'mobile', { ...linked, city: 'Valencia' });
  askForLink(world, 'u_sam', 'tv', { ...patient, label: 'Living room' });
  askForLink(world, null, 'desktop', { ...patient, code: 'ABCD-EFGH' });
}
