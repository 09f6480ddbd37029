/*
 * Checks the rules that a team sets for its members: text filters, links, signals, and which
 * devices may get in. Before each test a new server gets the chat `team` with ann as owner and bob
 * and cid as members; `owner` and `member` are the devices of ann and bob. A test changes a rule
 * through the owner's calls and then looks at what the others can do. Refusals come back as
 * objects with an `error`, so they are compared like other answers.
 */
import { type LocalServer, startServer } from '../../../server';
import type { MessageFiltersRecord } from '../../../src/lib/records';
import { Device } from './device';

let server: LocalServer;
let owner: Device;
let member: Device;
beforeEach(async () => {
  server = await startServer();
  server.chat('team');
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  server.join('team', 'cid');
  owner = new Device(server, 'ann');
  member = new Device(server, 'bob');
});
afterEach(() => server.close());

/**
 * Each message needs an id of its own, because one with a known id counts as the same message sent
 * again.
 */
let sent = 0;
const write = (device: Device, text: string) => device.write('team', `m${(sent += 1)}`, text);

const OFF: MessageFiltersRecord = {
  words: [],
  words_mode: 'off',
  phones: 'off',
  emails: 'off',
  links: 'off',
  staff_exempt: true,
};
/**
 * Sends the whole record, so whatever a test doesn't mention is off and staff are exempt.
 */
const filter = (filters: Partial<MessageFiltersRecord>) =>
  owner.call('PUT', '/chats/team/filters', { ...OFF, ...filters });

// The last column is the stored text or the error code. The rows show that words match regardless
// of case but not inside others ("ass" in "class"), that signs such as + and ( are taken
// literally, that a mask has one dot per character (nine for "C++ (new)"), that Arabic digits
// count in phone numbers while times and sums don't, and that an e-mail address isn't also a link.
test.each<[Partial<MessageFiltersRecord>, string, string]>([
  [{ words: ['free money'], words_mode: 'block' }, 'Free money!', 'filtered_word'],
  [{ words: ['ass'], words_mode: 'block' }, 'a class of 7', 'a class of 7'],
  [{ words: ['ربا'], words_mode: 'mask' }, 'هذا ربا واضح', 'هذا ••• واضح'],
  [{ words: ['c++ (new)'], words_mode: 'mask' }, 'try C++ (new)', 'try •••••••••'],
  [{ phones: 'block' }, 'call ٠٧٧ ١٢٣ ٤٥٦', 'filtered_phone'],
  [{ phones: 'block' }, 'at 12:30, for 250 000', 'at 12:30, for 250 000'],
  [{ emails: 'block' }, 'ann (at) mail dot com', 'filtered_email'],
  [{ emails: 'mask', links: 'block' }, 'ann@mail.com', '••••••••••••'],
  [{ links: 'block' }, 'see t.me/gang or kelvor.app', 'filtered_link'],
  [{ links: 'mask' }, 'go to https://a.b/c?d=1 now', 'go to ••••••••••••••••• now'],
])('a filter %j turns "%s" into "%s"', async (filters, written, expected) => {
  await filter(filters);
  const { message, error } = await write(member, written);
  expect(message?.text ?? error).toBe(expected);
  // The same text from the owner stays as written, since `staff_exempt` is on.
  expect((await write(owner, written)).message.text).toBe(written);
});

test('only the team reads a message that a filter hides, and edits are filtered too', async () => {
  // Hiding stores the message and blanks it for other members, whereas blocking refuses it.
  // Without the exemption the owner is refused as well.
  await filter({ words: ['secret'], words_mode: 'hide', links: 'block', staff_exempt: false });
  const { message } = await write(member, 'a secret');
  const other = new Device(server, 'cid');
  const last = async (device: Device) =>
    (await device.get('/chats/team/messages?limit=40')).messages.at(-1).text;
  expect([await last(other), await last(owner)]).toEqual(['', 'a secret']);
  // The edit removes the hidden word but brings in a link, so the other filter has to catch it.
  expect(
    await member.call('PATCH', `/chats/team/messages/${message.seq}`, { text: 'www.spam.com' }),
  ).toMatchObject({ error: 'filtered_link' });
  expect(await write(owner, 'www.spam.com')).toMatchObject({ error: 'filtered_link' });
});

test('where members can’t post links, edits and poll options can’t contain them either', async () => {
  // Written before links are forbidden, so that there is a message to edit afterwards.
  const { message } = await write(member, 'see');
  await owner.call('PUT', '/chats/team/settings', { member_perms: { links: false } });
  const text = 'see www.spam.com';
  const poll = { anonymous: false, multiple: false, quiz: false, explanation: '', duration: 0 };
  // Both calls are made one after the other before the first answer is checked. In the poll just
  // one option has the link, which is enough.
  for (const answer of [
    await member.call('PATCH', `/chats/team/messages/${message.seq}`, { text }),
    await member.post('/chats/team/polls', { ...poll, question: 'Where?', options: ['a', text] }),
  ])
    expect(answer).toMatchObject({ error: 'links_not_allowed' });
});

test('only listed members can post signals, and unknown names are dropped from the list', async () => {
  const set = (body: object) => owner.call('PUT', '/chats/team/signals-mode', body);
  // A call with one field leaves the others as they are, so the three calls add up to one mode.
  await set({ enabled: true });
  await set({ who: 'list' });
  // The unknown name causes no error, it is simply missing from the answer.
  const { posters } = await set({ posters: ['bob_user', 'nobody'] });
  expect(posters).toMatchObject([{ username: 'bob_user' }]);
  const maySignal = async (device: Device) =>
    Boolean((await device.get('/chats/team')).chat.can_signal);
  expect([await maySignal(member), await maySignal(new Device(server, 'cid'))]).toEqual([
    true,
    false,
  ]);
  expect(await member.get('/chats/team/signals-mode')).toMatchObject({ error: 'owner_only' });
});

test('a device that the team has shut out can’t read or write, the user’s others can', async () => {
  // A computer has a session apart from the phone's, so bob is now signed in twice.
  const computer = new Device(server, 'bob', 'windows');
  const read = async (device: Device) => (await device.get('/chats/team/messages?limit=1')).error;
  // In the order phone, computer, owner; undefined means that reading worked.
  const reach = async () => [await read(member), await read(computer), await read(owner)];
  const rule = (body: object) => owner.call('PATCH', '/chats/team/protection', body);
  const decide = (action: string, session_id?: string) =>
    owner.post('/chats/team/security/students/u_bob', { action, session_id });

  await rule({ desktop_access: false });
  expect(await reach()).toEqual([undefined, 'platform_not_allowed', undefined]);
  await rule({ desktop_access: true });

  const { students } = await owner.get('/chats/team/security');
  const { devices } = students.find(({ user }: any) => user.id === 'u_bob');
  // The revocation names a session, so the phone's has to be found among bob's devices.
  const phone = devices.find(({ device_class: kind }: any) => kind === 'mobile').session_id;
  await decide('revoke_device', phone);
  expect(await reach()).toEqual(['group_device_revoked', undefined, undefined]);
  // The detail is Arabic because Device asks for that language by default.
  expect(await write(member, 'hi')).toMatchObject({
    status: 403,
    detail: expect.stringContaining('الجهاز'),
  });
  await decide('restore_device', phone);
  expect(await reach()).toEqual([undefined, undefined, undefined]);
});
