/*
 * Opens a group's info page in the whole app and checks what its menu and its management offer to
 * each role. `openInfo` sets up the group on the server, signs ann in and goes to the page; the
 * tests then change the server's world directly to see how the open page follows. Signing out
 * after each test ends ann's session, while the groups stay on the shared server, which is why
 * each test uses an id of its own.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Chat, Member } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { address, appStore, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

async function openInfo(id: string, chat: Partial<Chat>, ann: Partial<Member>): Promise<void> {
  server.chat(id, { title: 'Runners', kind: 'group', ...chat });
  server.join(id, 'ann', ann);
  openApp(server, '/chats');
  await signIn(server, 'ann');
  // The page is opened only once the store holds the group, so the test doesn't depend on how the
  // page treats an unknown id.
  await waitFor(() => expect(appStore().useStore.getState().chats).toHaveProperty(id));
  goTo(`/chat/info/${id}`);
  await screen.findByRole('button', { name: 'Message' });
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

async function menu(): Promise<string[]> {
  press('More options');
  const rows = await screen.findAllByRole('menuitem');
  return rows.map((row) => String(row.props.accessibilityLabel));
}

test('a member finds in the menu what admins find in the management', async () => {
  await openInfo('g1', {}, { role: 'member' });
  expect(await menu()).toEqual([
    'Share community link',
    'QR code',
    'Pin to top of list, Off',
    'Hide my identity in this group, Off',
    'Member list',
    'Files and media',
    'Scheduled messages',
    'Report community',
  ]);
});

const ROWS = [
  'Group type',
  'Reactions',
  'Member permissions',
  'Invite links',
  'Administrators',
  'Members',
  'Files and media',
  'Scheduled messages',
  'Join questions and rules',
  'Signals',
  'Security and devices',
  'Message filters',
  'Member reports',
  'Activity log',
  'Statistics',
  'Integrations and subscribers',
  'Add to company',
  'Transfer ownership',
  'Delete group',
  'Leave',
];

/**
 * Filters the fixed list, so the result has the order of `ROWS` whatever the order on the screen.
 * It tells which rows are present, not where.
 */
const shown = () => ROWS.filter((title) => screen.queryByText(title));

test('the management shows what each role may do, and changes with it', async () => {
  await openInfo('g2', {}, { role: 'owner' });
  expect(await menu()).toEqual([
    'Share community link',
    'QR code',
    'Pin to top of list, Off',
    'Report community',
  ]);
  await act(async () => fireEvent.press(screen.getByRole('menuitem', { name: /^Pin to top/ })));
  press('Edit');
  await screen.findByText('Danger zone');
  expect(shown()).toEqual(ROWS.filter((title) => title !== 'Leave'));

  // The management stays open while the role changes, so the rows have to follow the synced record
  // without a new visit.
  server.join('g2', 'ann', { role: 'admin', perms: ['approve'] });
  await act(() => appStore().sync(true));
  expect(shown()).toEqual([
    'Invite links',
    'Administrators',
    'Members',
    'Files and media',
    'Scheduled messages',
    'Join questions and rules',
    'Security and devices',
    'Member reports',
    'Activity log',
    'Statistics',
    'Leave',
  ]);
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull();
});

test('a group that an earlier call has already deleted counts as deleted', async () => {
  await openInfo('g3', {}, { role: 'owner' });
  press('Edit');
  // Removed behind the app's back and without a sync: the page still offers the deletion, and the
  // call then meets a group that is gone.
  server.world.chats.delete('g3');
  fireEvent.press(await screen.findByText('Delete group'));
  fireEvent.press(await screen.findByRole('button', { name: 'Delete permanently' }));
  await screen.findByText('Community deleted');
  await waitFor(() => expect(address()).toBe('/chats'));
});
