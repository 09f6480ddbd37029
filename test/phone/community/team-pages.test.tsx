/*
 * Fills one community on the local server with a message, an edit record, the watched mark and a
 * device switch, then signs in as its owner and opens four of its pages in the app. Each page is
 * checked by a text taken from that data. The data has to be written before the pages open, since
 * the test reloads nothing afterwards.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { logged } from '../../../server/api/log';
import { noteEvent } from '../../../server/api/security';
import { protectionOf } from '../../../server/protection';
import { serverForAll } from '../../local-server';
import { appStore, findInList, goTo, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

test('a community’s statistics, log and devices render on phones', async () => {
  const ann = server.join('club', 'ann', { role: 'owner' });
  server.write('club', 'bob', 'hello');
  const club = server.chat('club');
  logged(server.world, club, ann, 'edit', { detail: { seq: 1, before: 'helo', after: 'hello' } });
  protectionOf(server.world, club).isWatched = true;
  noteEvent(server.world, club, 'u_bob', { kind: 'switch', from: 'Old phone', to: 'New phone' });

  openApp(server, '/chats');
  await signIn(server, 'ann');
  // Waits until the store holds chats, so that the pages below don't open on an empty store.
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));

  goTo('/chat/insights/club');
  await screen.findByLabelText(/^Messages per day: .+: 1$/);
  goTo('/chat/audit/club');
  await findInList('helo');
  goTo('/chat/devices/club');
  await findInList('New phone');
  goTo('/chat/security/club');
  fireEvent.press(await screen.findByRole('radio', { name: 'Security log' }));
  await findInList('Old phone · New phone');
});
