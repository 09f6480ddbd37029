/** Another device that asks to be linked to the account, as the primary phone sees it. */

import { isRTL, lang, t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { isolateRtl } from '@/i18n/text';
import { mayUseNetwork, networkProof } from '@/platform/local-network';
import { ApiError } from './api-error';
import { ask } from './ask';
import type { DeviceClass, DeviceLinkRecord } from './records';

export const deviceClasses: readonly DeviceClass[] = ['mobile', 'desktop', 'tv'];

export const deviceClassLabel = (deviceClass: DeviceClass): string =>
  t(`deviceLink.${deviceClass}`);

export async function getDeviceLink(id: string): Promise<DeviceLinkRecord> {
  if (!/^dl_[A-Za-z0-9_-]{22}$/.test(id)) throw new ApiError(410, 'link_expired');
  return ask('GET /me/device-links/:id', { id });
}

/** Whether a text is an IPv4 address that only a local network uses. */
function isPrivateAddress(text: string): boolean {
  const parts = text.split('.');
  if (parts.length !== 4 || !parts.every((part) => /^(0|[1-9]\d{0,2})$/.test(part))) return false;
  const numbers = parts.map(Number);
  const [first = 0, second = 0] = numbers;
  if (numbers.some((number) => number > 255)) return false;
  return (
    first === 10 ||
    (first === 192 && second === 168) ||
    (first === 172 && second >= 16 && second <= 31)
  );
}

/** Proves that this phone and the device are in the same network; undefined if it can't. */
export async function localProof(link: DeviceLinkRecord): Promise<string | undefined> {
  const prove = networkProof();
  if (!prove || !link.addresses.every(isPrivateAddress)) return undefined;
  if (!(await mayUseNetwork())) return undefined;

  const challenge = await ask('POST /me/device-links/:id/challenge', { id: link.id });
  const isForLink =
    challenge?.id === link.id &&
    challenge.public_key === link.public_key &&
    challenge.expires_at === link.expires_at;
  if (!isForLink) throw new ApiError(403, 'link_local_required');

  for (const address of link.addresses) {
    try {
      return await prove(address, link.port, JSON.stringify(challenge));
    } catch {
      // the device may answer at its next address
    }
  }
  return undefined;
}

function regionName(code: string): string {
  try {
    return new Intl.DisplayNames([lang], { type: 'region' }).of(code) ?? code;
  } catch {
    return code; // some phones name no regions
  }
}

export const locationLabel = (city?: string | null, region?: string | null): string =>
  commaList([city, region && regionName(region)]);

/** For a row of facts: keeps a city name in Latin letters from turning the row left-to-right. */
export function locationFact(city?: string | null, region?: string | null): string {
  const place = locationLabel(city, region);
  return isRTL && place ? isolateRtl(place) : place;
}
