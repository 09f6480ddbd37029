import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Href } from 'expo-router';
import { AppState } from 'react-native';
import { logged } from '../../../server/api/log';
import { happened, protectionOf } from '../../../server/api/security';
import { serverForAll } from '../../local-server';
import { appStore, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

const navigation = () => require('@/lib/navigation') as typeof import('@/lib/navigation');

/** Lists draw their rows once they know their own size. */
const find = (text: string | RegExp) =>
  waitFor(() => {
    const layout = { x: 0, y: 0, width: 390, height: 600 };
    for (const list of screen.UNSAFE_queryAllByType('RCTScrollView' as never))
      fireEvent(list, 'layout', { nativeEvent: { layout } });
    return screen.getByText(text);
  });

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
  await find('helo');
  open('/chat/devices/club');
  await find('New phone');
  open('/chat/security/club');
  fireEvent.press(await screen.findByRole('radio', { name: 'Security log' }));
  await find('Old phone · New phone');
});
