/*
 * Turns an error from a private-request call into a text for the user. Codes in the table get
 * their own wording; other codes, and errors that aren't an `ApiError`, get the general text from
 * `errText`.
 */
import { t } from '@/i18n';
import type { TextKey } from '@/i18n/texts/translation';
import { ApiError } from '../api-error';
import { errText } from '../error-texts';

const TEXTS: Record<string, TextKey> = {
  private_request_active: 'privateRequests.alreadyActive',
  private_request_limit: 'privateRequests.limit',
  private_request_cooldown: 'privateRequests.cooldown',
  private_request_inactive: 'privateRequests.alreadyDecided',
  private_request_unavailable: 'privateRequests.unavailable',
  private_request_message_limit: 'privateRequests.messageLimit',
  private_request_reconcile_pending: 'privateRequests.reconcilePending',
  request_text_too_long: 'privateRequests.textTooLong',
  request_text_only: 'privateRequests.textOnly',
  private_chat_disabled: 'privateRequests.disabled',
  private_staff_only: 'privateRequests.staffOnly',
  member_only: 'privateRequests.memberOnly',
  note_too_long: 'privateRequests.noteTooLong',
  updates_channel_archived: 'privateSettings.alreadyArchived',
};

export function privateRequestError(error: unknown): string {
  // `Object.hasOwn` keeps out inherited names: the code `toString` would otherwise find a function
  // instead of a text key.
  const key = error instanceof ApiError && Object.hasOwn(TEXTS, error.code) && TEXTS[error.code];
  return key ? t(key) : errText(error);
}
