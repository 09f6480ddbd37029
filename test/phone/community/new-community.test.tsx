/*
 * Fills in the form for a new community in the running app and checks what happens when creation
 * is interrupted by a lost answer, a failed photo or a user who leaves. The helpers drive the form
 * and read back both the requests sent and the chats that the server holds. The tests that lose an
 * answer follow one path: the server creates the community, the app hears nothing, and a second
 * press must lead to that same community. They share the server, so each signs in as a different
 * user and looks for its own results.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { cacheFolder } from '@/platform/files';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goBack, goTo, openApp, screens, signIn, signOut } from '../whole-app';

/**
 * Jest moves the mock below above the imports and accepts outside variables there when their names
 * start with mock. The function is called at picking time, so a test can set its result first.
 */
const mockPick = jest.fn();
jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ assets: mockPick() }),
}));

const server = serverForAll();
afterEach(signOut);

const button = (name: string | RegExp) => screen.getByRole('button', { name });
const write = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
const made = () => server.seen('POST /communities').map(({ body }) => body as { id: string });
const handles = () => [...server.world.chats.values()].map(({ handle }) => handle);

async function begin(name: string) {
  openApp(server);
  await signIn(server, name);
  await waitFor(() => expect(address()).toBe('/chats'));
  goTo('/community/new');
  await screen.findByLabelText('Group name');
}

test('a community whose answer was lost is created once, and opens even if its photo fails', async () => {
  const photo = `${cacheFolder()}photo.jpg`;
  // The picker hands out a file URL while fs is given a plain path, so one address is used in both
  // forms.
  fs.writeFileSync(fileURLToPath(photo), '900x900');
  mockPick.mockReturnValue([{ uri: photo, width: 900, height: 900 }]);
  await begin('ann');
  write('Group name', '  Night walks ');
  // The form tidies what is typed: the request further down carries the title without its outer
  // spaces and the link as nightwalks, without capitals or hyphen.
  write('Public link', 'Night-Walks');
  await screen.findByText('Available');
  fireEvent.press(button('Change photo'));
  await waitFor(() => expect(mockPick).toHaveBeenCalled());

  server.loseAnswer('POST /communities');
  act(() => appStore().useStore.setState({ online: false })); // else it would be retried by itself
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(said()).toBe('No internet connection'));
  // Changing the link and typing it again forces a new check. By now nightwalks is taken by the
  // community from the lost attempt, so the form calls it unavailable, yet creating must still
  // work.
  write('Public link', 'night');
  write('Public link', 'nightwalks');
  await screen.findByText('Unavailable. Try another.');

  server.refuse('POST /media', 400, 'bad_file');
  server.delay('GET /sync', 700);
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(address()).toMatch(/^\/chat\/c_/));
  await waitFor(() => expect(said()).toMatch(/^The community was created, but the photo/));
  // The form is no longer in the stack, so going back from the new chat leads to the tabs.
  expect(screens()).toEqual(['(tabs)', 'chat/[id]']);
  expect(handles().filter((handle) => handle === 'nightwalks')).toHaveLength(1);
  const [first, second] = made();
  // Both requests are equal down to the id, which lets the server recognise the second as a
  // repeat.
  expect(second).toEqual(first);
  expect(first).toMatchObject({ title: 'Night walks', handle: 'nightwalks', visibility: 'public' });
  expect(first).not.toHaveProperty('brand_id');
});

test('a user who leaves while a community is being created isn’t taken to it', async () => {
  await begin('ben');
  write('Group name', 'Early birds');
  fireEvent.press(screen.getByRole('radio', { name: /^Invite only/ }));
  // The request is held at the server. Waiting for its arrival before going back ensures that
  // creation has begun when the user leaves.
  const { arrived, release } = server.hold('POST /communities');
  fireEvent.press(button('Create group'));
  await arrived;
  goBack();
  await waitFor(() => expect(address()).toBe('/chats'));
  release();
  const titles = () =>
    Object.values(appStore().useStore.getState().chats).map(({ title }) => title);
  // The new community has to reach the store before the address is checked, or the check would
  // pass before anything could have moved the user.
  await waitFor(() => expect(titles()).toContain('Early birds'));
  expect(address()).toBe('/chats');
});

test('a name that is corrected after a lost answer renames the same community', async () => {
  await begin('cid');
  write('Group name', 'Nihgt walks');
  write('Public link', 'cidwalks');
  await screen.findByText('Available');
  server.loseAnswer('POST /communities');
  act(() => appStore().useStore.setState({ online: false })); // else it would be retried by itself
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(said()).toBe('No internet connection'));
  write('Group name', 'Night walks');
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(address()).toMatch(/^\/chat\/c_/));
  // Filtering by creator leaves out communities from the other tests. A single title shows that
  // the second attempt renamed the first community and didn't add another.
  const own = [...server.world.chats.values()].filter(({ createdBy }) => createdBy === 'u_cid');
  expect(own.map(({ title }) => title)).toEqual(['Night walks']);
});

test('after a lost answer a public community still needs a link, and one created as private stays private', async () => {
  await begin('dan');
  write('Group name', 'Night walks');
  fireEvent.press(screen.getByRole('radio', { name: /^Invite only/ }));
  server.loseAnswer('POST /communities');
  act(() => appStore().useStore.setState({ online: false })); // else it would be retried by itself
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(said()).toBe('No internet connection'));

  fireEvent.press(screen.getByRole('radio', { name: /^Public/ }));
  // The switch to Public brings back the need for a link, even though a private community already
  // exists from the lost attempt.
  expect(button('Create group')).toBeDisabled();
  write('Public link', 'danwalks');
  await screen.findByText('Available');
  fireEvent.press(button('Create group'));
  await waitFor(() => expect(said()).toMatch(/^An earlier try went through after all/));
  const own = [...server.world.chats.values()].filter(({ createdBy }) => createdBy === 'u_dan');
  // The earlier private attempt wins: it keeps no handle, and the link typed later isn't applied
  // to it.
  expect(own).toMatchObject([{ handle: null, visibility: 'private' }]);
});
