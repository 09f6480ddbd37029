import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Href } from 'expo-router';
import { AppState } from 'react-native';
import { logged } from '../../../server/api/log';
import { happened, protectionOf } from '../../../server/api/security';
import { serverForAll } from '../../local-server';
import { appStore, findInList, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

const navigation = () => require('@/lib/navigation') as typeof import('@/lib/navigation');

test("a community's statistics, log and devices are drawn on phones", async () => {
  const ann = server.join('club', 'ann', { role: 'owner' });
  server.write('club', 'bob', 'hello');
  const club = server.chat('club');
  logged(server.world, club, ann, 'edit', { detail: { seq: 1, before: 'helo', after: 'hello' } });
  protectionOf(server.world, club).isWatched = true;
  happened(server.world, club, 'u_bob', { kind: 'switch', from: 'Old phone', to: 'New phone' });

  openApp(server, '/chats');
  await signIn(server, 'ann');
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  const open = (address: string) => act(() => navigation().router.push(address as Href));

  open('/chat/insights/club');
  await screen.findByLabelText(/^Messages per day: .+: 1$/);
  open('/chat/audit/club');
  await findInList('helo');
  open('/chat/devices/club');
  await findInList('New phone');
  open('/chat/security/club');
  fireEvent.press(await screen.findByRole('radio', { name: 'Security log' }));
  await findInList('Old phone · New phone');
});
