/*
 * Checks the rules for the thread in which a member follows a private request, using records made
 * by hand and no server. shownRequest picks the request for an address, studentThread turns it and
 * the unsent texts into rows, and handoffTarget decides whether a private chat takes the place of
 * the thread. The last test is separate and covers oneAtATime, which merges calls that arrive
 * during a run.
 */
import type { MeRecord, PrivateRequestRecord } from '@/lib/records';
import { oneAtATime } from '@/ui/requests/one-at-a-time';
import { handoffTarget, shownRequest, studentThread } from '@/ui/requests/student/student-thread';
import { aChat } from '../../records';

const request = (
  id: string,
  status: PrivateRequestRecord['status'],
  support?: string,
): PrivateRequestRecord => ({
  id,
  status,
  support_chat_id: support,
  student: { id: 'u_bob', name: 'Bob', avatar: null },
  student_id: 'u_bob',
  parent_chat_id: 'runners',
  parent_title: 'Runners',
  held: false,
  note: '',
  messages: [],
  created_at: 1,
});

test('a thread shows the request that it is opened for, else the newest', () => {
  // All three have the same created_at, so the newest is here the first in the list that belongs
  // to the group. The one of another group leads the list to show that it is passed over.
  const requests = [
    { ...request('elsewhere', 'pending'), parent_chat_id: 'other' },
    request('new', 'pending'),
    request('old', 'rejected'),
  ];
  const idOf = (requestId: string, followsLatest = false) =>
    shownRequest(requests, { chatId: 'runners', requestId, followsLatest })?.id;
  // A known id wins unless followsLatest is set. An unknown id, or one from another group, falls
  // back to the newest.
  expect([idOf('old'), idOf('old', true), idOf('gone'), idOf('elsewhere')]).toEqual([
    'old',
    'new',
    'new',
    'new',
  ]);
});

test('an unsent text is shown before its request has loaded', () => {
  const group = aChat({ id: 'runners', kind: 'community', role: 'member', private_chat: true });
  const me = { id: 'u_bob', name: 'Bob' } as MeRecord;
  const stored = { chatId: 'runners', requestId: 'r1', status: 'queued', initial: false } as const;
  const queue = [{ ...stored, id: 'q', text: 'mine', createdAt: 1 }];
  const rows = (of?: PrivateRequestRecord) =>
    studentThread(of, { group, me, queue, target: null }, 'runners').rows.length;
  // The unsent text belongs to r1. It shows while no request is loaded and under r1, but not under
  // r2.
  expect([rows(), rows(request('r1', 'pending')), rows(request('r2', 'pending'))]).toEqual([
    1, 1, 0,
  ]);
});

describe('the private chat that replaces a thread', () => {
  // A negative minutesLeft gives a chat that still says 'open' although its closing time has
  // passed.
  const room = (
    id: string,
    status: 'open' | 'closed',
    role: 'student' | 'coach' = 'student',
    minutesLeft = 60,
  ) =>
    aChat({
      id,
      kind: 'support',
      support: {
        status,
        role,
        closes_at: Date.now() + minutesLeft * 60_000,
        parent: { id: 'runners', title: 'Runners' },
        peer: { name: 'Ann', avatar: null },
      },
    });
  const accepted = request('r1', 'accepted', 'sup_1');
  const latest = { chatId: 'runners', requestId: '', followsLatest: true };
  const named = { chatId: 'runners', requestId: 'r1', followsLatest: false };
  // The neutral starting point; each case overrides only the facts that it is about.
  const rooms = { chats: [], closedRoom: undefined, isOpen: false, wasSeenPending: false };

  // An accepted request alone isn't enough, as its chat may have closed long ago. It takes an open
  // chat, a member who saw the request pending, or an address that names the request, and
  // closedRoom with the same chat cancels the last. In the final case sup_2 is closed, sup_3 has
  // the member as coach and sup_over is past its time, which leaves sup_4.
  test.each([
    ['is none before the decision', request('r1', 'pending'), latest, {}, null],
    ['is the accepted one while it is open', accepted, latest, { isOpen: true }, 'sup_1'],
    ['is not one that closed long ago', accepted, latest, {}, null],
    [
      'is one that opens while the member watches',
      accepted,
      latest,
      { wasSeenPending: true },
      'sup_1',
    ],
    ['is the one of the request that was asked for', accepted, named, {}, 'sup_1'],
    [
      'is not the closed one that a new request continues',
      accepted,
      named,
      { closedRoom: 'sup_1' },
      null,
    ],
    [
      'is any other open one with the team',
      undefined,
      latest,
      {
        chats: [
          room('sup_2', 'closed'),
          room('sup_3', 'open', 'coach'),
          room('sup_over', 'open', 'student', -1),
          room('sup_4', 'open'),
        ],
      },
      'sup_4',
    ],
  ])('%s', (_case, shown, address, known, target) => {
    expect(handoffTarget(shown, address, { ...rooms, ...known })).toBe(target);
  });
});

test('calls during a run cause exactly one more run', async () => {
  // Each run adds the function that ends it, so the length of the list is the number of runs
  // started.
  const ends: (() => void)[] = [];
  const run = oneAtATime(() => new Promise((done) => ends.push(done)));
  const all = run();
  for (let i = 0; i < 5; i += 1) void run();
  expect(ends).toHaveLength(1);
  ends[0]!();
  // The second run starts in a microtask after the first ends, so the test has to yield once
  // before it counts.
  await Promise.resolve();
  expect(ends).toHaveLength(2);
  ends[1]!();
  await all;
  expect(ends).toHaveLength(2);
  void run();
  // With nothing running, a call starts its run immediately, without waiting for a microtask.
  expect(ends).toHaveLength(3);
});
