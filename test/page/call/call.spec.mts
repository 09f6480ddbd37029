/*
 * Plays bob's side of a voice call in a real browser against a local server, while the tests
 * themselves act for Ann. The setup makes both of them members of one chat. annCalls then rings
 * bob and opens a bare socket to the same meeting, so that he has somebody to be connected with.
 * The tests press bob's buttons and compare what his page shows with the state of the call in the
 * server's world and the requests the server has seen. The socket stays open until a test closes
 * it with hangUp, which ends Ann's side.
 */
import type { Page } from '@playwright/test';
import { WebSocket } from 'ws';
import type { LocalServer } from '../../../server/index';
import { ticketFor } from '../../../server/meetings';
import { button, en, watchForText } from '../conversation.mts';
import { expect, microphones, test } from '../people.mts';

const answer = en['call.answerCall'];
const hangUp = en['call.endCallCall'];
/**
 * One control with two names: the first while the microphone is closed, the second while it is
 * open. Pressing the first therefore makes the second appear.
 */
const [muted, microphone] = [en['call.microphoneMutedCall'], en['call.microphoneCall']] as const;

test.beforeEach(({ server }) => {
  server.chat('dm', { kind: 'dm', title: 'Ann' });
  server.join('dm', 'ann');
  server.join('dm', 'bob');
});

/** Ann's phone rings bob's, and waits for him in the meeting. */
async function annCalls(server: LocalServer) {
  // A ring sent before bob's page has connected to the hub could pass unheard, so this waits for
  // his line. The hub knows him by the account id u_bob, while ring and join take the short name.
  await expect.poll(() => server.world.hub.isOpen('u_bob')).toBe(true);
  const { id } = server.ring('dm', 'ann');
  const phone = new WebSocket(
    ticketFor(server.world, { meeting: id, account: 'u_ann', isHost: false }),
  );
  // The id finds the call in server.world.calls; closing the socket is how Ann leaves.
  return { id, hangUp: () => phone.close() };
}

test('a call is answered, heard and ended, and the next one comes in at once', async ({
  server,
  visitAs,
}) => {
  const bob = await visitAs('bob', '/chats');
  const first = await annCalls(server);
  await expect(bob.getByText(en['call.incomingCallCall'])).toBeVisible();
  await button(bob, answer).click();
  // Matches 0:01 to 0:09 but not 0:00, so the clock must have ticked at least once. From the tenth
  // second on it no longer matches.
  await expect(bob.getByText(/^0:0[1-9]$/)).toBeVisible();
  // Answering alone must not touch the microphone: zero for ever means that it wasn't opened even
  // briefly.
  expect(await microphones(bob)).toEqual({ open: 0, ever: 0 });
  await button(bob, muted).click();
  await expect(button(bob, microphone)).toBeVisible();
  expect(await microphones(bob)).toEqual({ open: 1, ever: 1 });

  // Somebody else calls meanwhile.
  const from = { name: 'Cat' };
  // Goes straight to bob's account through the hub, without server.ring. The list of declined
  // paths must hold this call alone, so the running one wasn't declined with it.
  server.world.hub.toAccount('u_bob', { type: 'call', call_id: 'other', chat_id: 'x', from });
  await expect
    .poll(() => server.seen('POST /calls/:id/decline').map(({ path }) => path))
    .toEqual(['/calls/other/decline']);

  // The watch is set up before the hang-up, because a check begun afterwards could miss a notice
  // that soon goes away.
  const isOver = await watchForText(bob.locator('body'), en['call.callEndedCall']);
  first.hangUp();
  await isOver();
  // The count of openings stays at 1 while the open ones fall to 0: the microphone was closed and
  // not opened a second time.
  await expect.poll(() => microphones(bob)).toEqual({ open: 0, ever: 1 });
  await expect.poll(() => server.world.calls.get(first.id)?.state).toBe('over');

  // The notice of the first call's end still shows.
  const second = await annCalls(server);
  await button(bob, answer).click();
  await expect(bob.getByText(/^0:0[1-9]$/)).toBeVisible();
  // The first call was ended by Ann; this one is ended from bob's side.
  await button(bob, hangUp).click();
  await expect(bob).toHaveURL(/\/chats$/);
  await expect(bob.getByText('Ann', { exact: true })).toBeVisible();
  second.hangUp();
});

test('a rejected call and a failed one end with a notice, and /call without a call leads to the chats', async ({
  server,
  visitAs,
}) => {
  const bob = await visitAs('bob', '/call');
  await expect(bob).toHaveURL(/\/chats$/);

  // Makes 51 letters without a space to break the line at. The ratio of 1 below then demands that
  // the whole heading is inside the window.
  server.user('ann', { name: 'Featherstonehaugh'.repeat(3) });
  await annCalls(server);
  const name = bob.getByRole('heading', { name: /^Featherstonehaugh/ });
  await expect(name).toBeInViewport({ ratio: 1 });
  const isDeclined = await watchForText(bob.locator('body'), en['call.callDeclinedCall']);
  await button(bob, en['admin.rejectVerify']).click();
  await isDeclined();
  await expect(bob).toHaveURL(/\/chats$/);

  await annCalls(server);
  // Set while the phone is ringing and before bob answers, so that his accept gets the 409.
  server.refuse('POST /calls/:id/accept', 409, 'call_over');
  const hasFailed = await watchForText(bob.locator('body'), en['call.couldntConnectCall']);
  await button(bob, answer).click();
  await hasFailed();
  await expect(bob).toHaveURL(/\/chats$/);
});

test('answering a call is retried if the first try never arrived', async ({ server, visitAs }) => {
  const bob = await visitAs('bob', '/chats');
  const phone = await annCalls(server);
  // The button is pressed just once, so the clock can appear only if the page repeats the lost
  // request by itself.
  server.loseRequest('POST /calls/:id/accept');
  await button(bob, answer).click();
  await expect(bob.getByText(/^0:0[1-9]$/)).toBeVisible();
  phone.hangUp();
});

test('a call that the phone answers stops ringing on the computer, and continues', async ({
  server,
  visitAs,
}) => {
  const devices = [await visitAs('bob', '/chats'), await visitAs('bob', '/chats', 'windows')];
  const [phone, computer] = devices as [Page, Page];
  // annCalls is content with one open line for bob. Here both devices need theirs before the ring,
  // or the computer might not hear it, hence the wait for 2.
  await expect.poll(() => [...server.world.hub.lines].length).toBe(devices.length);
  const ann = await annCalls(server);
  await expect(button(computer, answer)).toBeVisible();
  await button(phone, answer).click();
  await expect(phone.getByText(/^0:0[1-9]$/)).toBeVisible();
  await expect(computer).toHaveURL(/\/chats$/);
  // The computer has left the call screen by now; that must not have ended the call for the phone.
  expect(server.world.calls.get(ann.id)?.state).toBe('active');
  await button(phone, hangUp).click();
  await expect(phone).toHaveURL(/\/chats$/);
  ann.hangUp();

  // The computer doesn't know yet that the phone has answered, and rejects the call.
  let reject = () => {};
  // A promise runs its function at once, so reject already holds the resolver when the route below
  // is set up.
  const isRejected = new Promise<void>((done) => (reject = done));
  // Keeps the computer's question about incoming calls unanswered until reject is called, so it
  // goes on ringing after the phone has answered.
  await computer.route('**/calls/incoming', async (route) => {
    await isRejected;
    await route.continue().catch(() => undefined); // given up meanwhile
  });
  const next = await annCalls(server);
  await expect(button(computer, answer)).toBeVisible();
  await button(phone, answer).click();
  await expect(phone.getByText(/^0:0[1-9]$/)).toBeVisible();
  // The press comes before the held requests are let go; in the other order the computer could
  // learn of the answer first and stop ringing.
  await button(computer, en['admin.rejectVerify']).click();
  reject();
  await expect(computer).toHaveURL(/\/chats$/);
  // Accepts any second of the first ten minutes, as the call may have lasted longer than nine
  // seconds by now.
  await expect(phone.getByText(/^0:\d\d$/)).toBeVisible();
  expect(server.world.calls.get(next.id)?.state).toBe('active');
  next.hangUp();
});

test('a poll that is posted during an incoming call doesn’t close the call', async ({
  server,
  visitAs,
}) => {
  server.join('lobby', 'bob', { role: 'owner' });
  const bob = await visitAs('bob', '/chat/lobby');
  await button(bob, en['chatErgonomics.sendMedia']).click();
  await bob.getByRole('tab', { name: 'Poll', exact: true }).click();
  await button(bob, 'Poll or quiz').click();
  const texts = { 'Write your question': 'What next?', 'Option 1': 'Gold', 'Option 2': 'Oil' };
  for (const [name, text] of Object.entries(texts))
    await bob.getByRole('textbox', { name, exact: true }).fill(text);
  // The order matters: the poll reaches the server, the call rings, and only then the server
  // answers. The answer thus meets a page that shows an incoming call.
  const held = server.hold('POST /chats/:id/polls');
  // Begun before the press and awaited later, so that the response can't slip by unnoticed.
  const isAnswered = bob.waitForResponse(/\/polls$/);
  await button(bob, 'Post poll').click();
  await held.arrived;
  const ann = await annCalls(server);
  await expect(button(bob, answer)).toBeVisible();
  held.release();
  await isAnswered;
  await button(bob, answer).click();
  await expect(bob.getByText(/^0:0[1-9]$/)).toBeVisible();
  await button(bob, hangUp).click();
  await expect(bob).toHaveURL(/\/chat\/lobby$/);
  ann.hangUp();
});

test('signing out during a call closes the microphone', async ({ server, visitAs }) => {
  const bob = await visitAs('bob', '/chats');
  await annCalls(server);
  await button(bob, answer).click();
  // Opens the microphone first; otherwise the zero at the end would prove nothing.
  await button(bob, muted).click();
  await expect(button(bob, microphone)).toBeVisible();
  server.signIn('bob'); // on another phone
  server.cutSockets(4001, 'bob');
  await expect.poll(() => microphones(bob)).toMatchObject({ open: 0 });
});
