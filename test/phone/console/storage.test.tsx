/*
 * Tests the cleanup of a group's attachments, which the page runs batch by batch. The server holds
 * a batch back once its request has arrived, so that a test can leave the page or arrange a lost
 * answer while the deletion is surely under way. The hold has to be set before the press that
 * starts the deletion.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { serverForAll } from '../../local-server';
import { goBack, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));

/** Opens the cleanup of a new group, up to the last confirmation. */
async function reviewDeletion(id: string, title = id, typed = title) {
  server.chat(id, { title });
  server.join(id, 'bob');
  server.user('eva', { platformAdmin: true });
  server.world.features.storage_v2_ops = true;
  for (let i = 0; i < 95; i += 1) {
    const media = { key: `m/file${i}.jpg`, size: 1000 };
    server.write(id, 'bob', '', { kind: 'image', media }).createdAt -= 2 * 86_400_000;
  }
  openApp(server, '/chats');
  await signIn(server, 'eva');
  goTo('/admin/storage');
  await press(new RegExp(`^${typed}`));
  await press('Preview cleanup');
  fireEvent.changeText(await screen.findByLabelText('Type the group name exactly'), typed);
  await press('Review deletion');
}

test('leaving during a deletion ends it after the current batch, and the page says so on return', async () => {
  await reviewDeletion('attic');
  const batch = server.hold('POST /admin/storage/purge');
  await press('Delete attachments permanently');
  await batch.arrived;

  goTo('/settings/language');
  await screen.findByText('Français');
  goBack();
  // The held batch is answered only after the return, and its 30 files are still counted on the
  // page.
  batch.release();
  await screen.findByText('New batches stopped when you left the screen.');
  screen.getByText('Deleted: 30 · Pending cleanup: 0');
  expect(server.seen('POST /admin/storage/purge')).toHaveLength(2);
});

test('a lost answer during a deletion ends it, and a new preview counts what is left', async () => {
  await reviewDeletion('cellar');
  const batch = server.hold('POST /admin/storage/purge');
  await press('Delete attachments permanently');
  await batch.arrived;
  // The held batch will be answered, and the next one loses its answer. The page can count just
  // the first 30, but both have run: 95 − 30 − 30 = 35, which the new preview shows.
  server.loseAnswer('POST /admin/storage/purge');
  batch.release();
  await screen.findByText(/^Batch requests stopped\. The last batch may have run/);
  screen.getByText('Deleted: 30 · Pending cleanup: 0');

  await press('Preview cleanup');
  await screen.findByText(/^Eligible files: 35 /);
});

test('a group name with invisible marks is confirmed by its visible text', async () => {
  // The three direction marks in the title can't be seen, so both the row and the confirmation go
  // by the text without them.
  await reviewDeletion('vault', '\u202bغرفة\u202c \u200eGold', 'غرفة Gold');
  await press('Delete attachments permanently');
  await screen.findByText('Cleanup completed.');
});
