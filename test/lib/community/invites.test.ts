/*
 * Checks both ends of an invite link's life: how a new form becomes the request that is sent, and
 * how an existing link is summed up in a line. Times are measured against a fixed `NOW`, so the
 * remaining time doesn't depend on the clock. The form cases start from `FIRST_FORM` and change
 * only a few choices.
 */
import type { InviteRecord, InviteState } from '@/lib/records';
import { inviteEnd, inviteSummary } from '@/ui/community/invites/invite-words';
import {
  FIRST_FORM,
  inviteBody,
  type InviteForm,
  isComplete,
  wantsCustomUses,
} from '@/ui/community/invites/new-invite';

/**
 * The summary may contain this invisible direction mark, which is removed before comparing so that
 * the expected texts stay readable.
 */
const LRM = '\u200e';
const NOW = 1_000_000;
const HOUR = 3_600_000;
const anInvite = (fields: Partial<InviteRecord>): InviteRecord => ({
  id: 'i1',
  label: '',
  url: 'https://kelvor.test/i/1',
  state: 'active',
  uses: 0,
  max_uses: null,
  expires_at: null,
  needs_approval: false,
  email_locked: false,
  ...fields,
});

// Without a limit the people are counted, with one the uses are set against it. The remaining time
// is rounded up: 1.5 hours become 2, and 25 hours become 2 days, while 23 stay hours. An ended
// link shows no time left.
test.each<[Partial<InviteRecord>, string]>([
  [{ uses: 1 }, 'Joined: 1 person · No expiration'],
  [{ uses: 12, expires_at: NOW + 1.5 * HOUR }, 'Joined: 12 people · Time left: 2 hours'],
  [{ uses: 2, max_uses: 5, expires_at: NOW + 23 * HOUR }, '2 of 5 · Time left: 23 hours'],
  [{ uses: 1200, max_uses: 5000 }, '1,200 of 5,000 · No expiration'],
  [{ max_uses: 1, expires_at: NOW + 25 * HOUR }, '0 of 1 · Time left: 2 days'],
  [
    { max_uses: 1, expires_at: NOW - HOUR, state: 'expired', needs_approval: true },
    '0 of 1 · Ended · Approval required',
  ],
  [{ expires_at: NOW - HOUR, state: 'revoked' }, 'Joined: 0 people · Ended'],
])('an invite link with %j is summed up as "%s"', (fields, expected) => {
  expect(inviteSummary(anInvite(fields), NOW).replaceAll(LRM, '')).toBe(expected);
});

test('an unknown state of an invite link is shown in the server’s word', () => {
  expect(['active', 'full', 'paused'].map((state) => inviteEnd(state as InviteState))).toEqual([
    null,
    'Usage limit reached',
    'paused',
  ]);
});

// Empty uses and a validity of 0 both mean no limit and are sent as null. An email address forces
// a single use, so the empty custom number beside it does no harm. Texts are trimmed.
test.each<[Partial<InviteForm>, object]>([
  [{}, { max_uses: 1, expires_in: 604_800 }],
  [
    { uses: '', validity: 0 },
    { max_uses: null, expires_in: null },
  ],
  [{ uses: 'custom', customUses: '250' }, { max_uses: 250 }],
  [
    { uses: 'custom', email: ' a@b.co ' },
    { max_uses: 1, email: 'a@b.co' },
  ],
  [
    { label: ' Spring ', needsApproval: true },
    { label: 'Spring', needs_approval: true },
  ],
])('the choices %j are sent as %j', (choices, sent) => {
  const form = { ...FIRST_FORM, ...choices };
  expect(isComplete(form)).toBe(true);
  // `toMatchObject` compares only the fields named in a case; others in the body go unchecked.
  expect(inviteBody(form)).toMatchObject(sent);
});

test('a custom limit must be a positive number, unless the link is for one email address', () => {
  const custom = { ...FIRST_FORM, uses: 'custom' } as const;
  expect(isComplete(custom)).toBe(false);
  expect(isComplete({ ...custom, customUses: '0' })).toBe(false);
  expect(wantsCustomUses({ ...custom, email: 'a@b.co' })).toBe(false);
});
