/*
 * Runs the whole app against a local server and drives the screens for members, admin permissions
 * and invite links as the user Ann. A test seeds roles with server.join, opens a page, presses
 * controls found by their accessible names, then compares the notice, the address and the server's
 * own records with what should have happened. The tests share one server, so they keep apart by
 * using different chat ids, and signOut ends the session after each one. Another admin's work is
 * imitated by changing the server's records while Ann's screen is open.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, findRow, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

/**
 * Ann must already belong to a chat when this is called. The wait for a non-empty chatOrder would
 * otherwise time out, and without that wait the page could open before her chats have loaded.
 */
async function openAsAnn(page: string) {
  openApp(server, '/chats');
  await signIn(server, 'ann');
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  goTo(page);
}

test('making a member an admin opens their permissions, which can be saved', async () => {
  server.chat('team', { kind: 'group', title: 'Runners' });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  await openAsAnn('/chat/members/team');
  fireEvent.press(await findRow('More options: Bob'));
  fireEvent.press(await screen.findByRole('button', { name: 'Make admin' }));
  await waitFor(() => expect(address()).toBe('/chat/admin/team?uid=u_bob&name=Bob'));

  const pin = await screen.findByRole('switch', { name: /^Pin messages/ });
  fireEvent.press(pin);
  // The answer to the save is dropped, so the success notice can't come from the first reply and
  // the app has to find out that the change counted.
  server.loseAnswer('PUT /chats/team/members/:uid/perms');
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(said()).toBe('Permissions saved'));
  // Joining someone who is already a member returns their existing record, so this reads Bob's
  // permissions. Pin was on for the new admin, and the single press took it away.
  expect(server.join('team', 'bob').perms).not.toContain('pin');
  await waitFor(() => expect(address()).toBe('/chat/members/team'));
});

test('an admin can’t grant a permission that they lose before saving, and sees the member’s real name', async () => {
  server.chat('crew', { kind: 'group' });
  server.join('crew', 'ann', { role: 'admin', perms: ['pin', 'hide', 'add_admins'] });
  server.join('crew', 'bob', { role: 'admin', perms: ['ban'] });
  // The name in the address is deliberately not Bob's, which shows that the page prefers the name
  // known to the server.
  await openAsAnn('/chat/admin/crew?uid=u_bob&name=Cid');
  const find = (name: RegExp) => screen.findByRole('switch', { name });
  fireEvent.press(await find(/^Pin messages/));
  fireEvent.press(await find(/^Hide and show/));
  expect(screen.getByText('Bob')).toBeOnTheScreen();
  expect(screen.queryByText('Cid')).toBeNull();

  // Ann loses the right to pin after choosing it for Bob. Of her two choices only hide is left to
  // grant, and Bob keeps ban although Ann doesn't hold it: ban plus hide.
  server.join('crew', 'ann', { perms: ['hide', 'add_admins'] });
  // Save has to wait for the switch to go off by itself, or the press could still send the choice
  // made before Ann's loss.
  await waitFor(async () => expect(await find(/^Pin messages/)).not.toBeChecked());
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(server.join('crew', 'bob').perms).toEqual(['ban', 'hide']));
  // Looking at the request as well as the result proves that the app left pin out itself, instead
  // of relying on the server to drop it.
  expect(server.seen('PUT /chats/crew/members/:uid/perms').at(-1)?.body).toEqual({
    perms: ['ban', 'hide'],
  });
});

test('two admins who edit a third one’s permissions at once keep each other’s changes', async () => {
  server.join('duo', 'ann', { role: 'owner' });
  server.join('duo', 'bob', { role: 'admin', perms: ['ban', 'pin'] });
  await openAsAnn('/chat/admin/duo?uid=u_bob');
  fireEvent.press(await screen.findByRole('switch', { name: /^Pin messages/ }));
  // Ann loaded ban and pin and removed pin, while the other admin removed ban and added hide.
  // Merging both edits leaves hide, whereas sending Ann's list as it stood would give ban.
  server.join('duo', 'bob', { perms: ['pin', 'hide'] }); // by another admin
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(server.join('duo', 'bob').perms).toEqual(['hide']));
});

test('saving the permissions of an admin who was demoted reports that they are a member again', async () => {
  server.join('fleet', 'ann', { role: 'owner' });
  server.join('fleet', 'bob', { role: 'admin', perms: ['ban'] });
  await openAsAnn('/chat/admin/fleet?uid=u_bob');
  fireEvent.press(await screen.findByRole('switch', { name: /^Pin messages/ }));
  // The demotion falls between the edit and the save, so the permissions belong to a role that Bob
  // no longer has.
  server.join('fleet', 'bob', { role: 'member', perms: [] }); // by another admin
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(said()).toBe('Bob is a member again'));
});

test('an admin who loses their role with a member’s sheet open is told why it closes', async () => {
  server.join('ship', 'bob', { role: 'admin', perms: ['ban', 'add_admins'] });
  server.join('ship', 'ann', { role: 'admin', perms: ['ban', 'add_admins'] });
  server.join('ship', 'cat');
  await openAsAnn('/chat/members/ship');
  fireEvent.press(await findRow('More options: Cat'));
  await screen.findByRole('button', { name: 'Make admin' });
  server.join('ship', 'ann', { role: 'member', perms: [] });
  await waitFor(() => expect(said()).toBe('Only admins can do this'));
  // Giving the role back tells a closed sheet from a hidden one: if it had merely been hidden,
  // Make admin would show up again here.
  server.join('ship', 'ann', { role: 'admin', perms: ['ban', 'add_admins'] });
  await findRow('More options: Cat');
  expect(screen.queryByRole('button', { name: 'Make admin' })).toBeNull();
});

test('an admin whose role was taken away unnoticed loses its actions at the first refusal', async () => {
  server.join('boat', 'bob', { role: 'owner' });
  server.join('boat', 'cat');
  const ann = server.join('boat', 'ann', { role: 'admin', perms: ['ban', 'add_admins'] });
  await openAsAnn('/chat/members/boat');
  fireEvent.press(await findRow('More options: Cat'));
  // This edits the stored record directly, without going through server.join, so the open sheet
  // still offers Make admin and the refusal is what reveals the change.
  Object.assign(ann, { role: 'member', perms: [] });
  fireEvent.press(await screen.findByRole('button', { name: 'Make admin' }));
  await waitFor(() => expect(said()).toBe('You don’t have permission to do this'));
  await waitFor(() => expect(screen.queryByText('Admin')).toBeNull());
  expect(await findRow(/^Cat/)).toBeOnTheScreen();
  // Cat's row must stay while its options button goes, so a list that had simply emptied would
  // fail the line before.
  expect(screen.queryByLabelText('More options: Cat')).toBeNull();
});

test('a decision shows in the list of members without reloading it', async () => {
  server.join('long', 'ann', { role: 'owner' });
  server.join('long', 'bob');
  await openAsAnn('/chat/members/long');
  fireEvent.press(await findRow('More options: Bob'));
  // Counted once the row is on screen, so the first load is included and a later reload would
  // raise the number.
  const loaded = server.seen('GET /chats/long/members').length;
  fireEvent.press(await screen.findByRole('button', { name: 'Mute member' }));
  fireEvent.press(await screen.findByRole('button', { name: 'Mute until I unmute them' }));
  await screen.findByText(/ · Muted/);
  expect(server.seen('GET /chats/long/members')).toHaveLength(loaded);
});

test('an action on a member who has left reports that they have left', async () => {
  server.join('left', 'ann', { role: 'owner' });
  server.join('left', 'bob');
  await openAsAnn('/chat/members/left');
  fireEvent.press(await findRow('More options: Bob'));
  // Bob disappears from the server while his sheet is still open, so the action is sent for
  // someone who isn't there.
  server.chat('left').members.delete('u_bob');
  fireEvent.press(await screen.findByRole('button', { name: 'Make admin' }));
  await waitFor(() => expect(said()).toBe('This person is no longer a member'));
  await waitFor(() => expect(screen.queryByLabelText('More options: Bob')).toBeNull());
});

describe('removing a member who may come back', () => {
  // Stops at the confirmation and returns the function that presses it. This gives a test the
  // moment between the two presses to set up faults or a ban. The pattern finds the entry in the
  // sheet, and the exact name finds the confirming button.
  const remove = async (club: string) => {
    server.join(club, 'ann', { role: 'owner' });
    server.join(club, 'bob');
    await openAsAnn(`/chat/members/${club}`);
    fireEvent.press(await findRow('More options: Bob'));
    fireEvent.press(await screen.findByRole('button', { name: /^Remove member/ }));
    return async () =>
      fireEvent.press(await screen.findByRole('button', { name: 'Remove member' }));
  };

  test('leaves no ban, even if the answers of both calls are lost at first', async () => {
    const confirm = await remove('exit');
    server.loseAnswer('POST /chats/exit/members/:uid/ban');
    // Removal is a ban followed by an unban. If the app gave up after these two lost requests, Bob
    // would remain in the banned set and the size check below would fail.
    server.loseRequest('POST /chats/exit/members/:uid/unban', 2);
    await confirm();
    await waitFor(() => expect(said()).toBe('Bob was removed from the community'));
    expect(server.chat('exit').members.has('u_bob')).toBe(false);
    expect(server.chat('exit').banned.size).toBe(0);
  });

  test('keeps a ban that another admin has set meanwhile', async () => {
    const confirm = await remove('strict');
    // The ban exists before Ann confirms, so the app has to tell it from the one that removal sets
    // itself, and must not lift it.
    server.chat('strict').banned.add('u_bob');
    await confirm();
    await waitFor(() => expect(said()).toMatch(/Bob.* is banned/));
    expect(server.chat('strict').banned.size).toBe(1);
  });

  test('reports the ban if it can’t be lifted', async () => {
    const confirm = await remove('stuck');
    // The ban goes through but lifting it is refused, so the notice has to say that Bob is banned
    // and not just removed.
    server.refuse('POST /chats/stuck/members/:uid/unban', 403, 'forbidden');
    await confirm();
    await waitFor(() => expect(said()).toMatch(/Bob.* is banned/));
  });
});

test('an invite link whose answer was lost is created once, and counts as created', async () => {
  server.join('gate', 'ann', { role: 'owner' });
  await openAsAnn('/chat/invites/gate');
  fireEvent.press(await screen.findByText('Create a link'));
  server.loseAnswer('POST /chats/gate/invites');
  fireEvent.press(screen.getByRole('button', { name: 'Create link' }));
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Create link' })).toBeNull());
  // The optional character before each number lets the text carry one extra mark there.
  await screen.findByText(/^.?0 of .?1 · Time left/);
  // One request in the log means that the app didn't post again after the lost answer, which could
  // have made a second link.
  expect(server.seen('POST /chats/gate/invites')).toHaveLength(1);
});
