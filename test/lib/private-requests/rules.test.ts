/*
 * Checks private requests first as plain rules and state on the device, then as a whole exchange
 * between phones and a local server. The early tests call the functions directly; the one for
 * previews publishes a signed-in user and replaces `router.push`, so that navigation is recorded
 * instead of performed. The last block starts one phone per person against a shared server, and
 * its steps build on each other: members create requests, and the owner then pages through them,
 * reports, holds, rejects, blocks and unblocks.
 */
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import {
  canReviewPrivateRequests,
  canSendPrivateRequest,
  invalidatePrivateRequests,
  normalizePrivateRequest,
  privateRequestError,
  subscribePrivateRequests,
} from '@/lib/private-requests';
import {
  clearRequestPreview,
  openReviewerRequest,
  openStudentRequest,
  requestPreview,
} from '@/lib/private-requests/preview';
import type { ChatRecord, MeRecord, PrivateRequestRecord } from '@/lib/records';
import { forgetSession } from '@/lib/store/session/session-memory';
import { publish } from '@/lib/store/state';
import { type LocalServer, startServer } from '../../../server';
import { aChat } from '../../records';
import { RequestPhone } from './request-phone';

// A row names just the fields in which its chat differs from a member's chat that takes requests.
// No row grants both rights, and several grant neither: with `private_to: 'coaches'` an admin
// loses the review without gaining the right to send, while an owner keeps the review.
test.each<[string, Partial<ChatRecord>, { sends: boolean; reviews: boolean }]>([
  ['a member', {}, { sends: true, reviews: false }],
  ['a member of a community', { kind: 'community' }, { sends: true, reviews: false }],
  ['an admin', { role: 'admin' }, { sends: false, reviews: true }],
  [
    'an admin, owners only',
    { role: 'admin', private_to: 'coaches' },
    { sends: false, reviews: false },
  ],
  [
    'an owner, owners only',
    { role: 'owner', private_to: 'coaches' },
    { sends: false, reviews: true },
  ],
  [
    'an owner, turned off',
    { role: 'owner', private_chat: false },
    { sends: false, reviews: false },
  ],
  ['a member, turned off', { private_chat: false }, { sends: false, reviews: false }],
  ['a visitor', { role: null }, { sends: false, reviews: false }],
  ['a subscriber', { format: 'channel' }, { sends: false, reviews: false }],
  ['a derived group', { parent: { id: 'p', title: '' } }, { sends: false, reviews: false }],
  ['a direct chat', { kind: 'dm' }, { sends: false, reviews: false }],
])('the rights to send and to review private requests: %s', (_who, fields, { sends, reviews }) => {
  // `fields` is spread last so that a row can override `private_chat`; the two rows that are
  // turned off depend on this order.
  const chat = aChat({ private_chat: true, ...fields });
  expect(canSendPrivateRequest(chat)).toBe(sends);
  expect(canReviewPrivateRequests(chat)).toBe(reviews);
});

test('a request’s note becomes its message if the server sends no others; a cancelled one has none', () => {
  const request = { id: 'pr_1', note: 'hello', created_at: 5 } as Parameters<
    typeof normalizePrivateRequest
  >[0];
  // The message made from the note takes its id from the request ('initial_' and 'pr_1') and its
  // time too (5), so normalizing the same request again gives the same message.
  const first = { id: 'initial_pr_1', text: 'hello', position: 1, created_at: 5, hidden: false };
  expect(normalizePrivateRequest(request).messages).toEqual([first]);
  expect(normalizePrivateRequest({ ...request, note: '' }).messages).toEqual([]);
  // Both a note and a message are put in here, so the empty result proves that they are removed,
  // not that they were missing from the start.
  const cancelled = { ...request, status: 'cancelled' as const, messages: [first] };
  expect(normalizePrivateRequest(cancelled)).toMatchObject({ note: '', messages: [] });
});

test('errors of private requests have texts of their own, all others the general ones', () => {
  expect(privateRequestError(new ApiError(0, 'private_request_cooldown'))).toBe(
    'You can send a new request 12 hours after the last one was declined.',
  );
  // 'toString' is a name that plain objects inherit. A lookup of the code in an object of texts
  // would find a function there unless it looks at own keys only, and the general text would not
  // be reached.
  for (const error of [new ApiError(400, 'toString'), new ApiError(0, 'offline'), new Error('x')]) {
    expect(privateRequestError(error)).toBe(errText(error));
  }
});

test('a change is announced only to current subscribers', () => {
  const told: string[] = [];
  const stop = subscribePrivateRequests((chatId) => told.push(`a ${chatId}`));
  subscribePrivateRequests((chatId) => told.push(`b ${chatId}`));
  invalidatePrivateRequests('lobby');
  // Ends only the first subscription. The prefixes tell the two apart: the first change reaches a
  // and b, the second just b, which makes three entries.
  stop();
  invalidatePrivateRequests('lobby');
  expect(told).toEqual(['a lobby', 'b lobby', 'b lobby']);
});

test('a request that a reviewer taps is cached for them alone until it was loaded', () => {
  const push = jest.spyOn(router, 'push').mockReturnValue();
  const request = (id: string) => ({ id, parent_chat_id: 'lobby' }) as PrivateRequestRecord;
  openReviewerRequest(request('pr_0'), 'held'); // nobody is signed in
  expect(push).not.toHaveBeenCalled();
  // From here on a tap has an owner: previews are kept under `u_ann`, the id that the calls below
  // have to name to get or clear one.
  publish({ me: { id: 'u_ann' } as MeRecord });
  openReviewerRequest(request('pr_1'), 'held');
  openReviewerRequest(request('pr_2'), 'pending');
  expect(push).toHaveBeenLastCalledWith({
    pathname: '/message-request/[id]',
    params: { id: 'lobby', request: 'pr_2', reviewer: 'pending' },
  });
  // Clearing names one request, so a late clean-up for pr_1 must not take away the preview of
  // pr_2, which was opened after it.
  clearRequestPreview('pr_1', 'u_ann');
  expect(requestPreview('lobby', 'pr_2', 'u_ann')).toEqual(request('pr_2'));
  // Chat, request and user must all match. This line changes only the user and the next one only
  // the chat, and each finds nothing.
  expect(requestPreview('lobby', 'pr_2', 'u_bob')).toBeUndefined();
  expect(requestPreview('other', 'pr_2', 'u_ann')).toBeUndefined();
  clearRequestPreview('pr_2', 'u_ann');
  expect(requestPreview('lobby', 'pr_2', 'u_ann')).toBeUndefined();
  openReviewerRequest(request('pr_3'), 'pending');
  // The preview of pr_3 was not cleared by hand, so its absence afterwards is due to the end of
  // the session alone.
  forgetSession();
  expect(requestPreview('lobby', 'pr_3', 'u_ann')).toBeUndefined();

  openStudentRequest('lobby');
  expect(push.mock.lastCall?.[0]).toMatchObject({ params: { id: 'lobby' } });
  openStudentRequest('lobby', null, 'sup_1');
  expect(push.mock.lastCall?.[0]).toMatchObject({ params: { id: 'lobby', closed: 'sup_1' } });
});

describe('the team', () => {
  let server: LocalServer;
  beforeAll(async () => {
    server = await startServer();
  });
  afterAll(() => server.close());

  test('pages through the requests of one group or of all, decides, blocks and unblocks', async () => {
    // The space and the slash are deliberate: an id put into a path without encoding would split
    // it at the slash and miss the route.
    server.chat('a group/1', { privateChat: true });
    server.join('a group/1', 'ann', { role: 'owner' });
    for (const name of ['bob', 'eve']) {
      server.join('a group/1', name);
      const phone = await RequestPhone.start(server, name);
      await phone.requests.createPrivateRequest('a group/1', `from ${name}`);
    }
    const { requests: calls } = await RequestPhone.start(server, 'ann');

    // One request per page while two are waiting: `count` gives the total, 2, and the page holds
    // the later one, from eve.
    const first = await calls.getTeamPrivateRequests('a group/1', { status: 'pending', limit: 1 });
    expect(first).toMatchObject({ count: 2, requests: [{ note: 'from eve' }] });
    // Null asks across all groups. The cursor that came from the list of one group is continued
    // here, so only bob's older request is left.
    const rest = await calls.getTeamPrivateRequests(null, {
      status: '',
      cursor: first.next_cursor,
    });
    expect(rest.requests.map(({ note }) => note)).toEqual(['from bob']);
    await calls.getTeamPrivateRequests(null, { limit: 0 });
    // The first page went to the group's own path, so two calls are seen here. The empty `status`
    // is left out of the query, but a limit of 0 is sent as '0'; a plain test for truthiness would
    // drop both.
    expect(server.seen('GET /me/private-requests').map(({ query }) => query)).toEqual([
      { cursor: first.next_cursor },
      { limit: '0' },
    ]);

    const { id } = rest.requests[0]!;
    await calls.reportPrivateRequest('a group/1', id, 'spam');
    const deed = { before: () => null, made: async () => null };
    const decide = (decision: Parameters<typeof calls.reviewPrivateRequest>[2]) =>
      calls.reviewPrivateRequest('a group/1', id, decision, deed);
    expect(await decide({ action: 'hold' })).toHaveProperty('held');
    // Rejects the request that was held just before, and blocks its sender in the same step. That
    // is why bob is on the list of blocks below without a separate call.
    await decide({ action: 'reject', block: true });
    const { blocks } = await calls.getPrivateRequestBlocks('a group/1');
    expect(blocks).toMatchObject([{ user_id: 'u_bob', student: { name: 'Bob' } }]);
    await calls.unblockPrivateRequests('a group/1', 'u_bob');
    expect(await calls.getPrivateRequestBlocks('a group/1')).toEqual({ blocks: [] });
    expect(server.mistakes).toEqual([]);
  });
});
