/*
 * Follows a member's private request to a group's team through everything that can end it: lost
 * access, a decision or a withdrawal. A phone with its own store and queue talks to a local
 * server, while ann decides for the team. The tests make requests fail, get lost or wait so that a
 * text is still unsent when the request ends. They then check that the text is dropped or given
 * back exactly once, also after a restart.
 */
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';
import { Device } from '../server/device';
import { aMember } from './request-phone';

const CREATE = 'POST /chats/:id/private/requests';
const WITHDRAW = 'DELETE /chats/:id/private/requests/:rid';
const LIST = 'GET /me/private';

const server = serverForAll();
let ann: Device;
beforeAll(() => {
  ann = new Device(server, 'ann');
});

/** A member with a pending request. */
async function aSender() {
  const member = await aMember(server);
  const { phone, group } = member;
  await phone.sync();
  await phone.store.enqueue(group, 'one');
  // The refresh is awaited so that the first text has created its request, whose id is read next.
  await phone.store.refresh();
  const { id } = phone.store.requests[0]!;
  return {
    ...member,
    request: id,
    decide: (action: string) => ann.post(`/chats/${group}/private/requests/${id}`, { action }),
    // Reads the store anew on each call, so one `shown` serves before and after a change.
    shown: () =>
      phone.store.requests.map(({ status, note, messages }) => [status, note, messages.length]),
  };
}

describe('access to a group', () => {
  test.each([
    ['the member was removed', (group: string, name: string) => server.kick(group, name)],
    [
      'the member joined its team',
      (group: string, name: string) => server.join(group, name, { role: 'admin' }),
    ],
    [
      'the group turned off requests',
      (group: string) => server.chat(group, { privateChat: false }),
    ],
  ])(
    '%s: the sync drops unsent texts, also from the disk, and closes the requests',
    async (_how, lose) => {
      const { group, name, phone, shown } = await aSender();
      const before = await phone.sync();
      // The refusal keeps 'two' in the queue, so that there is an unsent text to drop.
      server.refuse('POST /chats/:id/private/requests/:rid/messages', 500, 'server_error');
      await phone.store.enqueue(group, 'two');
      await phone.store.refresh();
      lose(group, name);
      await phone.sync();
      await eventually(() => expect(shown()).toEqual([['cancelled', '', 0]]));
      expect(phone.queue).toEqual([]);
      await phone.restart();
      // Hands over the chats from before the loss, in which the group was still open to the
      // member. A text left on the disk would show up in the queue again.
      phone.handOver(before, false);
      await phone.store.refresh();
      expect(phone.queue).toEqual([]);
    },
  );

  test('remembered chats without the group drop nothing', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync(false);
    await phone.store.enqueue(group, 'one');
    await phone.restart();
    // A remembered list without the group hides the text but must not delete it, since the sync
    // below still delivers it.
    phone.handOver([], false);
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    await phone.sync();
    await eventually(() => expect(arrived()).toEqual([['one']]));
  });

  test('a sync without changes requests no list', async () => {
    const { phone } = await aSender();
    // Counted after the setup, which needs the list itself to learn of the request.
    const before = server.seen(LIST).length;
    await phone.sync();
    await phone.sync();
    expect(server.seen(LIST)).toHaveLength(before);
  });
});

describe('a decision', () => {
  test('shows at once, drops unsent texts, and isn’t undone by an outdated list', async () => {
    const { group, phone, request, shown } = await aSender();
    server.refuse('POST /chats/:id/private/requests/:rid/messages', 500, 'server_error');
    await phone.store.enqueue(group, 'two');
    await phone.store.refresh();
    // Only the phone hears of this decision, and nothing is awaited before the check, so the
    // change has to come from the event alone.
    phone.requests.settlePrivateRequestEvent(group, request, 'rejected');
    expect(shown()).toEqual([['rejected', 'one', 1]]);
    expect(phone.queue).toEqual([]);
    await phone.store.refresh(); // the server still lists it as pending
    expect(shown()).toEqual([['rejected', 'one', 1]]);
    await expect(phone.store.enqueue(group, 'three', request)).rejects.toMatchObject({
      code: 'private_request_inactive',
    });
  });

  test('to accept opens a support chat, announces it once and blocks further requests', async () => {
    const { group, phone, decide, shown } = await aSender();
    await decide('accept');
    await phone.store.refresh();
    await phone.store.refresh();
    expect(shown()).toEqual([['accepted', 'one', 1]]);
    // Two refreshes have both seen the accepted request, but its chat is announced once. The
    // length is checked too, because two empty lists would also be equal.
    expect(phone.newSupportChats).toEqual(phone.store.chats.map(({ id }) => id));
    expect(phone.newSupportChats).toHaveLength(1);
    await expect(phone.store.enqueue(group, 'two')).rejects.toMatchObject({
      code: 'private_request_active',
    });
  });
});

test('texts left unsent by a decision survive lost connections and restarts until the user has them back', async () => {
  const { group, phone, request, decide } = await aSender();
  // The text never reaches the server, however often the phone tries, so it is still unsent when
  // the decision comes.
  server.loseRequest('POST /chats/:id/private/requests/:rid/messages', Infinity);
  await phone.store.enqueue(group, 'too late', request);
  await decide('accept');
  const chat = server.world.requests.get(request)!.supportChat!;
  // With the list out of reach as well, the event is the phone's only news of the approval until
  // `lift` is called.
  const lift = server.loseRequest(LIST, Infinity);
  phone.requests.settlePrivateRequestEvent(group, request, 'accepted', chat);
  await phone.store.refresh();
  expect(phone.queue).toEqual([]);
  await phone.restart();
  // The same event comes again after the restart. It must neither lose the stored text nor double
  // it.
  phone.requests.settlePrivateRequestEvent(group, request, 'accepted', chat);
  await phone.store.refresh();
  lift();
  await phone.sync();
  await eventually(() => expect(phone.store.unsent).toHaveProperty(chat));
  await phone.restart(); // nobody has opened the private chat yet
  await phone.sync(false);
  // `takeUnsent` hands a text out only once. Trying again is harmless, as an attempt that comes
  // too early finds nothing to take.
  await eventually(() => expect(phone.requests.takeUnsent(chat)).toEqual(['too late']));
  // Runs after the taken text is deleted from the device.
  const more = phone.store.enqueue(group, 'more', request);
  await expect(more).rejects.toMatchObject({ code: 'private_request_inactive' });
  await phone.restart();
  await phone.sync();
  await phone.store.refresh();
  // The text was handed over before this restart, so a copy left on the device would come back
  // here.
  expect(phone.requests.takeUnsent(chat)).toEqual([]);
});

test('a text written before the app knows of the approval goes to the private chat', async () => {
  const { group, phone, request, decide } = await aSender();
  await decide('accept');
  // The phone goes on with what it remembers and hasn't heard of the approval, so it still accepts
  // the next text.
  await phone.restart();
  await phone.sync(false);
  await phone.store.enqueue(group, 'two');
  await phone.sync();
  const chat = server.world.requests.get(request)!.supportChat!;
  await eventually(() => expect(phone.requests.takeUnsent(chat)).toEqual(['two']));
  expect(phone.queue).toEqual([]);
});

test.each(['the account socket', 'the list'])(
  'an unsent text goes to the private chat when %s reports the approval',
  async (teller) => {
    const { group, phone, request, decide } = await aSender();
    const add = 'POST /chats/:id/private/requests/:rid/messages';
    // The order matters: the first text arrives and loses just its answer, while the later
    // attempts don't arrive at all. To the phone both texts look unsent.
    server.loseAnswer(add);
    server.loseRequest(add, Infinity);
    await phone.store.enqueue(group, 'arrived', request);
    await phone.store.enqueue(group, 'too late', request);
    // The two messages are 'one' from the setup and 'arrived'. Deciding before the second is there
    // would leave both new texts undelivered.
    await eventually(() => expect(server.world.requests.get(request)?.messages).toHaveLength(2));
    await decide('accept');
    const chat = server.world.requests.get(request)!.supportChat!;
    if (teller === 'the account socket') {
      phone.requests.settlePrivateRequestEvent(group, request, 'accepted', chat);
    }
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    // 'arrived' is already among the request's messages on the server, so giving it back would
    // invite the user to send it twice.
    expect(phone.requests.takeUnsent(chat)).toEqual(['too late']);
    expect(phone.requests.takeUnsent(chat)).toEqual([]);
  },
);

describe('a withdrawal', () => {
  test('of a pending request takes effect at once; a second one meanwhile is refused', async () => {
    const { group, phone, request, shown } = await aSender();
    // Not awaited, so that the second call meets a withdrawal still under way. Once that is done,
    // the error changes from status 403 to an inactive request.
    const first = phone.store.cancel(group, request);
    await expect(phone.store.cancel(group, request)).rejects.toMatchObject({ status: 403 });
    await first;
    expect(shown()).toEqual([['cancelled', '', 0]]);
    expect(server.world.requests.get(request)?.status).toBe('cancelled');
    await expect(phone.store.cancel(group, request)).rejects.toMatchObject({
      code: 'private_request_inactive',
    });
  });

  test('of unsent messages needs no server', async () => {
    const { group, phone } = await aMember(server);
    await phone.sync(false);
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    await phone.store.cancel(group);
    expect(phone.queue).toEqual([]);
    // The server is shared by the tests of this file, so only requests that name this group count.
    expect(server.seen(WITHDRAW).filter(({ path }) => path.includes(group))).toEqual([]);
  });

  test('just before the first message is sent cancels it', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    const withdrawal = new Promise<void>((done) => {
      // The listener runs inside the store's update to 'sending', which lets the withdrawal start
      // before the request has left. It subscribes before the text is queued so as not to miss
      // that moment.
      const stop = phone.requests.useOwnPrivateRequestsStore.subscribe(({ queue, cancel }) => {
        if (queue[0]?.status !== 'sending') return;
        // Stops listening first, because the withdrawal changes the store as well and would call
        // this again.
        stop();
        // Resolving with the promise of `cancel` makes `withdrawal` wait until the withdrawal is
        // complete.
        done(cancel(group));
      });
    });
    await phone.store.enqueue(group, 'one');
    await withdrawal;
    expect(phone.queue).toEqual([]);
    expect(arrived()).toEqual([]);
  });

  test('while the first message is being sent waits for it and withdraws its request', async () => {
    const { group, phone, arrived } = await aMember(server);
    await phone.sync();
    const creation = server.hold(CREATE);
    await phone.store.enqueue(group, 'one');
    await phone.store.enqueue(group, 'two');
    await creation.arrived;
    const withdrawal = phone.store.cancel(group);
    // The withdrawal waits for the answer held here, so awaiting it before the release would get
    // stuck.
    creation.release();
    await withdrawal;
    await phone.store.refresh();
    expect(phone.queue).toEqual([]);
    expect(phone.store.requests.map(({ status }) => status)).toEqual(['cancelled']);
    // The first text did reach the team before its request was withdrawn, but 'two' was never
    // sent.
    expect(arrived()).toEqual([['one']]);
  });

  test('whose answer is lost shows the server’s result', async () => {
    const { group, phone, request, shown } = await aSender();
    server.loseAnswer(WITHDRAW);
    // The lost answer doesn't reject the call. What the server made of the withdrawal shows up
    // afterwards.
    await phone.store.cancel(group, request);
    await eventually(() => expect(shown()).toEqual([['cancelled', '', 0]]));
  });
});
