/*
 * Starts a server inside the Jest process, signs ann in directly and reads /me over real HTTP with
 * hand-written headers.
 */
import { startServer } from '../../server';

test('starts under Jest', async () => {
  const server = await startServer();
  const token = server.signIn('ann');
  const answer = await fetch(`${server.api}/me`, {
    headers: {
      authorization: `Bearer ${token}`,
      'x-lang': 'en',
      'x-app-cap': 'support, private',
    },
  });
  expect(await answer.json()).toMatchObject({ user: { username: 'ann_user' } });
  await server.close();
});
