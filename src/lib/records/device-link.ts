/*
 * Types the calls that link further devices to an account and those by which staff decide on
 * replacing one. Linking goes in steps: `POST /me/device-link-code` turns a code into an id, that
 * id fetches the link and its challenge, and the link's own path then takes the decision.
 * `DeviceLinkCalls` exists only for the compiler, while the `Needs` tables are real objects that
 * describe the needed fields of an answer. `satisfies` checks them against the records and keeps
 * their literal types. Calls answered with `Done` have no entry in `deviceLinkAnswers`.
 */
import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

export type DeviceClass = 'mobile' | 'desktop' | 'tv';

/** Another device that wants to be linked to the account. */
export interface DeviceLinkRecord {
  id: string;
  /** The device's name. */
  label: string;
  device_class: DeviceClass;
  city?: string | null;
  /** A region code. */
  country?: string | null;
  /** Its addresses in the local network. */
  addresses: string[];
  port: number;
  public_key: string;
  /**
   * May come as a number or as text, and the challenge has the same union. A strict comparison of
   * 5 with "5" fails, so both sides must have the same form before they are compared.
   */
  expires_at: number | string;
}

/** Must repeat these fields of the link. The app sends the whole challenge on to the device. */
export type DeviceLinkChallenge = Pick<DeviceLinkRecord, 'id' | 'public_key' | 'expires_at'> & {
  nonce?: unknown;
};

/**
 * The part shared by waiting and linked devices. Only `requests` adds an id; an entry in `devices`
 * has none, so it can't be looked up by id.
 */
type LinkedDevice = Pick<DeviceLinkRecord, 'device_class' | 'label' | 'city' | 'country'>;

export interface LinkedDevicesRecord {
  enabled: boolean;
  requests: (LinkedDevice & { id: string })[];
  devices: (LinkedDevice & { linked_at?: number | null })[];
  /** Devices whose change the platform still has to allow. */
  changes: { device_class: DeviceClass }[];
}

/** A request to replace a device, which staff decide. */
export interface DeviceChangeRequestRecord {
  id: AnyId;
  device_class: DeviceClass;
  name: string;
  email: string;
  reason: string;
  created_at?: number | null;
}

export interface DeviceChangesAnswer {
  requests: DeviceChangeRequestRecord[];
}

export interface DeviceLinkCalls {
  'GET /me/device-links': { answer: LinkedDevicesRecord };
  'POST /me/device-link-code': {
    body: { code: string };
    answer: { id: string };
    repeat: 'after a look';
  };
  'GET /me/device-links/:id': { answer: DeviceLinkRecord };
  'POST /me/device-links/:id': {
    body: { decision: 'reject' | 'approve'; signature?: string };
    answer: Done;
    repeat: 'after a look';
  };
  'POST /me/device-links/:id/challenge': { answer: DeviceLinkChallenge; repeat: 'freely' };
  'POST /me/device-changes': {
    body: { device_class: 'mobile' | 'desktop' | 'tv'; reason: string };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /admin/device-changes': { answer: DeviceChangesAnswer };
  'POST /admin/device-changes/:id': {
    body: { decision: 'reject' | 'approve' };
    answer: Done;
    repeat: 'after a look';
  };
}

const deviceLinkNeeds = {
  id: 'text',
  device_class: 'text',
  addresses: ['text'],
  port: 'number',
  public_key: 'text',
} satisfies Need<DeviceLinkRecord>;

/**
 * Names only `id`. That `public_key` and `expires_at` are there and match the link doesn't follow
 * from this table.
 */
const deviceLinkChallengeNeeds = { id: 'text' } satisfies Need<DeviceLinkChallenge>;

const deviceChangeRequestNeeds = {
  id: 'id',
  device_class: 'text',
  created_at: ['perhaps', 'number'],
} satisfies Need<DeviceChangeRequestRecord>;

const deviceChangesNeeds = {
  requests: [deviceChangeRequestNeeds],
} satisfies Need<DeviceChangesAnswer>;

export const deviceLinkAnswers = {
  'GET /me/device-links': {
    enabled: 'flag',
    requests: [{ id: 'text', device_class: 'text' }],
    devices: [{ device_class: 'text', linked_at: ['perhaps', 'number'] }],
    changes: [{ device_class: 'text' }],
  },
  'POST /me/device-link-code': { id: 'text' },
  'GET /me/device-links/:id': deviceLinkNeeds,
  'POST /me/device-links/:id/challenge': deviceLinkChallengeNeeds,
  'GET /admin/device-changes': deviceChangesNeeds,
} satisfies Needs<DeviceLinkCalls>;
