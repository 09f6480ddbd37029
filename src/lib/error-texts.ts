/*
 * Turns whatever was thrown into a translated sentence for the user, and sorts server errors by
 * whether the app has a text for their code. Both uses share one lookup: first the table, then a
 * text key made of "api." and the code. So giving a code a text changes more than wording: a 409
 * with that code no longer counts as outdated, and a 5xx with it starts to count as an answer of
 * the server itself. Texts that need a time, an amount or the server's own words are built
 * separately, before the lookup.
 */
import { isTextKey, t, type TextKey } from '@/i18n';
import { clock, dateTime } from '@/i18n/format';
import { dateNow } from '@/platform/time';
import { ApiError, isRefusal } from './api-error';
import { dollars, formatUsd } from './currency';

/** Error codes whose text isn't named "api." and the code. */
export const API_ERROR_TEXTS: Readonly<Record<string, TextKey>> = {
  bad_brand: 'brand.unavailable',
  brand_not_found: 'brand.unavailable',
  chat_already_branded: 'brand.alreadyLinked',

  payout_decided: 'privateRequests.alreadyDecided',
  not_pending: 'privateRequests.alreadyDecided',
  payout_over_balance: 'earnings.theAmountExceedsYourAvailableBalanceEarnings',
  no_plans: 'chat.paid.turnOnAtLeastOnePlanId',
  short_query: 'admin.enterAKeywordWithAtLeast2Search',

  members_cannot_text: 'chat.onlyAdminsCanWriteMessagesId',
  reactions_empty: 'chat.reactions.selectAtLeastOneReactionId',
  links_not_allowed: 'chat.onlyAdminsCanSendLinksId',
  muted_by_admin: 'chat.anAdminHasMutedYouInThisId',

  file_not_found: 'chat.fileNotFoundId',
  bad_part: 'api.bad_part_size',
  bad_upload_id: 'api.upload_not_found',
  not_uploading: 'api.upload_not_found',

  invite_not_found: 'i.invalidLinkToken',
  invite_expired: 'i.thisLinkHasExpired',
  invite_full: 'i.thisLinkHasReachedItsUsageLimitToken',
  invite_revoked: 'i.thisLinkWasRevokedToken',
  banned: 'academy.youreBannedFromThisGroupHandle',
  not_member: 'chat.youArentAMemberOfThisGroupId',

  profile_first: 'emailAccounts.profile_first',
  email_is_primary: 'emailAccounts.email_is_primary',
  email_already_added: 'emailAccounts.email_already_added',
  email_linked_elsewhere: 'emailAccounts.email_linked_elsewhere',
  too_many_emails: 'emailAccounts.too_many_emails',
  email_has_account: 'emailAccounts.email_has_account',
  email_not_found: 'emailAccounts.email_not_found',
  groups_changed: 'emailAccounts.groupsChanged',
  code_expired: 'api.attempt_expired',
  session_revoked: 'welcome.yourAccountWasOpenedOnAnotherDeviceWelcome',
  bad_title: 'api.bad_name',

  poll_duplicate: 'poll.twoOptionsAreIdenticalNew',
  room_not_live: 'room.theVoiceRoomHasEndedId',
  call_over: 'call.callEndedCall',

  video_not_ready: 'course.videoProcessing',
  poster_photo_permission: 'course.poster.allowPhotos',
  title_required: 'course.edit.enterALessonTitle',
  bad_lesson_url: 'course.links.invalidUrl',
  course_access_denied: 'course.lesson.academyAccessDenied',
  course_integration_changed: 'course.lesson.academyChanged',
  course_integration_not_configured: 'course.links.integrationNotConfigured',
  bad_academy_group: 'course.links.invalidAcademyGroup',
  bad_lesson_batch: 'course.links.invalidBatch',
  course_integration_unavailable: 'course.lesson.academyUnavailable',

  device_fixed: 'deviceLink.fixed',
  link_bad_request: 'deviceLink.codeInvalid',
  link_code_invalid: 'deviceLink.codeInvalid',
  link_code_required: 'deviceLink.codeRequired',
  link_change_unavailable: 'deviceLink.changeUnavailable',
  link_expired: 'deviceLink.expired',
  link_local_required: 'deviceLink.network',
  link_phone_required: 'deviceLink.required',
  link_unavailable: 'deviceLink.unavailable',
  capture_rules_unavailable: 'deviceLink.rulesUnavailable',
  capture_rules_invalid: 'deviceLink.rulesInvalid',
  capture_rules_full: 'deviceLink.rulesUnavailable',
};

/**
 * The table wins over a key of the code's own name. For example, `bad_part` gives
 * 'api.bad_part_size' even if 'api.bad_part' exists. Undefined means that the app doesn't know the
 * code.
 */
function textKeyOf(code: string): TextKey | undefined {
  // A plain index would also find inherited members: the code "constructor" would return a
  // function instead of a text key.
  if (Object.hasOwn(API_ERROR_TEXTS, code)) return API_ERROR_TEXTS[code];
  const own = `api.${code}`;
  return isTextKey(own) ? own : undefined;
}

/** Whether the app knows the code: then it comes from the server and not from a gateway. */
export const hasOwnText = ({ code }: ApiError): boolean => textKeyOf(code) !== undefined;

/**
 * The server itself answered: with a refusal, or with a known fault of its own. Any other 5xx may
 * come from a gateway.
 */
export const isAnswer = (error: unknown): error is ApiError =>
  isRefusal(error) || (error instanceof ApiError && error.status >= 500 && hasOwnText(error));

/** The record has changed meanwhile. A 409 with a text of its own has another reason. */
export const isOutdated = (error: unknown): boolean =>
  isRefusal(error) && error.status === 409 && !hasOwnText(error);

/** Decided already: by a colleague, or by this user with a lost answer. */
export const isSettledAlready = (error: unknown): boolean =>
  isOutdated(error) || (isRefusal(error) && error.status === 404);

/** The time that an error's detail holds; 0 if it holds none. */
function timeIn(detail: unknown): number {
  // Expects milliseconds since 1970, as a number or a numeric string. Null becomes 0; a missing
  // detail, or words, become NaN.
  const time = new Date(Number(detail)).getTime();
  // NaN > 0 is false, so an invalid date ends as 0 too, and callers need only one check.
  return time > 0 ? time : 0;
}

/**
 * Undefined means that no specific text fits; `errText` then uses its general one.
 */
function apiErrorText({ status, code, detail }: ApiError): string | undefined {
  const time = timeIn(detail);
  // These codes come before the lookup because their texts depend on the detail or need a value
  // filled in. A case that returns undefined ends the function, so the rules below it are not
  // tried.
  switch (code) {
    case 'link_code_wait':
    case 'link_code_wrong_wait': {
      // Without this check, a missing time would be shown as a date in 1970.
      if (!time) return undefined;
      const date = dateTime(time, { dateStyle: 'medium', timeStyle: 'medium' });
      return code === 'link_code_wait'
        ? t('deviceLink.codeWait', { date })
        : t('deviceLink.codeWrongWait', { date });
    }
    // The detail is a finished text that names the device or the day.
    case 'device_active':
    case 'platform_not_allowed':
    case 'group_locked':
    case 'group_device_revoked':
      return typeof detail === 'string' ? detail : undefined;
    // The plain lookup below passes no values, so the minimum has to be filled in here.
    case 'bad_budget':
      return t('api.bad_budget', { minimum: formatUsd(dollars(5)) });
    case 'device_locked': {
      // `||` is needed rather than `??`, because a missing time arrives as 0. The text then names
      // the present moment.
      const until = time || dateNow();
      return t('api.yourAccountIsActiveOnAnotherDevice', {
        arg1: dateTime(until, { day: 'numeric', month: 'long' }),
        arg2: clock(until),
      });
    }
  }
  // Runs before the guesses by status and by name, so a known code keeps its own text even with
  // status 413.
  const key = textKeyOf(code);
  if (key) return t(key);
  if (status === 413) return t('api.too_large'); // from a proxy, which sends no error code
  // Matches a prefix, a whole code or a suffix: "no_permission_x" and "admins_only" match, but
  // "forbidden_x" doesn't.
  const forbids = /^no_permission|^forbidden$|_only$/.test(code);
  return forbids ? t('api.youDontHavePermissionToDoThis') : undefined;
}

/**
 * Takes any thrown value, not just errors of the server.
 */
export function errText(failure: unknown): string {
  // This failure is recognised by its message alone, so code that throws it must use exactly this
  // word.
  if (failure instanceof Error && failure.message === 'save_denied') {
    return t('api.allowSavingToTheGalleryInYour');
  }
  // The message of any other error is not shown; it gets the general text.
  return (
    (failure instanceof ApiError ? apiErrorText(failure) : undefined) ??
    t('api.somethingWentWrongTryAgain')
  );
}
