import type { Done } from './calls';

export type DeviceClass = 'mobile' | 'desktop' | 'tv';

/** Another device that wants to be linked to the account. */
export interface DeviceLinkRecord {
  id: string;
  /** The device's name. */
  label: string;
  device_class: DeviceClass;
  city?: string | null;
  /** The code of a region. */
  country?: string | null;
  /** Where it answers in its local network. */
  addresses: string[];
  port: number;
  public_key: string;
  expires_at: number | string;
}

/** Repeats what the link says; the rest is between the server and the device. */
export type DeviceLinkChallenge = Pick<DeviceLinkRecord, 'id' | 'public_key' | 'expires_at'>;

type LinkedDevice = Pick<DeviceLinkRecord, 'device_class' | 'label' | 'city' | 'country'>;

export interface LinkedDevicesRecord {
  enabled: boolean;
  requests: (LinkedDevice & { id: string })[];
  devices: (LinkedDevice & { linked_at: number })[];
  /** Devices whose change the platform still has to allow. */
  changes: { device_class: DeviceClass }[];
}

/** A wish to change a device, for the platform's staff to decide. */
export interface DeviceChangeRequestRecord {
  id: string;
  device_class: DeviceClass;
  name: string;
  email: string;
  reason: string;
  created_at: number;
}

export interface DeviceChangesAnswer {
  requests: DeviceChangeRequestRecord[];
}

export interface DeviceLinkCalls {
  'GET /me/device-links': LinkedDevicesRecord;
  'POST /me/device-link-code': { id: string };
  'GET /me/device-links/:id': DeviceLinkRecord;
  'POST /me/device-links/:id': Done;
  'POST /me/device-links/:id/challenge': DeviceLinkChallenge;
  'POST /me/device-changes': Done;
  'GET /admin/device-changes': DeviceChangesAnswer;
  'POST /admin/device-changes/:id': Done;
}
