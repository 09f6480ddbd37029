import { bobSignsIn, server } from './store/live-phone';

const blocks = () => require('@/lib/blocks') as typeof import('@/lib/blocks');

bobSignsIn(() => {
  server.user('ann').blocked.clear();
});

test('a list that was asked for before somebody was blocked does not bring them back', async () => {
  const { blockCache, refreshBlocks, setBlocked } = blocks();
  const { id } = server.user('ann');
  await refreshBlocks();
  expect([...blockCache.ids]).toEqual([]);

  const old = server.hold('GET /blocks');
  const asked = refreshBlocks();
  await old.arrived;
  await setBlocked(id, true);
  server.user('bob').blocked.clear(); // as the server was when it was asked
  old.release();
  await asked;
  expect([...blockCache.ids]).toEqual([id]);
});

test('after an unblocking that was refused chats ask again', async () => {
  const { areBlocksFresh, refreshBlocks, setBlocked } = blocks();
  await refreshBlocks();
  expect(areBlocksFresh()).toBe(true);
  server.refuse('DELETE /blocks/:id', 403, 'forbidden');
  await expect(setBlocked(server.user('ann').id, false)).rejects.toThrow();
  expect(areBlocksFresh()).toBe(false);
});
