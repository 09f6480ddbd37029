/*
 * Sends photos, documents and videos through the chat composer to a local server, with the
 * device's pickers and the video compressor replaced by mocks. The tests share one server and one
 * signed-in user, bob, and have to run in their order: messages of earlier tests stay in the
 * lobby, and later counts include them. The mocks hand out real files from the cache folder, so
 * the code that reads them has something to open.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { ExpoRoot } from 'expo-router';
import { getMockContext } from 'expo-router/build/testing-library/mock-config';
import { cacheFolder } from '@/platform/files';
import { type LocalServer, startServer } from '../../../server';
import { appStore, enterChat, signOut } from '../whole-app';

/** A file as the device's pickers return it: a copy in the app's cache. */
function picked(name: string, content: string, size = content.length): string {
  const uri = cacheFolder() + name;
  fs.writeFileSync(fileURLToPath(uri), content);
  // A size above the text's length fills the file up with zero bytes: 'film' with 50_000_000
  // becomes a file of 50 MB without a string of that length. With the default size nothing
  // changes, as long as the text is plain ASCII.
  fs.truncateSync(fileURLToPath(uri), size);
  return uri;
}

/**
 * Jest moves `jest.mock` above these lines and lets its factories use outer variables only if
 * their names begin with `mock`. The factories read them inside functions, hence not before a
 * picker or the compressor is called.
 */
const mockPick = jest.fn();
const mockDocument = jest.fn();
const mockCompress = jest.fn();
jest.mock('expo-image-picker', () => ({
  VideoExportPreset: {},
  launchImageLibraryAsync: async (how: unknown) => ({ assets: mockPick(how) }),
}));
jest.mock('expo-document-picker', () => ({
  getDocumentAsync: async () => ({ assets: mockDocument() }),
}));
jest.mock('react-native-compressor', () => ({
  Video: { compress: (...of: unknown[]) => mockCompress(...of) },
  getVideoMetaData: async () => ({ width: 1280, height: 720, duration: 60 }),
}));

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.chat('lobby', { privateMsg: true });
  await enterChat(server, 'bob', 'lobby');
});
// Looked at after each test, so that a mistake is reported close to the test that caused it.
afterEach(() => expect(server.mistakes).toEqual([]));
afterAll(async () => {
  await signOut();
  await server.close();
});

function Screen() {
  // Loaded on the first render, which comes after `beforeAll` has entered the chat. An import at
  // the top would load the composer before the server runs.
  const { Composer } = require('@/ui/chat/composer') as typeof import('@/ui/chat/composer');
  const { conversationRights } =
    require('@/ui/chat/conversation-rights') as typeof import('@/ui/chat/conversation-rights');
  // `getState` doesn't subscribe, so a later change of the chat in the store doesn't by itself
  // draw this component again.
  const { canSend, composer } = conversationRights(
    appStore().useStore.getState().chats['lobby']!,
    0,
  );
  const still = { reply: null, editing: null, onClear: () => undefined };
  return <Composer chatId="lobby" bottomInset={0} {...composer} {...still} canSend={canSend} />;
}
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * With null the entry is pressed on whichever tab the sheet opens with. The wait for the 'Gallery'
 * tab only makes sure that the sheet is there.
 */
const attach = async (tab: string | null, entry: string) => {
  press('Send media');
  await waitFor(() => screen.getByRole('tab', { name: 'Gallery' }));
  if (tab) fireEvent.press(screen.getByRole('tab', { name: tab }));
  press(entry);
};
const write = (text: string) => fireEvent.changeText(screen.getByLabelText(/^Write a/), text);

test('photos, a document and a video picked on a phone are sent', async () => {
  render(<ExpoRoot context={getMockContext({ index: Screen })} location="/" />);
  write('our day');
  mockPick.mockReturnValue([
    { uri: picked('a.jpg', '90x60'), width: 90, height: 60 },
    { uri: picked('b.jpg', '60x90'), width: 60, height: 90 },
  ]);
  await attach(null, 'Photo from gallery');
  await waitFor(() => expect(server.textsIn('lobby')).toEqual(['our day', '']));

  mockDocument.mockReturnValue([{ uri: picked('x1.pdf', 'plan'), name: 'plan.pdf', size: 4 }]);
  await attach('File', 'File or document');
  await waitFor(() => expect(server.textsIn('lobby')).toHaveLength(3));
  expect(server.message('lobby', 3)).toMatchObject({
    kind: 'file',
    media: { name: 'plan.pdf', mime: 'application/octet-stream' },
  });

  // As a document: nothing is known of the video but its name.
  mockDocument.mockReturnValue([{ uri: picked('x2.MOV', '1280x720'), name: 'IMG_1.MOV', size: 8 }]);
  await attach('File', 'File or document');
  await waitFor(() => expect(server.textsIn('lobby')).toHaveLength(4));
  expect(server.message('lobby', 4).kind).toBe('video');
});

test('a photo that can’t be opened returns its caption, the others are sent', async () => {
  render(<ExpoRoot context={getMockContext({ index: Screen })} location="/" />);
  // The first test has left its messages in the lobby, so only those after them are compared.
  const before = server.textsIn('lobby').length;
  write('look');
  mockPick.mockReturnValue([
    { uri: picked('spoilt.jpg', '?'), width: 90, height: 60 },
    { uri: picked('c.jpg', '90x60'), width: 90, height: 60 },
  ]);
  await attach(null, 'Photo from gallery');
  // The spoilt photo comes first and would have carried the caption. The second one goes out
  // without any text, and the caption returns to the field instead of being lost.
  await waitFor(() => expect(server.textsIn('lobby').slice(before)).toEqual(['']));
  await waitFor(() => expect(screen.getByLabelText(/^Write a/).props.value).toBe('look'));
  write('');
});

test('a private video stays private, however long its preparation takes', async () => {
  render(<ExpoRoot context={getMockContext({ index: Screen })} location="/" />);
  press('Send privately');
  write('for the team');
  let finish = (_uri: string) => {};
  // Reports 42% at once and hands its resolver to `finish`, so the preparation lasts until the
  // test ends it.
  mockCompress.mockImplementation(
    (_uri, _how, report) => new Promise((done) => (report(0.42), (finish = done))),
  );
  const uri = picked('long.mp4', 'film', 50_000_000);
  mockPick.mockReturnValue([{ uri, width: 1920, height: 1080, duration: 60_000 }]);
  await attach(null, 'Video from gallery');
  await waitFor(() => screen.getByText('Preparing video'));
  screen.getByText('42%');
  expect(mockPick).toHaveBeenLastCalledWith(expect.objectContaining({ mediaTypes: ['videos'] }));
  expect(screen.getByLabelText(/^Write a/).props.editable).toBe(false);

  await act(async () => finish(picked('short.mp4', '1280x720')));
  await waitFor(() => expect(server.chat('lobby').privateMessages).toHaveLength(1));
  expect(server.chat('lobby').privateMessages[0]).toMatchObject({ text: 'for the team' });
  // Four public messages come from the first test and one from the second. The private video must
  // not add a sixth.
  expect(server.chat('lobby').messages).toHaveLength(5);
  await waitFor(() => expect(screen.queryByText('Preparing video')).toBeNull());
  expect(screen.getByLabelText(/^Write a/).props.value).toBe('');
});
