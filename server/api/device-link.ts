/*
 * Links further devices to an account. A link made by askForLink waits five minutes by default;
 * typing its code ties it to the caller's account, after which the caller can open it and approve
 * or reject it. Approved links stay in the same map and are the account's linked devices, at most
 * one per class by way of the approval route. To replace one, the user files a change request, and
 * a platform admin's approval deletes the old link so that a new one can be approved.
 */
import { randomBytes } from 'node:crypto';
import type { DeviceClass } from '../../src/lib/records';
import { demandPlatformAdmin } from '../access';
import { maybe, one, text } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';
import { linkCodeLocksOf } from './security';

const LINK_LIFE_MS = 5 * 60_000;
/**
 * The fifth wrong code starts the lock. The count does not fade with time; a correct code or the
 * lock itself resets it.
 */
const WRONG_CODES = 5;
const LOCKED_MS = 15 * 60_000;

/** A device that asks to be linked to an account. */
export interface DeviceLink {
  id: string;
  /** Null until somebody has entered its code. */
  account: string | null;
  /** What the user types on the phone instead of scanning. */
  code: string;
  label: string;
  deviceClass: DeviceClass;
  city: string | null;
  country: string | null;
  /** Whether it has the phone's public IP address: then no further proof is needed. */
  isNearby: boolean;
  publicKey: string;
  /**
   * Matters just while the link waits for a decision. An approved device stays linked after this
   * time.
   */
  expiresAt: number;
  /**
   * Null while waiting. Once set it is final, since openLink refuses a link that has a decision.
   */
  decision: 'approve' | 'reject' | null;
  /**
   * 0 until the link is approved.
   */
  linkedAt: number;
}

/**
 * A request that staff has yet to decide. It is deleted with either decision, so the map holds
 * open requests alone.
 */
interface DeviceChange {
  id: string;
  account: string;
  deviceClass: DeviceClass;
  reason: string;
  at: number;
}

const deviceLinksOf = inWorld(() => new Map<string, DeviceLink>());
const deviceChangesOf = inWorld(() => new Map<string, DeviceChange>());
/**
 * Wrong codes by account, from 0 to 4.
 */
const wrongCodesOf = inWorld(() => new Map<string, number>());

const LABELS = { mobile: 'Pixel 8', desktop: 'Windows 11', tv: 'Android TV' };

/** Another device asks to be linked, as if the app had been started there. */
export function askForLink(
  world: World,
  account: string | null,
  deviceClass: DeviceClass = 'desktop',
  change: Partial<DeviceLink> = {},
): DeviceLink {
  // Eight hexadecimal digits, shown in two halves: 'A1B2C3D4' becomes 'A1B2-C3D4'.
  const letters = randomBytes(8).toString('hex').toUpperCase().slice(0, 8);
  const link: DeviceLink = {
    id: `dl_${randomBytes(17).toString('base64url').slice(0, 22)}`,
    account,
    code: `${letters.slice(0, 4)}-${letters.slice(4)}`,
    label: LABELS[deviceClass],
    deviceClass,
    city: 'Madrid',
    country: 'ES',
    isNearby: false,
    publicKey: randomBytes(32).toString('base64'),
    expiresAt: world.now() + LINK_LIFE_MS,
    decision: null,
    linkedAt: 0,
    ...change,
  };
  // Stored under link.id, not a separately kept id, because `change` may have replaced it.
  deviceLinksOf(world).set(link.id, link);
  return link;
}

/** Asks staff to let the user replace a linked device. */
export function askForChange(
  world: World,
  account: string,
  change: Pick<DeviceChange, 'deviceClass' | 'reason'> & Partial<DeviceChange>,
) {
  const id = world.newId('dc_');
  deviceChangesOf(world).set(id, { id, account, at: world.now(), ...change });
}

/**
 * Includes rejected and expired links, which callers must filter out, but none that still lack an
 * account. The result is a new array, so a caller may delete from the map while going through it.
 */
const linksTo = (world: World, account: string) =>
  [...deviceLinksOf(world).values()].filter((link) => link.account === account);

/**
 * At the exact moment of expiresAt the link no longer waits.
 */
const isWaiting = (world: World, { decision, expiresAt }: DeviceLink) =>
  decision === null && expiresAt > world.now();

/** The linked device of a class; there is one at most. */
const linkedDevice = (world: World, account: string, deviceClass: DeviceClass) =>
  linksTo(world, account).find(
    (link) => link.decision === 'approve' && link.deviceClass === deviceClass,
  );

function openLink(world: World, id: string, me: string): DeviceLink {
  const link = deviceLinksOf(world).get(id);
  // Unknown, decided, expired and other people's links get the same answer. So does a link whose
  // account is still null: its code has to be entered first.
  if (link?.account !== me || !isWaiting(world, link)) return refuse(410, 'link_expired');
  return link;
}

/** Refuses a wrong code. After several, the account has to wait. */
function refuseCode(world: World, me: string): never {
  const wrong = (wrongCodesOf(world).get(me) ?? 0) + 1;
  // The remainder resets the count along with the lock: the fourth wrong code stores 4, the fifth
  // stores 5 % 5 = 0. After the wait the user has five new tries.
  wrongCodesOf(world).set(me, wrong % WRONG_CODES);
  if (wrong < WRONG_CODES) return refuse(400, 'link_code_invalid');
  const until = world.now() + LOCKED_MS;
  // The lock is kept in a map from the security module; the link-code route reads it before it
  // looks at a code.
  linkCodeLocksOf(world).set(me, until);
  return refuse(429, 'link_code_wrong_wait', until);
}

const shown = ({ deviceClass, label, city, country }: DeviceLink) => ({
  device_class: deviceClass,
  label,
  city,
  country,
});

const record = (link: DeviceLink) => ({
  id: link.id,
  ...shown(link),
  addresses: ['192.168.1.20'],
  port: 47_100,
  public_key: link.publicKey,
  expires_at: link.expiresAt,
});

/**
 * Makes typed and stored codes comparable: 'a1b2 c3d4' and 'A1B2-C3D4' both become 'A1B2C3D4'.
 */
const lettersOf = (code: string) => code.replace(/[\s-]/g, '').toUpperCase();

export const deviceLinkRoutes = [
  route('GET', '/me/device-links', {}, ({ world, me }) => {
    // Waiting links are listed as requests and approved ones as devices; rejected and expired
    // links appear in neither.
    const mine = linksTo(world, me);
    return {
      enabled: world.features.device_linking === true,
      requests: mine
        .filter((link) => isWaiting(world, link))
        .map((link) => ({ id: link.id, ...shown(link) })),
      devices: mine
        .filter(({ decision }) => decision === 'approve')
        .map((link) => ({ ...shown(link), linked_at: link.linkedAt })),
      changes: [...deviceChangesOf(world).values()]
        .filter(({ account }) => account === me)
        .map(({ deviceClass }) => ({ device_class: deviceClass })),
    };
  }),

  route('POST', '/me/device-link-code', { body: { code: text(1, 40) } }, ({ world, me, body }) => {
    const lockedUntil = linkCodeLocksOf(world).get(me) ?? 0;
    // Comes before the search, so during the lock even the right code is refused and a wrong one
    // is not counted.
    if (lockedUntil > world.now()) refuse(429, 'link_code_wait', lockedUntil);
    // A link fits if it has no account yet or already has the caller's, so entering the same code
    // twice works. One taken by another account counts as a wrong code.
    const link = [...deviceLinksOf(world).values()].find(
      (asking) =>
        lettersOf(asking.code) === lettersOf(body.code) &&
        (asking.account ?? me) === me &&
        isWaiting(world, asking),
    );
    if (!link) return refuseCode(world, me);
    wrongCodesOf(world).delete(me);
    // From here on openLink accepts the link for this account.
    link.account = me;
    return { id: link.id };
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
      // The conditions apply to approval alone; a rejection goes straight to the decision.
      if (body.decision === 'approve') {
        // Keeps the rule of one device per class that linkedDevice relies on. The old link has to
        // be removed through a change request first.
        if (linkedDevice(world, me, link.deviceClass)) refuse(409, 'device_fixed');
        if (body.signature === undefined && !link.isNearby) refuse(403, 'link_local_required');
        link.linkedAt = world.now();
      }
      link.decision = body.decision;
    },
  ),

  route(
    'POST',
    '/me/device-changes',
    { body: { device_class: one('mobile', 'desktop', 'tv'), reason: text(1, 500) } },
    ({ world, me, body }) => {
      const { device_class: deviceClass, reason } = body;
      const isAsked = [...deviceChangesOf(world).values()].some(
        (change) => change.account === me && change.deviceClass === deviceClass,
      );
      // A request needs a linked device of that class, and a second one has to wait until staff
      // has decided the first.
      if (isAsked || !linkedDevice(world, me, deviceClass)) refuse(409, 'link_change_unavailable');
      askForChange(world, me, { deviceClass, reason });
    },
  ),

  route('GET', '/admin/device-changes', {}, (call) => {
    const { world, me } = call;
    demandPlatformAdmin(world, me);
    return {
      requests: [...deviceChangesOf(world).values()].map((change) => {
        const { name, email } = world.accounts.get(change.account)!;
        const { id, deviceClass, reason, at } = change;
        return { id, device_class: deviceClass, name, email, reason, created_at: at };
      }),
    };
  }),

  route(
    'POST',
    '/admin/device-changes/:id',
    { body: { decision: one('approve', 'reject') } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      const change = deviceChangesOf(world).get(at.id);
      if (!change) return refuse(404, 'link_change_unavailable');
      // Deleted before the decision is looked at, so that a request cannot be decided twice and
      // the user may ask again even after a rejection.
      deviceChangesOf(world).delete(at.id);
      // A rejection leaves the links alone. Approving 'tv' removes the account's 'tv' links,
      // waiting ones included, while 'mobile' removes its links of all classes.
      if (body.decision === 'reject') return;
      // After a change of the phone, the other devices must be linked again.
      for (const link of linksTo(world, change.account))
        if (change.deviceClass === 'mobile' || link.deviceClass === change.deviceClass)
          deviceLinksOf(world).delete(link.id);
    },
  ),
];
