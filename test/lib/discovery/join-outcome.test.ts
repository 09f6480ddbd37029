/*
 * Checks how the server's answer to a join request, or the error that refused it, becomes an
 * outcome for the user. An unknown status is kept as `other` instead of failing.
 */
import { ApiError } from '@/lib/api-error';
import { answeredJoin, refusedJoin } from '@/lib/discovery/join-outcome';

test.each([
  [{ status: 'member' }, { kind: 'member' }],
  [{ status: 'pending' }, { kind: 'pending' }],
  [{ status: 'needs_access' }, { kind: 'needs_access', isUnconfirmed: false }],
  [
    { status: 'needs_access', unavailable: true },
    { kind: 'needs_access', isUnconfirmed: true },
  ],
  [{ status: 'needs_verify' }, { kind: 'needs_verify', match: 'all', rules: [] }],
  [{ status: 'banned' }, { kind: 'banned' }],
  [{ status: 'on_a_list' }, { kind: 'other', status: 'on_a_list' }],
])('the answer %j is the outcome %j', (answer, outcome) => {
  expect(answeredJoin(answer)).toEqual(outcome);
});

// Null means that the error has no outcome of its own. The last row has `banned` as the message of
// a plain Error, not as the code of an ApiError, so it doesn't count as a ban.
test.each([
  [
    'missing answers',
    new ApiError(400, 'answers_required'),
    { kind: 'join_form', refusal: expect.any(ApiError) },
  ],
  [
    'unaccepted rules',
    new ApiError(400, 'rules_not_accepted'),
    { kind: 'join_form', refusal: expect.any(ApiError) },
  ],
  ['a ban', new ApiError(403, 'banned'), { kind: 'banned' }],
  ['a lost connection', new ApiError(0, 'offline'), null],
  ['an error of the app', new Error('banned'), null],
])('the outcome of a refusal for %s', (_, error, outcome) => {
  expect(refusedJoin(error)).toEqual(outcome);
});
