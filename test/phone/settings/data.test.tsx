/*
 * Puts a real file of known size into the folder for shared media and follows it through the data
 * page: its size is shown, the cache limit is changed, and clearing removes it. A second file in
 * the document folder must survive, which shows how far the clearing reaches.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { kvGet } from '@/lib/db';
import { sharedFolder } from '@/lib/share/folder';
import { documentFolder } from '@/platform/files';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, goTo, openApp, signIn, signOut } from '../whole-app';

const mockForget = jest.fn(async () => undefined);
jest.mock('@/platform/pictures', () => ({
  ...jest.requireActual('@/platform/pictures'),
  // Jest moves this mock above the constants, so mockForget is read only when the function is
  // called; naming it directly would read it too early.
  forgetShownPictures: () => mockForget(),
}));

const server = serverForAll();
afterEach(signOut);

const folder = () => fileURLToPath(`${sharedFolder()}asset-1/`);
const row = (name: RegExp) => screen.findByRole('button', { name });

test('the data page shows the space that cached media take, and clears only that', async () => {
  openApp(server);
  await signIn(server, 'ann');
  await waitFor(() => expect(address()).toBe('/chats'));
  fs.mkdirSync(folder(), { recursive: true });
  // 3 × 1,048,576 bytes, which the page shows as 3.0 MB.
  fs.writeFileSync(`${folder()}report.pdf`, Buffer.alloc(3 * 1024 * 1024));
  const other = fileURLToPath(`${documentFolder()}other.txt`);
  fs.writeFileSync(other, 'kept');

  goTo('/settings/data');
  await screen.findByText('3.0 MB');
  screen.getByText('Empty'); // no media were viewed

  fireEvent.press(await row(/^Media cache limit/));
  fireEvent.press(await screen.findByRole('radio', { name: '1.0 GB' }));
  // The limit is stored in megabytes, so 1.0 GB becomes 1024.
  await waitFor(() => expect(kvGet('viewedMediaLimitMb')).toBe(1024));

  fireEvent.press(await row(/^Clear cached/));
  fireEvent.press(await screen.findByRole('button', { name: 'Clear' }));
  await waitFor(() => expect(said()).toBe('Cache cleared'));
  // Before the clearing only the viewed media were empty; now both sizes are.
  await waitFor(() => expect(screen.getAllByText('Empty')).toHaveLength(2));
  expect(mockForget).toHaveBeenCalled();
  expect([fs.existsSync(folder()), fs.existsSync(other)]).toEqual([false, true]);
});
