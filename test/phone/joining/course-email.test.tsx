/*
 * Drives the form that adds a course registration email, from typing the address to the result of
 * its code. The form ends through one of two callbacks: onMember when the chat has opened to the
 * user, onDone when the user closes a result. Each test starts signed in as ann, with fresh mocks
 * and the server's address set before the form's module is loaded.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { BRAND } from '@/lib/brand';
import type { AddCourseEmailProps } from '@/ui/joining/AddCourseEmail';
import { serverForAll } from '../../local-server';
import { appStore, signIn, signOut } from '../whole-app';

const server = serverForAll();
const onDone = jest.fn();
const onMember = jest.fn();

beforeEach(async () => {
  jest.clearAllMocks();
  BRAND.api = server.api;
  await signIn(server, 'ann');
});
afterEach(signOut);

/** Loaded once the app knows its server. */
function open(props: Partial<AddCourseEmailProps>) {
  const { AddCourseEmail } =
    require('@/ui/joining/AddCourseEmail') as typeof import('@/ui/joining/AddCourseEmail');
  render(<AddCourseEmail onDone={onDone} onMember={onMember} {...props} />);
}

/** Adds an address, and proves with a code that it is the user's. */
async function addAddress(address: string) {
  fireEvent.changeText(screen.getByLabelText('Course registration email'), address);
  fireEvent.press(screen.getByRole('button', { name: 'Send code' }));
  fireEvent.changeText(await screen.findByLabelText('Verification code, 6 digits'), '123456');
}

test('adding an address that has paid for the community opens it', async () => {
  server.chat('course', { accessMode: 'subscribers' });
  server.pay('course', 'paid@kelvor.test');
  open({ chatId: 'course' });
  // The space and the capital differ from the paid address on purpose; it must still be
  // recognised.
  await addAddress(' Paid@Kelvor.test');
  await waitFor(() => expect(onMember).toHaveBeenCalledTimes(1));
  expect(appStore().useStore.getState().chats['course']?.role).toBe('member');
  expect(onDone).not.toHaveBeenCalled();
});

// The last column is the number shown under 'Groups joined', or null where that line must be
// absent. An answer of 0 shows no line, and neither does a null, which stands for a link that
// isn't finished.
test.each([
  ['course', { member: false, joined: 2 }, /We found no enrollment for this group/, 2],
  ['course', { member: false, joined: null }, /Finishing the email link/, null],
  [undefined, { member: false, joined: 0 }, /We found no new groups/, null],
  [undefined, { member: false, joined: 1 }, 'Email added', 1],
])(
  'for the chat %s, the answer %j shows its own result',
  async (chatId, answer, heading, count) => {
    // A new address for each case, as they all share one server and one user.
    const address = `${Math.random()}@kelvor.test`;
    const body = JSON.stringify(answer);
    // Only the answer to the code is made up; the request that sends the code is still handled by
    // the local server.
    server.answerPage('POST /me/emails/verify', { type: 'application/json', body });
    open({ chatId });
    await addAddress(address);
    await screen.findByText(heading);
    expect(screen.queryByText(/Groups joined/)?.props.children ?? null).toBe(
      count && `Groups joined: ${count}`,
    );
    fireEvent.press(screen.getByRole('button', { name: 'Done' }));
    expect(onDone).toHaveBeenCalledTimes(1);
    expect(onMember).not.toHaveBeenCalled();
  },
);

test('an address counts as added when the answer to its code was lost', async () => {
  open({});
  server.loseAnswer('POST /me/emails'); // no second code is sent so soon
  // The server has verified the address by now, but the app can't find out, because its look at
  // the list of addresses is lost too. Entering the same code again then succeeds.
  server.loseAnswer('POST /me/emails/verify');
  server.loseRequest('GET /me/emails'); // still offline
  await addAddress('late@kelvor.test');
  await screen.findByText('No internet connection');
  fireEvent.changeText(screen.getByLabelText('Verification code, 6 digits'), '123456');
  await screen.findByText(/^Code verified\./);
});
