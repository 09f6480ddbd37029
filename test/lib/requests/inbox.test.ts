/*
 * Tests the inbox of private requests against a local server, from loading and refreshing pages to
 * failures, leaving, and decisions that the server hasn't confirmed. A test opens a visit, calls
 * refresh or loadMore on it, and waits with eventually until the state of the inbox shows the
 * outcome. Holding, refusing and counting the list calls on the server makes overlapping loads
 * predictable. One server, group and sign-in serve all tests, and only the requests are cleared in
 * between. The last block needs no server and checks how pendingItems merges sent and unsent texts
 * into rows.
 */
import type * as ApiModule from '@/lib/api';
import type { PrivateRequestQueueRecord } from '@/lib/private-requests';
import { noteDecision } from '@/ui/requests/decided';
import type * as InboxModule from '@/ui/requests/inbox/inbox';
import { type PendingRequest, pendingItems } from '@/ui/requests/shortcuts/pending-items';
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';

const LIST = 'GET /me/private-requests';

const server = serverForAll();
let ui: typeof InboxModule;
// The inbox is loaded with require at the end, when the address of the server and the token are
// already set; the imports above are types only for this module.
beforeAll(async () => {
  server.chat('runners', { kind: 'group', privateChat: true });
  server.join('runners', 'ann', { role: 'owner' });
  require('@/lib/brand').BRAND.api = server.api;
  await (require('@/lib/api') as typeof ApiModule).setToken(server.signIn('ann'));
  ui = require('@/ui/requests/inbox/inbox');
});
beforeEach(() => server.world.requests.clear());

/** The server lists the newest first. */
const write = (...ids: string[]) =>
  ids.forEach((id) => server.writeToTeam('runners', 'bob', id, { id }));

/**
 * Written in this order, r0 is the oldest and the last one the newest, so the list shows them
 * reversed.
 */
const many = (count: number) => Array.from({ length: count }, (_, index) => `r${index}`);

/**
 * Returns once there is a first page or a failure, so a visit that fails doesn't hang here. state
 * and ids are functions because they must read the inbox anew at each check.
 */
async function visit(inbox = ui.createInbox()) {
  const here = ui.visitInbox(inbox, 'pending');
  here.refresh();
  const state = () => inbox.getState();
  await eventually(() => expect(state().pages.pending ?? state().failed).toBeTruthy());
  return { inbox, here, state, ids: () => state().pages.pending?.requests.map(({ id }) => id) };
}

test('a refresh loads as many pages as before, without duplicates', async () => {
  write(...many(100));
  const { here, state, ids } = await visit();
  for (const length of [60, 90]) {
    here.loadMore();
    await eventually(() => expect(ids()).toHaveLength(length));
  }
  expect(state().pages.pending).toMatchObject({ depth: 3 });

  // The 90 rows shown were r99 to r10. After the refresh 'new' leads, r99 to r11 follow, and r10
  // falls off the end, so the length stays 90. That is why the test waits for the count of 101 and
  // not for a length.
  write('new');
  const asked = server.seen(LIST).length;
  here.refresh();
  await eventually(() => expect(state().counts).toEqual({ pending: 101, held: 0 }));
  expect(ids()).toEqual(['new', ...many(100).reverse().slice(0, 89)]);
  // Three calls for the three pages and one more. In the next test, two loads of a single page
  // also add up to four.
  expect(server.seen(LIST).slice(asked)).toHaveLength(4);
});

test('several refreshes during a load cause one more load, and a pulled one shows until that ends', async () => {
  write('a');
  const { here, state } = await visit();
  const asked = server.seen(LIST).length;
  const first = server.hold(LIST);
  here.refresh();
  // The first load must be under way before the other refreshes, or they wouldn't count as made
  // during it.
  await first.arrived;
  for (let times = 0; times < 4; times += 1) here.refresh();
  here.refresh(true);
  expect(state().isPulled).toBe(true);
  // Set before the first load is released; otherwise the load that follows could be over before
  // the test looks at it.
  const second = server.hold(LIST);
  first.release();
  await second.arrived;
  // The pull came during the first load, so its sign has to last through the second, which is the
  // one that answers it.
  expect(state().isPulled).toBe(true);
  second.release();
  await eventually(() => expect(state().isPulled).toBe(false));
  expect(server.seen(LIST).slice(asked)).toHaveLength(4);
});

test('only loads that the user waits for report a failure; losing access clears the list', async () => {
  write(...many(40));
  const { here, state, ids } = await visit();
  const shown = ids();
  server.refuse(LIST, 500, 'server_error', { times: 99 });
  const asked = server.seen(LIST).length;
  here.refresh();
  await eventually(() => expect(server.seen(LIST).length).toBeGreaterThan(asked + 1));
  here.refresh(true);
  await eventually(() => expect(state()).toMatchObject({ failed: 'refresh', isPulled: false }));
  here.loadMore();
  // Checked without waiting: a new attempt clears the old failure at once, before its own result
  // is known.
  expect(state().failed).toBeNull();
  await eventually(() => expect(state().failed).toBe('page'));
  // A server error leaves the loaded rows in place, unlike the lost access below.
  expect(ids()).toEqual(shown);

  // The refusal with 500 was set for 99 calls, so it has to be lifted before the 403 can show its
  // effect. The 403 empties pages and counts, and the failure reads 'refresh' although loadMore
  // made the call, since no page is left to extend.
  server.liftFaults();
  server.refuse(LIST, 403, 'private_staff_only');
  here.loadMore();
  await eventually(() =>
    expect(state()).toMatchObject({ pages: {}, counts: {}, failed: 'refresh' }),
  );
});

test('an answer after the end of the visit changes nothing', async () => {
  write('a');
  const { inbox, here, ids } = await visit();
  write('b');
  const held = server.hold(LIST);
  here.refresh();
  await held.arrived;
  here.end();
  write('c');
  const next = ui.visitInbox(inbox, 'held');
  next.refresh();
  await eventually(() => expect(inbox.getState().counts).toEqual({ pending: 3, held: 0 }));
  held.release();
  // An ignored answer leaves no sign to wait for, so the test gives it a fixed time in which it
  // could do harm.
  await new Promise((done) => setTimeout(done, 50));
  expect(ids()).toEqual(['a']);
});

test('a decided request leaves the list before the server confirms it', async () => {
  write('held', 'declined', 'open');
  const { inbox, here } = await visit();
  here.end();
  noteDecision('held', 'held');
  noteDecision('declined', null);
  // With the list call held, the result below can't come from a new answer. The state is read
  // right after refresh, and of three requests one remains: both the decision 'held' and the
  // decision null take theirs out of the pending ones.
  server.hold(LIST);
  const next = ui.visitInbox(inbox, 'pending');
  next.refresh();
  const { pages, counts } = inbox.getState();
  expect(pages.pending?.requests.map(({ id }) => id)).toEqual(['open']);
  expect(counts.pending).toBe(1);
  next.end();
});

describe('the rows of a member', () => {
  const sent = (id: string, group: string, ...times: number[]): PendingRequest => ({
    id,
    parent_chat_id: group,
    created_at: 5,
    messages: times.map((created_at, index) => ({
      id: `${id}${index}`,
      text: `${id} at ${created_at}`,
      position: index + 1,
      created_at,
      hidden: false,
    })),
  });
  const queued = (
    group: string,
    requestId: string | null,
    createdAt: number,
  ): PrivateRequestQueueRecord => ({
    id: `q${createdAt}`,
    chatId: group,
    createdAt,
    requestId,
    text: `queued at ${createdAt}`,
    status: 'queued',
    initial: requestId === null,
  });

  // The expected rows hold the group, the request, the unsent text and the time. In the second
  // case group a has texts at 10 and 30, but its row shows r1, the first in the list, and takes
  // the time 10 from it; b with 20 therefore comes first. In the fourth, the text at 12 belongs to
  // another request and the one at 9 is older than the sent one at 10, so neither shows.
  test.each([
    [
      'take the time of a request without texts from its start',
      [sent('r', 'a')],
      [],
      [['a', 'r', undefined, 5]],
    ],
    [
      'start with the newest group, and show the first request of each',
      [sent('r1', 'a', 1, 10), sent('r2', 'b', 20), sent('r3', 'a', 30)],
      [],
      [
        ['b', 'r2', undefined, 20],
        ['a', 'r1', undefined, 10],
      ],
    ],
    [
      'show an unsent text as the latest one',
      [sent('r', 'a', 10)],
      [queued('a', 'r', 11)],
      [['a', 'r', 'queued at 11', 11]],
    ],
    [
      'ignore unsent texts that are older or of another request',
      [sent('r', 'a', 10)],
      [queued('a', 'gone', 12), queued('a', 'r', 9)],
      [['a', 'r', undefined, 10]],
    ],
    [
      'include a request that the server doesn’t have yet',
      [],
      [queued('a', null, 1), queued('a', null, 2)],
      [['a', undefined, 'queued at 2', 2]],
    ],
  ])('%s', (_, requests, queue, expected) => {
    const rows = pendingItems(requests, queue).map((item) => [
      item.chatId,
      item.request?.id,
      item.queued?.text,
      item.time,
    ]);
    expect(rows).toEqual(expected);
  });
});
