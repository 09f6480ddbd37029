/*
 * Opens the photo viewer over a chat of the whole app, deletes one photo, turns the page and jumps
 * to the next photo's message. The chat is filled once, directly on the server, and its three
 * photos are numbered in the order in which they are written. Rendered lists have no real size
 * here, so the test itself reports the sizes and scroll positions that the pager needs.
 */
import 'react-native-gesture-handler/jestSetup';
import { act, fireEvent, screen, userEvent, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { storeFile } from '../../../server/api/media';
import { serverForAll } from '../../local-server';
import { address, appStore, openApp, signIn, signOut } from '../whole-app';

// The explicit extension picks this very file, not a platform's variant that the bare name could
// resolve to.
jest.mock('@/platform/push', () => jest.requireActual('../../../src/platform/push.ts'));
/**
 * Stands in for the device's secret storage and lasts for the whole file. A missing name reads as
 * null.
 */
const mockSecrets = new Map<string, string>();
jest.mock('@/platform/secure-store', () => ({
  ...jest.requireActual('@/platform/secure-store'),
  readSecret: async (name: string) => mockSecrets.get(name) ?? null,
  writeSecret: async (name: string, value: string) => void mockSecrets.set(name, value),
  deleteSecret: async (name: string) => void mockSecrets.delete(name),
}));

AppState.currentState = 'active';

const server = serverForAll();
beforeAll(() => {
  server.join('lobby', 'ann');
  // Bob owns the chat, which lets him delete Ann's photo for everyone.
  server.join('lobby', 'bob', { role: 'owner' });
  for (const name of ['one', 'two', 'three']) {
    const { key } = storeFile(server.world, {
      type: 'image/png',
      bytes: Buffer.from(name),
      chat: 'lobby',
      owner: 'u_ann',
    });
    server.write('lobby', 'ann', name, { kind: 'image', media: { key, w: 4, h: 3 } });
  }
});
afterEach(signOut);

test('a photo can be deleted in the viewer, and the next one shown in the chat', async () => {
  const user = userEvent.setup();
  openApp(server);
  await signIn(server, 'bob');
  // Taken only after openApp has set the server's address, since the store must not load earlier.
  const { openChat } = appStore();
  await act(() => openChat('lobby'));
  const { openViewer } =
    require('@/ui/common/open-viewer') as typeof import('@/ui/common/open-viewer');
  const { key } = server.message('lobby', 2).media!;
  act(() => openViewer({ uri: `${server.api}/m/${key}`, chatId: 'lobby', seq: 2 }));
  await screen.findByText('2 of 3');
  screen.getByText('two');

  await user.press(screen.getByRole('button', { name: 'More options' }));
  await user.press(screen.getByRole('menuitem', { name: 'Delete' }));
  await screen.findByText('Delete this image for everyone?');
  await user.press(screen.getByRole('button', { name: 'Delete' }));
  // The deleted photo keeps its page, so the count stays at three and the next photo is still the
  // third.
  await screen.findByText('This file is unavailable.');
  expect(server.message('lobby', 2).kind).toBe('deleted');

  const pager = screen.UNSAFE_getByProps({ pagingEnabled: true });
  // Three pages of 390 are 1170 wide, and the offset of 780 below is the start of the third.
  fireEvent(pager, 'contentSizeChange', 1170, 844);
  await waitFor(() => {
    // Pages turn only once the list has reached the page that it opens at.
    fireEvent.scroll(pager, { nativeEvent: { contentOffset: { x: 780, y: 0 } } });
    screen.getByText('3 of 3');
  });
  await user.press(screen.getByRole('button', { name: 'More options' }));
  await user.press(screen.getByRole('menuitem', { name: 'Show in chat' }));
  await waitFor(() => expect(address()).toMatch(/^\/chat\/lobby\?seq=/)); // the number goes once the chat stands there
});
