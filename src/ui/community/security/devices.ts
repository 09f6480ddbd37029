/*
 * Turns the device and student parts of security records into words to show, and finds a student's
 * device by its class. The helpers keep no state, so each result follows from the arguments and
 * the current language. Class names go through translation keys, while platform names are fixed
 * spellings.
 */
import { t, type TextKey } from '@/i18n';
import { dateTime } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { DeviceClass, SecurityStudentRecord, StudentDeviceRecord } from '@/lib/records';

/** The classes of devices. A student can have one device of each. */
export const DEVICE_CLASSES = ['mobile', 'desktop', 'tv'] as const satisfies DeviceClass[];

/**
 * The `Record` type makes a class without a name here a compile error, whereas `DEVICE_CLASSES`
 * would still compile with one left out.
 */
const CLASS_NAMES: Record<DeviceClass, TextKey> = {
  mobile: 'deviceLink.mobile',
  desktop: 'deviceLink.desktop',
  tv: 'deviceLink.tv',
};
export const className = (deviceClass: DeviceClass): string => t(CLASS_NAMES[deviceClass]);

const PLATFORMS = new Map([
  ['android', 'Android'],
  ['ios', 'iOS'],
  ['windows', 'Windows'],
  ['tizen', 'Tizen'],
  ['webos', 'webOS'],
  ['google-tv', 'Google TV'],
]);
/** Undefined for a platform that this version doesn't know. */
export const platformName = (platform: string | undefined): string | undefined =>
  PLATFORMS.get(platform ?? '');

export const deviceOf = (
  { devices }: SecurityStudentRecord,
  deviceClass: DeviceClass,
): StudentDeviceRecord | undefined => devices.find((device) => device.device_class === deviceClass);

/**
 * `||` also passes over empty strings: name '' with username 'user_1' gives 'user_1', and two
 * empty values give the general word for a student.
 */
export const studentName = ({
  name,
  username,
}: {
  name?: string | null;
  username?: string | null;
}): string => localizeDisplayName(name || username || t('security.student'));

/** A date and time, to the minute. */
export const moment = (time: number | null | undefined): string =>
  dateTime(time, { day: 'numeric', month: 'short', hour: 'numeric', minute: '2-digit' });
