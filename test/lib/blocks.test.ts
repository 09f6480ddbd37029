/*
 * Checks, with Bob signed in, that the app's block list stays right when a request overlaps with a
 * change or is refused.
 */
import { bobSignsIn, server } from './store/live-phone';

const blocks = () => require('@/lib/blocks') as typeof import('@/lib/blocks');

bobSignsIn(() => {
  server.user('ann').blocked.clear();
});

test('a block list requested before a new block doesn’t undo it', async () => {
  const { blockCache, refreshBlocks, setBlocked } = blocks();
  const { id } = server.user('ann');
  await refreshBlocks();
  expect([...blockCache.ids]).toEqual([]);

  const old = server.hold('GET /blocks');
  // Not awaited, so the answer comes only after setBlocked has finished, and without Ann. The
  // cache must keep her all the same.
  const asked = refreshBlocks();
  await old.arrived;
  await setBlocked(id, true);
  server.user('bob').blocked.clear(); // the list as it was when requested
  old.release();
  await asked;
  expect([...blockCache.ids]).toEqual([id]);
});

test('a refused unblock marks the block list as stale', async () => {
  const { areBlocksFresh, refreshBlocks, setBlocked } = blocks();
  await refreshBlocks();
  expect(areBlocksFresh()).toBe(true);
  server.refuse('DELETE /blocks/:id', 403, 'forbidden');
  await expect(setBlocked(server.user('ann').id, false)).rejects.toThrow();
  // After a failed change the cached list can't be relied on until it's loaded again.
  expect(areBlocksFresh()).toBe(false);
});
