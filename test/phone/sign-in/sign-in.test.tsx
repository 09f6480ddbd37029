/*
 * Runs the whole app against a local server and signs in by email code, Google and Apple, up to
 * the profile page or the chats. The two providers' native modules and the clipboard are mocked,
 * while the app's own requests go to the server, which can hold, refuse or lose an answer. The
 * server is shared by the tests of this file, so they use different email addresses, and each test
 * ends with a sign-out that lets the next one start at the welcome screen.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Platform } from 'react-native';
import { serverForAll } from '../../local-server';
import { lastNotice, said } from '../notices';
import { appStore, isAt, openApp, signOut } from '../whole-app';

process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID = 'web';
process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID = 'ios';
/**
 * signOut rejects each time, so whatever calls it has to go on after the failure.
 */
const mockGoogle = {
  configure: jest.fn(),
  hasPlayServices: jest.fn(async () => true),
  signOut: jest.fn(() => Promise.reject(new Error('nobody was signed in'))),
  signIn: jest.fn(),
};
jest.mock('@react-native-google-signin/google-signin', () => ({ GoogleSignin: mockGoogle }));

const mockApple = { isAvailableAsync: jest.fn(async () => true), signInAsync: jest.fn() };
jest.mock('expo-apple-authentication', () => ({
  ...jest.requireActual('expo-apple-authentication'),
  // Wrapped in functions so that mockApple is read at the call. The factory itself may run before
  // that constant has its value.
  isAvailableAsync: () => mockApple.isAvailableAsync(),
  signInAsync: () => mockApple.signInAsync(),
  AppleAuthenticationButton: ({ onPress }: { onPress: () => void }) => {
    const { Pressable } = require('react-native') as typeof import('react-native');
    return <Pressable testID="apple" onPress={onPress} />;
  },
}));

let mockClipboard = '';
jest.mock('expo-clipboard', () => ({ getStringAsync: async () => mockClipboard }));

const server = serverForAll();

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const codeField = () => screen.findByLabelText('Verification code, 6 digits');
const write = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);

afterEach(signOut);

/**
 * Needs a signed-out app, since it expects to land on the welcome screen, and returns the empty
 * code field.
 */
const askForCode = async (email: string) => {
  openApp(server);
  await isAt('/welcome');
  press('Continue with email');
  await isAt('/email');
  write("What's your email address?", email);
  press('Send code');
  return codeField();
};

test('a new user gets from the welcome screen to the chats', async () => {
  server.user('ann');
  // The address is trimmed and put in lower case before it is shown and used.
  const field = await askForCode('  Layla@Kelvor.test ');
  screen.getByText(/layla@kelvor.test/);

  // The sixth digit submits the code without a press. A wrong code empties the field, so the next
  // one can be typed at once.
  fireEvent.changeText(field, '111111');
  await screen.findByText('The code is incorrect');
  expect((await codeField()).props.value).toBe('');
  // A sentence that contains six digits is not taken for a code. The user is told what to copy,
  // and nothing is filled in.
  mockClipboard = 'Your code is 123 456.';
  press('Paste code');
  await screen.findByText(/Copy the 6-digit verification code/);
  fireEvent.changeText(await codeField(), '١٢٣٤٥٦');

  await isAt('/profile');
  write('Your name', 'Layla');
  write('Username', 'Ann-User');
  // Waits until the first name has been checked, so that the next one is typed after a finished
  // pause and not merged with it.
  await waitFor(() => expect(server.seen('GET /username-check')).toHaveLength(1));
  write('Username', 'Ann_User');
  await screen.findByText('Unavailable. Try another.');
  expect(screen.getByRole('button', { name: 'Get started' })).toBeDisabled();
  // The space is dropped and the letters become small: the account ends up with "layla7".
  write('Username', 'Layla 7');
  await screen.findByText('Available');
  // The first request takes effect, but its answer is lost, and the repeat is told that the name
  // is taken. One press must still lead to the chats, because the name is the user's own.
  server.loseAnswer('PATCH /me');
  server.refuse('PATCH /me', 409, 'username_taken'); // by the user's own first try
  press('Get started');
  await isAt('/chats');
  expect(appStore().useStore.getState().me).toMatchObject({ name: 'Layla', username: 'layla7' });
});

test('the profile page shows what the account already has, however late that arrives', async () => {
  // Without a name the account still has to pass the profile page, although it already has a
  // username.
  server.user('carl').name = '';
  const held = server.hold('GET /me');
  fireEvent.changeText(await askForCode('carl@kelvor.test'), '123456');
  await isAt('/profile');
  write('Your name', 'Carl');
  // The button stays disabled until the account has arrived. The name typed meanwhile must survive
  // the arrival, as the last request of this test shows.
  expect(screen.getByRole('button', { name: 'Get started' })).toBeDisabled();
  held.release();
  const username = await screen.findByDisplayValue('carl_user');
  expect(username.props.editable).toBe(false);
  server.refuse('PATCH /me', 400, 'bad_name');
  press('Get started');
  await screen.findByText('The name is too short');
  press('Get started');
  await isAt('/chats');
  expect(server.seen('PATCH /me').at(-1)?.body).toEqual({ name: 'Carl', username: 'carl_user' });
});

test('going back to the email page and on again sends no second email', async () => {
  await askForCode('dora@kelvor.test');
  press('Change email address');
  press('Send code');
  expect(await codeField()).toBeEnabled();
  expect(server.mistakes).toEqual([]);
});

test('Google signs in, or shows an error', async () => {
  openApp(server);
  await isAt('/welcome');
  // Serves only the attempts that stay on the welcome page, because it waits for the buttons to be
  // enabled again. The successful attempt below leaves the page and is therefore written out.
  const google = async (answer: Promise<unknown>) => {
    mockGoogle.signIn.mockReturnValueOnce(answer);
    press('Continue with Google');
    expect(screen.getByRole('button', { name: 'Continue with email' })).toBeDisabled();
    await waitFor(() =>
      expect(screen.getByRole('button', { name: 'Continue with email' })).toBeEnabled(),
    );
  };
  const chosen = { type: 'success', data: { idToken: 'test:gina@kelvor.test' } };

  await google(Promise.resolve({ type: 'cancelled', data: null }));
  // Closing Google's dialog is the user's choice, so no notice appears.
  expect(lastNotice()).toBeNull();
  await google(Promise.reject(new Error('DEVELOPER_ERROR')));
  screen.getByText('Couldn’t sign in with Google. Try again or sign in with email.');
  server.refuse('POST /auth/google', 403, 'device_locked', { detail: Date.now() });
  await google(Promise.resolve(chosen));
  screen.getByText(/active on another device/);

  mockGoogle.signIn.mockResolvedValueOnce(chosen);
  press('Continue with Google');
  await isAt('/profile');
  // Four attempts were made, but the library is set up only once.
  expect(mockGoogle.configure).toHaveBeenCalledTimes(1);
});

test('Apple signs in on its own devices, with the name that it provides', async () => {
  openApp(server);
  await isAt('/welcome');
  await waitFor(() => expect(!!screen.queryByTestId('apple')).toBe(Platform.OS === 'ios'));
  const button = screen.queryByTestId('apple');
  // On other platforms the missing button is all there is to check.
  if (!button) return;
  mockApple.signInAsync.mockRejectedValueOnce(
    Object.assign(new Error('no'), { code: 'ERR_REQUEST_CANCELED' }),
  );
  await act(async () => fireEvent.press(button));
  expect(said() ?? '').not.toMatch(/Apple/);
  // The missing family name must not leave a trace: the field shows "Ivy" alone.
  mockApple.signInAsync.mockResolvedValueOnce({
    identityToken: 'test:ivy@kelvor.test',
    fullName: { givenName: 'Ivy', familyName: null },
  });
  await act(async () => fireEvent.press(button));
  await isAt('/profile');
  await screen.findByDisplayValue('Ivy');
});
