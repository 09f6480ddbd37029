/*
 * Checks which senders have a profile to open, and how the messages of chosen members are fetched
 * page by page from a local server.
 */
import { startServer } from '../../server';
import { signIn } from './store/writing-phone';

// The length limits are tested on both sides: 3 and 40 characters pass, 2 and 41 don't.
test.each([
  ['bob', true],
  ['u_Bob9', true],
  ['x'.repeat(40), true],
  ['ab', false],
  ['x'.repeat(41), false],
  ['anon_7', false],
  ['u-bob', false],
])('whether %s has a profile: %s', (id, expected) => {
  const { canOpenUserProfile } = require('@/lib/sender-lookup');
  expect(canOpenUserProfile({ id })).toBe(expected);
  expect(canOpenUserProfile({ id, anon: true })).toBe(false);
});

test('the messages of chosen members load page by page', async () => {
  const server = await startServer();
  server.fill('lobby', ['ann', 'cid'], 300);
  server.join('lobby', 'bob');
  const app = await signIn(server, 'bob', 'lobby');
  const { fetchSenderHistory } =
    require('@/lib/sender-lookup') as typeof import('@/lib/sender-lookup');
  // The repeated id and the invalid 'u-x' must not disturb the result.
  const first = await fetchSenderHistory('lobby', ['u_ann', 'u_ann', 'u-x']);
  expect(first.messages).toHaveLength(100);
  expect(new Set(first.messages.map(({ sender }) => sender.id))).toEqual(new Set(['u_ann']));
  // The oldest message of a page marks where the next one ends; before is undefined when nothing
  // older is left.
  expect(first.before).toBe(first.messages[0]!.seq);
  const second = await fetchSenderHistory('lobby', ['u_ann'], first.before);
  expect(second.messages.at(-1)!.seq).toBeLessThan(first.before!);
  expect(second.before).toBeUndefined();

  const calls = server.calls.length;
  expect(await fetchSenderHistory('lobby', ['anon_1'])).toEqual({ messages: [] });
  // With no usable id left, the answer is empty and no call is made.
  expect(server.calls).toHaveLength(calls);
  const many = Array.from({ length: 25 }, (_, index) => `user_${index}`);
  await fetchSenderHistory('lobby', many);
  // Of 25 ids only the first 20 are sent.
  expect(server.calls.at(-1)!.query.sender).toBe(many.slice(0, 20).join(','));

  await app.logout('ended');
  expect(server.mistakes).toEqual([]);
  await server.close();
});
