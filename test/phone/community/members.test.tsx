import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Href } from 'expo-router';
import { useToast } from '@/lib/toast';
import { serverForAll } from '../../local-server';
import { address, appStore, findRow, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const navigation = () => require('@/lib/navigation') as typeof import('@/lib/navigation');
test('a new admin’s permissions follow at once, and can be set', async () => {
  server.chat('team', { kind: 'group', title: 'Runners' });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  openApp(server, '/chats');
  await signIn(server, 'ann');
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  act(() => navigation().router.push('/chat/members/team' as Href));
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
