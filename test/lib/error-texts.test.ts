/*
 * Pins the English sentence a user reads for a failure. A code and an optional detail go into an
 * `ApiError`, and `errText` turns it into text by the code, by the detail or, for one code, by the
 * HTTP status. What it doesn't recognise ends in one generic sentence, so a raw code doesn't reach
 * the screen.
 */
import { inLanguage } from '../in-language';

const { errText, ApiError, t } = inLanguage('en', () => ({
  ...(require('@/lib/error-texts') as typeof import('@/lib/error-texts')),
  ...(require('@/lib/api-error') as typeof import('@/lib/api-error')),
  ...(require('@/i18n') as typeof import('@/i18n')),
}));

const GENERIC = 'Something went wrong. Try again';
const FORBIDDEN = 'You don’t have permission to do this';
/**
 * Month 2 is March. The time is local noon, so it reads 12:00 PM in whatever zone the tests run.
 */
const NOON = new Date(2026, 2, 5, 12).getTime();
/**
 * `Intl` may put a narrow no-break space before AM or PM; it becomes a plain one so that the
 * expected texts can be typed.
 */
const shown = (code: string, detail?: unknown) =>
  errText(new ApiError(400, code, detail)).replace(/\u202f/g, ' ');

// `forbidden_word` must not match by its beginning, and `toString` must not find the method that
// objects inherit. A detail counts only if it fits the code: 1e300 is beyond the range of `Date`
// and gives the generic text, while a time sent as a string of digits is accepted.
test.each([
  ['offline', undefined, 'No internet connection'],
  ['code_expired', undefined, 'The code expired. Request a new one'],
  ['invite_full', undefined, t('i.thisLinkHasReachedItsUsageLimitToken')],
  ['admin_only', undefined, 'Only admins can do this'],
  ['dancers_only', undefined, FORBIDDEN],
  ['no_permission_to_pin', undefined, FORBIDDEN],
  ['forbidden', undefined, FORBIDDEN],
  ['forbidden_word', undefined, GENERIC],
  ['toString', undefined, GENERIC],
  ['bad_budget', undefined, 'The minimum budget is $5.00'],
  ['device_active', 'Open on Ann’s phone', 'Open on Ann’s phone'],
  ['device_active', 5, GENERIC],
  ['link_code_wait', undefined, GENERIC],
  ['link_code_wait', 1e300, GENERIC],
  ['link_code_wait', NOON, 'You can enter a link code again at Mar 5, 2026, 12:00:00 PM.'],
  [
    'link_code_wrong_wait',
    String(NOON),
    'The link code is invalid. You can try again at Mar 5, 2026, 12:00:00 PM.',
  ],
  [
    'device_locked',
    NOON,
    'Your account is active on another device. You can sign in on this device after March 5 at 12:00 PM',
  ],
])('the error %s (%s) says "%s"', (code, detail, text) => {
  expect(shown(code, detail)).toBe(text);
});

test('a file that a proxy rejects as too large is reported as such', () => {
  // The status decides only for the general `upload_failed`; `no_balance` keeps its own text
  // despite the same 413.
  expect(errText(new ApiError(413, 'upload_failed'))).toBe('This file is too large');
  expect(errText(new ApiError(413, 'no_balance'))).toBe(t('api.no_balance'));
});

test('a device lock without a time counts from now', () => {
  jest.useFakeTimers({ now: NOON });
  expect(shown('device_locked')).toContain('March 5 at 12:00 PM');
  jest.useRealTimers();
});

test('every thrown value gets a text', () => {
  expect(errText(new Error('save_denied'))).toBe(
    'Allow saving to the gallery in your phone settings',
  );
  // A plain `Error` may carry `save_denied` in its message, but `offline` has its text only as the
  // code of an `ApiError`.
  for (const failure of [new Error('offline'), 'offline', null, undefined, { code: 'offline' }]) {
    expect(errText(failure)).toBe(GENERIC);
  }
});
