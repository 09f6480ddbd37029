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

test.each([
  [new ApiError(400, 'answers_required'), { kind: 'join_form', refusal: expect.any(ApiError) }],
  [new ApiError(400, 'rules_not_accepted'), { kind: 'join_form', refusal: expect.any(ApiError) }],
  [new ApiError(403, 'banned'), { kind: 'banned' }],
  [new ApiError(0, 'offline'), null],
  [new Error('banned'), null],
])('the refusal %s is the outcome %j', (error, outcome) => {
  expect(refusedJoin(error)).toEqual(outcome);
});
