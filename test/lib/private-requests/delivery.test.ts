/*
 * Checks that texts to a group's team arrive once and in order, whatever happens to the
 * connection, the app or the clock. The first text creates a request and the next ones are added
 * to it, so an unsettled first text holds back those behind it. The tests lose, hold or refuse one
 * of these two calls, often restart the phone, and compare its queue with what arrived at the
 * server. A text that can't be sent stays in the queue with its error or goes back to the user.
 */
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';
import { aMember } from './request-phone';

const CREATE = 'POST /chats/:id/private/requests';
const ADD = 'POST /chats/:id/private/requests/:rid/messages';
const UNCONFIRMED = 'private_request_reconcile_pending';

const server = serverForAll();

test('messages written before the first sync survive a restart and arrive once, in order, in one request', async () => {
  const { group, phone, arrived } = await aMember(server);
  await phone.sync(false);
  // The spaces around ' one\n' are gone from the queue and from what arrives. Three texts are the
  // limit here, so the fourth is refused.
  for (const text of [' one\n', 'two', 'three']) await phone.store.enqueue(group, text);
  await expect(phone.store.enqueue(group, 'four')).rejects.toMatchObject({
    code: 'private_request_message_limit',
  });
  await phone.store.refresh();
  await phone.restart();
  expect(phone.queue).toEqual([]); // nothing shows until a sync tells where the user may write
  await phone.sync(false);
  await eventually(() =>
    expect(phone.queue).toEqual([
      ['one', 'queued'],
      ['two', 'queued'],
      ['three', 'queued'],
    ]),
  );
  // A sync with `false` is enough to show the stored queue but sends nothing.
  expect(arrived()).toEqual([]);

  await phone.sync();
  await eventually(() => expect(phone.queue).toEqual([]));
  expect(arrived()).toEqual([['one', 'two', 'three']]);
  expect(phone.store.requests[0]?.messages.map(({ text }) => text)).toEqual([
    'one',
    'two',
    'three',
  ]);
});

test('setting the clock back between two messages doesn’t change their order', async () => {
  // Fake timers allow the clock to be set, and `advanceTimers` keeps time running so that waiting
  // code still gets on.
  jest.useFakeTimers({ advanceTimers: true });
  const { group, phone, arrived } = await aMember(server);
  await phone.sync(false);
  await phone.store.enqueue(group, 'one');
  // The second text now carries a time an hour before the first, so sorting by the time of writing
  // would swap them after the restart.
  jest.setSystemTime(Date.now() - 3_600_000);
  await phone.store.enqueue(group, 'two');
  await phone.restart();
  await phone.sync();
  await eventually(() => expect(arrived()).toEqual([['one', 'two']]));
  jest.useRealTimers();
});

describe('a first message that may have arrived', () => {
  test('is looked up instead of sent again, and the next ones follow it', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    // The request is created but the phone doesn't learn of it. Sending the text again could
    // create a second request or repeat the message.
    server.loseAnswer(CREATE);
    await Promise.all(['one', 'two', 'three'].map((text) => phone.store.enqueue(group, text)));
    await eventually(() => expect(phone.queue).toEqual([]));
    expect(arrived()).toEqual([['one', 'two', 'three']]);
  });

  test('stays in the queue after a kill until the list shows its request, whatever the user tries', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    const creation = server.hold(CREATE);
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    // The restart must come while the creation is on its way, so that the phone can't know whether
    // it took effect.
    await creation.arrived;
    await phone.restart();
    await phone.sync();
    const waiting = [
      ['one', UNCONFIRMED],
      ['two', 'queued'],
    ];
    await eventually(() => expect(phone.queue).toEqual(waiting));
    // Neither a retry nor a withdrawal may settle the text by guesswork: one could send it twice,
    // the other could leave a request open at the server.
    await phone.store.retry(phone.store.queue[0]!.id);
    await expect(phone.store.cancel(group)).rejects.toMatchObject({ code: UNCONFIRMED });
    expect(phone.queue).toEqual(waiting);

    // Only now does the server create the request. The list then shows it, which clears 'one' and
    // lets 'two' follow.
    creation.release();
    await eventually(() => expect(arrived()).toHaveLength(1));
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    expect(arrived()).toEqual([['one', 'two']]);
  });

  test.each([
    ['its own request, which the network has sent twice', 'one', []],
    [
      'a different request, from another device',
      'hello',
      [
        ['one', 'private_request_active'],
        ['two', 'queued'],
      ],
    ],
  ])('finds %s', async (_whose, text, left) => {
    const { group, name, phone, arrived } = await aMember(server);
    await phone.sync();
    const creation = server.hold(CREATE);
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    await creation.arrived;
    // Puts a request into the group while the phone's own creation is held, so that it is the one
    // the phone finds. The same text counts as its own message and 'two' follows. With 'hello'
    // instead, 'one' keeps an error and 'two' waits behind it.
    server.writeToTeam(group, name, text);
    creation.release();
    await eventually(() => expect(phone.queue).toEqual(left));
    expect(arrived()).toEqual([left.length > 0 ? [text] : ['one', 'two']]);
  });

  test('stays in the queue while two requests could be its own', async () => {
    const { group, name, phone } = await aMember(server);
    await phone.sync();
    await phone.store.refresh();
    server.hold(CREATE);
    await phone.store.enqueue(group, 'hello');
    await eventually(() => expect(phone.queue).toEqual([['hello', 'sending']]));
    // Both requests match the text equally well, so the phone can't tell whether one of them is
    // its own. They are already decided, so neither is pending.
    for (let times = 0; times < 2; times += 1)
      server.writeToTeam(group, name, 'hello', { status: 'rejected', decidedAt: 1 });
    await phone.restart();
    await phone.sync();
    await phone.store.refresh();
    expect(phone.store.requests).toHaveLength(2);
    expect(phone.queue).toEqual([['hello', UNCONFIRMED]]);
    await phone.store.discard(phone.store.queue[0]!.id);
    expect(phone.queue).toEqual([]);
    // The user gets it back to send it again.
    expect(phone.requests.takeReturned(group)).toEqual(['hello']);
  });
});

describe('a message that fails', () => {
  // The failing call is the one that adds, so 'one' gets through and 'two' is hit. A lost answer
  // means that 'two' has already arrived, and it still must not appear twice. The two pages don't
  // come from the app's server, so even a status of 403 isn't taken as its refusal.
  test.each([
    ['a lost answer', () => server.loseAnswer(ADD)],
    ['a lost request', () => server.loseRequest(ADD)],
    ['a broken server', () => server.refuse(ADD, 502, 'server_error')],
    ['a refusal by a proxy', () => server.answerPage(ADD, { status: 403 })],
    ["a hotel's sign-in page", () => server.answerPage(ADD)],
  ])('arrives once with a later run after %s', async (_cause, fail) => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    fail();
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    await phone.store.refresh();
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    expect(arrived()).toEqual([['one', 'two']]);
  });

  test('keeps its refusal until the user retries, and holds back the next ones', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    // Unlike a page from a proxy, this refusal carries the server's own code. Refreshes, a restart
    // and a sync therefore don't send the text again, and only the user's retry does.
    server.refuse(CREATE, 429, 'private_request_limit');
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    await phone.store.refresh();
    await phone.restart();
    await phone.sync();
    await phone.store.refresh();
    expect(phone.queue).toEqual([
      ['one', 'private_request_limit'],
      ['two', 'queued'],
    ]);
    await phone.store.retry(phone.store.queue[0]!.id);
    expect(phone.queue).toEqual([]);
    expect(arrived()).toEqual([['one', 'two']]);
  });

  test('is given back with the next ones after a ban, whose reason shows until a new text is written', async () => {
    const { group, phone } = await aMember(server);
    await phone.sync();
    server.refuse(CREATE, 403, 'banned');
    await Promise.all(['one', 'two'].map((text) => phone.store.enqueue(group, text)));
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    expect(phone.store.failureByChat).toEqual({ [group]: 'banned' });
    // Unlike after a limit, the texts leave the queue, because waiting wouldn't get them through.
    // They come back in the order they were written.
    expect(phone.requests.takeReturned(group)).toEqual(['one', 'two']);
    await phone.restart();
    await phone.sync();
    await phone.store.enqueue(group, 'three');
    expect(phone.store.failureByChat).toEqual({});
  });
});

test('a text written before the app knows of a pending request is added to that one', async () => {
  const { group, name, phone, arrived } = await aMember(server);
  server.writeToTeam(group, name, 'hello');
  // The phone hasn't heard of the request yet, so the texts are queued without naming one. The
  // next sync has to find the request rather than create another.
  await phone.sync(false);
  for (const text of ['one', 'two']) await phone.store.enqueue(group, text);
  await phone.sync();
  await eventually(() => expect(phone.queue).toEqual([]));
  expect(arrived()).toEqual([['hello', 'one', 'two']]);
});

test('refuses texts that are empty, too long, too early or for an unknown request', async () => {
  const { group, phone } = await aMember(server);
  const refused = (text: unknown, requestId?: string) =>
    phone.store.enqueue(group, text as string, requestId).then(
      () => 'accepted',
      ({ code }) => code,
    );
  // This has to run before the first sync, while the phone doesn't know yet where the user may
  // write.
  expect(await refused('early')).toBe('private_request_unavailable');
  await phone.sync(false);
  expect(await refused(' \n ')).toBe('empty');
  expect(await refused(undefined)).toBe('empty');
  // Length is counted in whole characters after trimming: 2,000 emoji are 4,000 UTF-16 units and
  // pass, while one more letter makes 2,001 characters and is refused.
  expect(await refused('😀'.repeat(2_000) + 'a')).toBe('request_text_too_long');
  expect(await refused('hello', 'pr_unknown')).toBe('private_request_inactive');
  expect(await refused(` ${'😀'.repeat(2_000)} `)).toBe('accepted');
});

test('discarding the first message gives the texts behind it back to the user', async () => {
  const { group, phone } = await aMember(server);
  await phone.sync(false);
  for (const text of ['one', 'two', 'three']) await phone.store.enqueue(group, text);
  // Taken before anything is discarded, since the places in the queue shift afterwards.
  const [first, , third] = phone.store.queue;
  await phone.store.discard(third!.id);
  expect(phone.queue).toHaveLength(2);
  // Nothing stood behind the third text, and a queued text that the user discards isn't itself
  // given back.
  expect(phone.requests.takeReturned(group)).toEqual([]);
  await phone.store.discard(first!.id);
  expect(phone.requests.takeReturned(group)).toEqual(['two']);
  await phone.restart();
  await phone.sync(false);
  await phone.store.refresh();
  // The texts are gone from the device too, or the restart would have brought them back.
  expect(phone.queue).toEqual([]);
});

test('an answer to an ended session changes nothing, and the next account sees nothing', async () => {
  const { group, phone, arrived } = await aMember(server);
  await phone.sync();
  const creation = server.hold(CREATE);
  await phone.store.enqueue(group, 'one');
  await phone.store.enqueue(group, 'two');
  // The creation has reached the server before the session ends, so its answer comes back when eve
  // is already signed in.
  await creation.arrived;
  await phone.signOut();
  await phone.signIn('eve');
  server.join(group, 'eve');
  await phone.sync();
  creation.release();
  await eventually(() => expect(arrived()).toEqual([['one']]));
  await phone.store.refresh();
  expect(phone.store).toMatchObject({ requests: [], queue: [], error: null });
  // Checked again after eve's refresh: 'two' belonged to the ended session and must not be sent
  // under her account.
  expect(arrived()).toEqual([['one']]);
});
