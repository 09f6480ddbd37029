import { randomBytes } from 'node:crypto';
import { maybe, one, text } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';

const LINK_LIFE_MS = 5 * 60_000;

/** A device that asks to be linked to an account. */
export interface DeviceLink {
  id: string;
  account: string;
  /** What the user types on the phone instead of scanning. */
  code: string;
  label: string;
  deviceClass: 'mobile' | 'desktop' | 'tv';
  publicKey: string;
  expiresAt: number;
  decision: 'approve' | 'reject' | null;
}

const deviceLinksOf = inWorld(() => new Map<string, DeviceLink>());

/** Another device asks, as if somebody had started the app there. */
export function askForLink(
  world: World,
  account: string,
  deviceClass: DeviceLink['deviceClass'] = 'desktop',
): DeviceLink {
  const letters = randomBytes(8).toString('hex').toUpperCase().slice(0, 8);
  const link: DeviceLink = {
    id: `dl_${randomBytes(17).toString('base64url').slice(0, 22)}`,
    account,
    code: `${letters.slice(0, 4)}-${letters.slice(4)}`,
    label: deviceClass === 'desktop' ? 'Windows 11' : deviceClass,
    deviceClass,
    publicKey: randomBytes(32).toString('base64'),
    expiresAt: world.now() + LINK_LIFE_MS,
    decision: null,
  };
  deviceLinksOf(world).set(link.id, link);
  return link;
}

function openLink(world: World, id: string, me: string): DeviceLink {
  const link = deviceLinksOf(world).get(id);
  if (!link || link.account !== me || link.expiresAt <= world.now() || link.decision !== null)
    return refuse(410, 'link_expired');
  return link;
}

const record = (link: DeviceLink) => ({
  id: link.id,
  label: link.label,
  device_class: link.deviceClass,
  city: 'Madrid',
  country: 'ES',
  addresses: ['192.168.1.20'],
  port: 47_100,
  public_key: link.publicKey,
  expires_at: link.expiresAt,
});

export const deviceLinkRoutes = [
  route('GET', '/me/device-links', {}, ({ world, me }) => {
    const mine = [...deviceLinksOf(world).values()].filter(({ account }) => account === me);
    const waiting = mine.filter((l) => l.decision === null && l.expiresAt > world.now());
    const place = { city: 'Madrid', country: 'ES' };
    return {
      enabled: world.features.device_linking === true,
      requests: waiting.map(({ id, deviceClass, label }) => ({
        id,
        device_class: deviceClass,
        label,
        ...place,
      })),
      devices: mine
        .filter(({ decision }) => decision === 'approve')
        .map(({ deviceClass, label, expiresAt }) => ({
          device_class: deviceClass,
          label,
          linked_at: expiresAt - LINK_LIFE_MS,
          ...place,
        })),
      changes: [],
    };
  }),

  route('POST', '/me/device-link-code', { body: { code: text(1, 40) } }, ({ world, me, body }) => {
    const link = [...deviceLinksOf(world).values()].find(
      ({ code, account }) => account === me && code === body.code.toUpperCase(),
    );
    if (!link) return refuse(400, 'link_code_invalid');
    return { id: openLink(world, link.id, me).id };
  }),

  route('GET', '/me/device-links/:id', {}, ({ world, me, at }) =>
    record(openLink(world, at.id, me)),
  ),

  route('POST', '/me/device-links/:id/challenge', {}, ({ world, me, at }) => {
    const { id, public_key, expires_at } = record(openLink(world, at.id, me));
    return { id, public_key, expires_at, nonce: randomBytes(16).toString('base64') };
  }),

  route(
    'POST',
    '/me/device-links/:id',
    { body: { decision: one('approve', 'reject'), signature: maybe(text(1, 10_000)) } },
    ({ world, me, at, body }) => {
      const link = openLink(world, at.id, me);
      if (body.decision === 'approve' && body.signature === undefined)
        refuse(403, 'link_local_required');
      link.decision = body.decision;
      return {};
    },
  ),

  route(
    'POST',
    '/me/device-changes',
    { body: { device_class: one('mobile', 'desktop', 'tv'), reason: text(1, 500) } },
    () => ({}),
  ),
];
