import { serverForAll } from '../../local-server';

const server = serverForAll({ actors: true });

/** Lets time pass quickly until it is so. */
async function until(isSo: () => boolean) {
  while (!isSo()) {
    server.later(1_000);
    await new Promise((done) => setTimeout(done, 100));
  }
}

test('whoever asks to be called is called, and may ask again while it rings', async () => {
  server.chat('pair', { kind: 'dm' });
  server.join('pair', 'bob');
  server.signIn('ann');
  const { calls } = server.world;
  server.write('pair', 'ann', 'call me');
  await until(() => calls.size === 1);

  server.write('pair', 'ann', 'call me');
  server.write('lobby', 'ann', 'still there?');
  server.join('lobby', 'bob');
  await until(() => server.chat('lobby').messages.length > 1);
  expect(calls.size).toBe(1);
});
