/*
 * Checks that asking for a transfer code gives the right heir even when answers get lost, using a
 * local server whose clock the tests move. That server is shared by the whole file, so each test
 * takes an owner of its own and isn't held up by another's waiting time.
 */
import { serverForAll } from '../../local-server';
import { repeatAsBrowsersDo } from '../repeating-browser';

const server = serverForAll();
const NAME = 'POST /chats/:id/transfer';
const bob = { name: 'Bob', username: 'bob_user' };

/** Signs `owner` in on a new device. Returns a function that requests a code for an heir. */
async function deviceOf(owner: string): Promise<(heir: string) => Promise<unknown>> {
  // Fresh modules forget what an earlier device remembered. The reset must come before the
  // `require` calls, and the address is set before the first request.
  jest.resetModules();
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
  await setToken(server.signIn(owner));
  const { requestCode } =
    require('@/ui/community/transfer/request-code') as typeof import('@/ui/community/transfer/request-code');
  // The owner's name also serves as the chat's id.
  server.join(owner, owner, { role: 'owner' });
  ['bob', 'cid'].forEach((name) => server.join(owner, name));
  return (heir) => requestCode(owner, heir);
}
afterEach(() => jest.restoreAllMocks());

test('a code that was mailed can be entered even if its answer was lost', async () => {
  const name = await deviceOf('ann');
  repeatAsBrowsersDo();
  server.loseAnswer(NAME);
  expect(await name('@bob_user')).toEqual(bob);
  jest.restoreAllMocks();
  server.later(40_000);
  expect(await name('bob_user')).toEqual(bob); // the user left the form and returned
  // The server said 'wait' twice, yet both calls ended with Bob, because his code was already on
  // its way.
  expect(server.log.map(({ code }) => code)).toEqual(['wait', 'wait']);
});

test('a lost answer to a code request is looked up', async () => {
  const name = await deviceOf('eve');
  server.loseAnswer(NAME);
  expect(await name('bob_user')).toEqual(bob);
});

test('a code mailed for one heir never counts as one for another', async () => {
  const name = await deviceOf('dan');
  expect(await name('bob_user')).toEqual(bob);
  await expect(name('cid_user')).rejects.toMatchObject({ code: 'wait' });
  server.later(20_000);
  // This device knows nothing of the code for Bob, but the server's waiting time still applies to
  // it. 20_000 is too early; after 60_000 more the code for Cid is sent.
  const onTheDesktop = await deviceOf('dan');
  await expect(onTheDesktop('cid_user')).rejects.toMatchObject({ code: 'wait' });
  server.later(60_000);
  expect(await onTheDesktop('cid_user')).toMatchObject({ name: 'Cid' });
});
