/*
 * Joins discovered chats as Bob on a live test server and checks the returned outcome, the stored
 * chat and the screens opened. Navigation is replaced by a spy that records addresses in `moves`.
 * Null means that there is nothing for the list to show.
 */
import { bobSignsIn, eventually, quiet, server, state } from '../store/live-phone';

const JOIN = 'POST /chats/:id/join';
const moves: string[] = [];
const discovery = () => require('@/lib/discovery') as typeof import('@/lib/discovery');
const join = (id: string, joined = false, isCurrent?: () => boolean) =>
  discovery().joinDiscoveredChat({ id, joined }, isCurrent);

bobSignsIn(() => {
  const { router } = require('@/lib/navigation') as typeof import('@/lib/navigation');
  const bound = { push: (href: string) => moves.push(href) };
  // A missing `isCurrent` counts as current; only an explicit false holds the navigation back.
  jest.spyOn(router, 'run').mockImplementation((run, isCurrent) => {
    if (isCurrent?.() !== false) run(bound as never);
  });
  moves.length = 0;
  server.chat('open', { visibility: 'public' });
  server.chat('asks', { visibility: 'request' });
  server.chat('sold', { accessMode: 'subscribers' });
  server.chat('quiz', { joinForm: { questions: ['Why?'], rules: '', review: false } });
  server.chat('closed', { visibility: 'public' }).banned.add('u_bob');
  server.join('home', 'bob');
});

test('joining opens the chat or its form, or returns the outcome for the list to show', async () => {
  expect(await join('open')).toBeNull();
  expect(state().chats['open']?.role).toBe('member'); // before its screen opens
  expect(await join('asks')).toEqual({ kind: 'pending' });
  expect(await join('sold')).toMatchObject({ kind: 'needs_access' });
  expect(await join('quiz')).toBeNull();
  await expect(join('closed')).rejects.toMatchObject({ status: 403, code: 'banned' });
  expect(moves).toEqual(['/chat/open', '/join-form/quiz']);
});

test('a joined chat opens as soon as the chat list has it, without waiting for further syncs', async () => {
  // Two holds catch two syncs in turn. The second is released only after the join has ended, so a
  // join that waited for it would hang here.
  const [news, further] = [server.hold('GET /sync'), server.hold('GET /sync')];
  server.join('open', 'bob'); // its live event comes before the answer
  await news.arrived;
  const joining = join('open');
  await eventually(() => expect(server.seen(JOIN)).toHaveLength(1));
  // Gives the answer to the join time to be handled while the chat list still lacks the chat.
  await quiet();
  news.release();
  await joining;
  further.release();
  expect(moves).toEqual(['/chat/open']);
});

test('a chat that the user is already in opens without a request', async () => {
  expect(await join('home', true)).toBeNull();
  expect(server.seen(JOIN)).toHaveLength(0);
  expect(moves).toEqual(['/chat/home']);
});

test('a user who has left the list still joins, but no screen opens', async () => {
  // The check says false from the start, which stops the navigation but not the request.
  expect(await join('open', false, () => false)).toBeNull();
  expect(state().chats['open']?.role).toBe('member');
  expect(moves).toEqual([]);
});
