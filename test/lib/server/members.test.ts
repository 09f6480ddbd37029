/*
 * Tests who may do what to whom in a team, and how people get in. Before each test a new public
 * chat has ann as owner, two admins with different permissions, cid and dee, and bob as a plain
 * member; `owner`, `admin` and `member` are the devices of ann, cid and bob. Actions are calls to
 * addresses that `about` builds, and their effect is read from the next answer or from the
 * member's record.
 */
import { type LocalServer, startServer } from '../../../server';
import { Device } from './device';

let server: LocalServer;
let owner: Device;
let admin: Device;
let member: Device;
beforeEach(async () => {
  server = await startServer();
  server.chat('team', { visibility: 'public' });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'cid', { role: 'admin', perms: ['ban', 'add_admins'] });
  server.join('team', 'dee', { role: 'admin', perms: ['ban', 'pin', 'hide'] });
  server.join('team', 'bob');
  owner = new Device(server, 'ann');
  admin = new Device(server, 'cid');
  member = new Device(server, 'bob');
});
afterEach(() => server.close());

const about = (name: string, action: string) => `/chats/team/members/u_${name}/${action}`;

test('a banned member can’t read, join or be added until the ban is lifted', async () => {
  // Banning again has to succeed like the first time, as the owner may repeat a call whose answer
  // was lost.
  for (const _ of ['first', 'answer lost']) {
    expect(await owner.post(about('bob', 'ban'))).toBeNull();
  }
  expect(await member.get('/chats/team/messages?limit=40')).toMatchObject({ error: 'banned' });
  expect(await member.post('/chats/team/join', {})).toEqual({ status: 'banned' });
  // The owner can't get round the ban by adding bob; it has to be lifted first.
  expect(await owner.post('/chats/team/members', { username: '@bob_user' })).toMatchObject({
    error: 'blocked',
  });
  await owner.post(about('bob', 'unban'));
  expect(await member.post('/chats/team/join', {})).toEqual({ status: 'member' });
});

test('muted members can’t write, admins included', async () => {
  for (const [name, device] of [
    ['bob', member],
    ['dee', new Device(server, 'dee')],
  ] as const) {
    await owner.post(about(name, 'mute'), { duration: 60 });
    expect(await device.write('team', `m_${name}`, 'hello')).toMatchObject({
      error: 'muted_by_admin',
    });
  }
  // The mute was for 60 seconds, so it has just ended.
  server.later(61_000);
  expect(await member.write('team', 'm2', 'hello')).toHaveProperty('message');
});

test('admins can grant and revoke only their own permissions', async () => {
  // Joining someone who is already a member gives the existing record.
  const permsOf = (name: string) => server.join('team', name).perms;
  // Cid has `ban` and `add_admins`, so he can take the first from dee and give her the second. He
  // lacks `post`, which isn't granted, and `pin` and `hide`, which she would keep even if he left
  // them out.
  await admin.call('PUT', about('dee', 'perms'), { perms: ['add_admins', 'post', 'pin', 'hide'] });
  expect(permsOf('dee')).toEqual(['pin', 'hide', 'add_admins']);
  await admin.post(about('bob', 'promote'));
  // Someone promoted without a list gets the permissions of the admin who promotes.
  expect(permsOf('bob')).toEqual(['ban', 'add_admins']);
  expect(await admin.post(about('ann', 'ban'))).toMatchObject({ error: 'cannot_moderate_admin' });
  expect(await admin.post(about('cid', 'demote'))).toMatchObject({
    error: 'cannot_moderate_admin',
  });
});

test('the first page of members includes the whole team', async () => {
  for (let i = 0; i < 60; i += 1) server.join('team', `coach${i}`, { role: 'admin' });
  const { members, next } = await member.get('/chats/team/members');
  // The sixty coaches, ann, cid and dee; bob alone is left for the next page.
  expect(members.filter(({ role }: { role: string }) => role !== 'member')).toHaveLength(63);
  expect((await member.get(`/chats/team/members?offset=${next}`)).members).toMatchObject([
    { id: 'u_bob' },
  ]);
});

test('an invite link counts people who have joined, not those who have asked to', async () => {
  const limited = { label: '', max_uses: 1, expires_in: null, needs_approval: true };
  const { invite } = await owner.post('/chats/team/invites', limited);
  // The account has to exist before it can sign in and redeem the link.
  const ask = (name: string) => {
    server.user(name);
    return new Device(server, name).post(`/invites/${invite.id}/redeem`);
  };
  const uses = async () => (await owner.get('/chats/team/invites')).invites[0].uses;
  await ask('dan');
  expect(await ask('dan')).toMatchObject({ status: 'pending' }); // the first answer was lost
  expect(await uses()).toBe(0);
  // The use is counted on approval, which takes the single place, so fay is refused.
  await owner.post('/chats/team/requests/u_dan', { approve: true });
  expect(await uses()).toBe(1);
  expect(await ask('fay')).toMatchObject({ error: 'invite_full' });
});
