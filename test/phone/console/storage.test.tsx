import { fireEvent, screen } from '@testing-library/react-native';
import { serverForAll } from '../../local-server';
import { goBack, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

test('who leaves while attachments are deleted ends it after that batch, also for when they come back', async () => {
  server.user('eva', { platformAdmin: true });
  server.world.features.storage_v2_ops = true;
  for (let i = 0; i < 95; i += 1) {
    const media = { key: `m/file${i}.jpg`, size: 1000 };
    server.write('lobby', 'bob', '', { kind: 'image', media }).createdAt -= 2 * 86_400_000;
  }
  const { title } = server.chat('lobby');
  const press = async (name: string | RegExp) =>
    fireEvent.press(await screen.findByRole('button', { name }));

  openApp(server, '/chats');
  await signIn(server, 'eva');
  goTo('/admin/storage');
  await press(new RegExp(`^${title}`));
  await press('Preview cleanup');
  fireEvent.changeText(await screen.findByLabelText('Type the group name exactly'), title);
  await press('Review deletion');
  const batch = server.hold('POST /admin/storage/purge');
  await press('Delete attachments permanently');
  await batch.arrived;

  goTo('/settings/language');
  await screen.findByText('Français');
  goBack();
  batch.release();
  await screen.findByText('New batches stopped when you left the screen.');
  screen.getByText('Deleted: 30 · Pending cleanup: 0');
  expect(server.seen('POST /admin/storage/purge')).toHaveLength(2);
});
