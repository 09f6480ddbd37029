import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useToast } from '@/lib/toast';
import { serverForAll } from '../../local-server';
import { address, appStore, findRow, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

async function openAsAnn(page: string) {
  openApp(server, '/chats');
  await signIn(server, 'ann');
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  goTo(page);
}

test('a new admin’s permissions follow at once, and can be set', async () => {
  server.chat('team', { kind: 'group', title: 'Runners' });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  await openAsAnn('/chat/members/team');
  fireEvent.press(await findRow('More options: Bob'));
  fireEvent.press(await screen.findByRole('button', { name: 'Make admin' }));
  await waitFor(() => expect(address()).toBe('/chat/admin/team?uid=u_bob&name=Bob'));

  const pin = await screen.findByRole('switch', { name: /^Pin messages/ });
  fireEvent.press(pin);
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(useToast.getState().notice?.text).toBe('Permissions saved'));
  expect(server.join('team', 'bob').perms).not.toContain('pin');
  await waitFor(() => expect(address()).toBe('/chat/members/team'));
});

test('a permission that is lost before saving is not passed on, and the name is the admin’s own', async () => {
  server.chat('crew', { kind: 'group' });
  server.join('crew', 'ann', { role: 'admin', perms: ['pin', 'hide', 'add_admins'] });
  server.join('crew', 'bob', { role: 'admin', perms: ['ban'] });
  await openAsAnn('/chat/admin/crew?uid=u_bob&name=Cid');
  const find = (name: RegExp) => screen.findByRole('switch', { name });
  fireEvent.press(await find(/^Pin messages/));
  fireEvent.press(await find(/^Hide and show/));
  expect(screen.getByText('Bob')).toBeOnTheScreen();
  expect(screen.queryByText('Cid')).toBeNull();

  server.join('crew', 'ann', { perms: ['hide', 'add_admins'] });
  await waitFor(async () => expect(await find(/^Pin messages/)).not.toBeChecked());
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(server.join('crew', 'bob').perms).toEqual(['ban', 'hide']));
  expect(server.seen('PUT /chats/crew/members/:uid/perms').at(-1)?.body).toEqual({
    perms: ['ban', 'hide'],
  });
});
