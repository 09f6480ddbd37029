/*
 * Words a security event for display: a title chosen by its kind, and its details as lines of
 * short facts. `eventFacts` builds the lines that all kinds have in common, then adds those that
 * `detailsOf` returns for the particular kind. Kinds and actions come as plain strings, so unknown
 * ones fall back to a general title, no extra lines or no text instead of failing.
 */
import { t, type TextKey } from '@/i18n';
import { locationFact } from '@/lib/device-link';
import type { CaptureAction, SecurityEventRecord } from '@/lib/records';
import { className, platformName, studentName } from './devices';

const TITLES = new Map<string, TextKey>([
  ['switch', 'security.eventSwitch'],
  ['blocked', 'security.eventBlocked'],
  ['capture', 'security.eventCapture'],
  ['unlock', 'security.eventUnlock'],
  ['ban', 'security.eventBan'],
  ['unban', 'security.eventUnban'],
  ['device_revoked', 'security.deviceRevoked'],
  ['device_restored', 'security.deviceRestored'],
  ['device_unlock', 'security.cooldownLifted'],
  ['concurrent_playback', 'deviceLink.concurrent'],
  ['device_link', 'deviceLink.linkEvent'],
  ['device_change', 'security.changeRequest'],
  ['device_link_limit', 'deviceLink.codeFlag'],
]);

export const eventTitle = ({ kind }: SecurityEventRecord): string =>
  t(TITLES.get(kind) ?? 'security.events');

export const CAPTURE_ACTIONS: readonly CaptureAction[] = ['close_app', 'report_lock'];
export const captureActionName = (action: CaptureAction): string => t(`security.${action}`);

/**
 * Looks the string up in the known actions first, because its translation key is built from it. An
 * unknown action gives undefined, not a key without a text.
 */
const captureAction = (action: string | undefined): string | undefined => {
  const known = CAPTURE_ACTIONS.find((one) => one === action);
  return known && captureActionName(known);
};

/**
 * Entries may be false, null, undefined or an empty string, and a whole line may be empty, so
 * whoever shows the facts has to skip these.
 */
type Facts = (string | false | null | undefined)[];

/** The details of an event, line by line. */
export function eventFacts(event: SecurityEventRecord): Facts[] {
  const { kind, from, to, program, action, city, country } = event;
  // Only these two kinds name the `from` device; for others it is left out even if the record has
  // one, while `to` is passed on for every kind.
  const hasTwoDevices = kind === 'switch' || kind === 'concurrent_playback';
  return [
    [event.user && studentName(event.user), event.chat_title],
    [hasTwoDevices && from, to, platformName(event.platform), locationFact(city, country)],
    program ? [program, captureAction(action)] : [],
    ...detailsOf(event, event.details ?? {}),
  ];
}

function detailsOf(
  { kind, action, device_class }: SecurityEventRecord,
  details: NonNullable<SecurityEventRecord['details']>,
): Facts[] {
  switch (kind) {
    // The same lesson outweighs the same course: with both flags set, only the lesson is
    // mentioned. A lesson without a title is shown by its id.
    case 'concurrent_playback':
      return [
        [
          details.same_lesson
            ? t('deviceLink.sameLesson')
            : !!details.same_course && t('deviceLink.sameCourse'),
          !!details.different_location && t('deviceLink.differentLocation'),
        ],
        [
          details.lesson_title || details.lesson_id,
          details.other_lesson_title || details.other_lesson_id,
          locationFact(details.other_city, details.other_country),
        ],
      ];
    case 'device_link':
      return [
        [
          t(action === 'approved' ? 'deviceLink.approved' : 'deviceLink.declined'),
          details.public_network === 'match' && t('deviceLink.ipMatch'),
          details.public_network === 'different' && t('deviceLink.ipDifferent'),
        ],
      ];
    case 'device_change':
      return [[device_class && className(device_class), changeState(action), details.reason]];
    // Only the unlocking adds a line here; the title already tells the rest.
    case 'device_link_limit':
      return action === 'link_code_unlocked' ? [[t('deviceLink.codeUnlocked')]] : [];
    default:
      return [];
  }
}

/**
 * Every action but 'approved' and 'rejected', a missing one included, reads as pending.
 */
const changeState = (action: string | undefined): string => {
  if (action === 'approved') return t('security.changeApproved');
  return t(action === 'rejected' ? 'security.changeRejected' : 'deviceLink.changePending');
};
