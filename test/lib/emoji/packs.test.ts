/*
 * Follows the emoji packs of a signed-in phone through loading, going stale and sign-out. Dropping
 * the cache marks a pack as outdated but keeps its data.
 */
import { serverForAll } from '../../local-server';
import { signIn } from '../store/writing-phone';

const server = serverForAll();
beforeAll(() => {
  server.join('lobby', 'bob');
  const { emoji } = server.world;
  for (const [id, owner, chat] of [
    ['bear_p', 'u_bob', null],
    ['fox_p', 'u_ann', 'lobby'],
    ['../evil', 'u_ann', 'lobby'],
  ] as const)
    emoji.set(id, { id, owner, chat, name: id, alt: '🙂', url: '' });
});

test('emoji packs are outdated after a change and cleared on sign-out', async () => {
  const app = await signIn(server, 'bob', 'lobby');
  const emoji = require('@/lib/emoji') as typeof import('@/lib/emoji');
  const packs = () => emoji.usePacks.getState();
  await emoji.fetchPack('lobby');
  // Arrays must match in length, so this also shows that the entry with the id `../evil` was left
  // out.
  expect(packs().lobby!.data).toMatchObject({
    mine: [{ id: 'bear_p' }],
    saved: [],
    chat: [{ id: 'fox_p' }],
  });
  expect(emoji.findEmoji('fox_p')).toMatchObject({ alt: '🙂' });
  expect(emoji.isFreshPack(packs().lobby)).toBe(true);
  emoji.dropPackCache();
  expect(emoji.isFreshPack(packs().lobby)).toBe(false);
  expect(packs().lobby!.data.mine).toHaveLength(1);

  // Still under way at sign-out; its late answer must not fill the cleared packs again.
  const late = emoji.fetchPack(undefined);
  await app.logout('ended');
  await late.catch(() => undefined);
  expect(packs()).toEqual({});
});
