/*
 * Tests the audit log that the owner reads. Before each test a new server gets the chat `club`
 * with ann as owner and bob as member. Actions go through real calls, as these are what the log
 * records, and then /audit is read: events come newest first, in pages linked by `next`, which is
 * null on the last one.
 */
import { type LocalServer, startServer } from '../../../server';
import { Device } from './device';

let server: LocalServer;
beforeEach(async () => {
  server = await startServer();
  server.join('club', 'ann', { role: 'owner' });
  server.join('club', 'bob');
});
afterEach(() => server.close());

test('the audit log lists what was done, newest first, page by page', async () => {
  const [ann, bob] = [new Device(server, 'ann'), new Device(server, 'bob')];
  await bob.write('club', 'm1', 'Helo');
  await bob.call('PATCH', '/chats/club/messages/1', { text: 'Hello' });
  await ann.post('/chats/club/messages/1/pin', { pinned: true });
  await ann.call('PUT', '/chats/club/settings', { slow_mode: 30 });
  await ann.call('DELETE', '/chats/club/messages/1');
  await ann.post('/chats/club/members/u_bob/ban');

  const { events, next } = await ann.get('/chats/club/audit');
  expect(next).toBeNull();
  // Six actions give five events, because writing a message isn't logged. Bob's edit keeps both
  // texts, and the deletion keeps the last one.
  expect(events).toMatchObject([
    { kind: 'ban', actor: { name: 'Ann' }, target: { name: 'Bob' } },
    { kind: 'delete', target: { name: 'Bob' }, detail: { seq: 1, kind: 'text', text: 'Hello' } },
    { kind: 'settings', detail: { slow_mode: 30 } },
    { kind: 'pin', detail: { seq: 1 } },
    { kind: 'edit', actor: { name: 'Bob' }, detail: { before: 'Helo', after: 'Hello' } },
  ]);

  // Alternates between true and false, so each call really changes the setting.
  for (let i = 0; i < 30; i += 1)
    await ann.call('PUT', '/chats/club/settings', { no_save: i % 2 === 0 });
  const page = await ann.get('/chats/club/audit');
  // The thirty new events fill the first page exactly, and the five from before make up the
  // second.
  const older = await ann.get(`/chats/club/audit?before=${page.next}`);
  expect(page.events).toHaveLength(30);
  expect(older).toEqual({ events, next: null });
});

test('private messages and hidden identities don’t appear in the audit log', async () => {
  server.chat('club', { privateMsg: true });
  server.join('club', 'bob', { anonymous: true });
  const [ann, bob] = [new Device(server, 'ann'), new Device(server, 'bob')];
  const { message } = await bob.write('club', 'm1', 'Between us', { private: true });
  await bob.call('DELETE', `/chats/club/messages/${message.seq}`);
  // This message has number 1, since the private one before it took its number from another range.
  await bob.write('club', 'm2', 'Guess who');
  await ann.call('DELETE', '/chats/club/messages/1');
  expect(await bob.get('/chats/club/audit')).toMatchObject({ status: 403 });
  const { events } = await ann.get('/chats/club/audit');
  expect(events).toHaveLength(1);
  // Ann deleted the message of an anonymous member, so even for her the log has a numbered label
  // in place of the name Bob.
  expect(events[0].target.name).toMatch(/^عضو \d+$/);
});
