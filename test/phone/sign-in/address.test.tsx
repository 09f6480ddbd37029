/*
 * Drives the email verification form with fake timers, a mocked clipboard and a simulated app
 * state. The form gets its two requests as mock functions, so the test decides when they fail and
 * how long the wait is. One long test follows a single form from a rejected address through a
 * wait, a pasted code and a refused check, so each step builds on the state left before it.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AppState, type AppStateStatus } from 'react-native';
import { ApiError } from '@/lib/api-error';
import { EmailVerification } from '@/ui/sign-in/EmailVerification';

/**
 * Jest lifts the mock above the imports and lets its factory use outer variables only if their
 * names start with "mock". The value is read at each call, so tests can change it midway.
 */
let mockClipboard = '';
jest.mock('expo-clipboard', () => ({ getStringAsync: async () => mockClipboard }));

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const write = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);

const requestCode = jest.fn();
const verifyCode = jest.fn();
const listeners = new Set<(next: AppStateStatus) => void>();
/**
 * The state is set before the listeners hear of it, so code that reads AppState.currentState
 * inside a listener sees the new value.
 */
const appGoes = (next: AppStateStatus) => {
  AppState.currentState = next;
  listeners.forEach((listener) => listener(next));
};

beforeEach(() => {
  jest.useFakeTimers();
  AppState.currentState = 'active';
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
    listeners.add(listener as (next: AppStateStatus) => void);
    return {
      remove: () => listeners.delete(listener as (next: AppStateStatus) => void),
    } as never;
  });
  render(
    <EmailVerification
      title="Add an address"
      subtitle="We mail you a code."
      addressLabel="Address"
      requestCode={requestCode}
      verifyCode={verifyCode}
    />,
  );
});
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

test('waits as long as the server says, then pastes the code that was copied meanwhile', async () => {
  // 190 letters and the 12 characters of the domain make 202, which the form refuses by itself:
  // requestCode has only the two later calls.
  write('Address', `${'a'.repeat(190)}@kelvor.test`);
  press('Send code');
  screen.getByText('Enter a valid email address');

  write('Address', 'ann@work.test');
  requestCode.mockRejectedValueOnce(new ApiError(429, 'wait', '12.2'));
  press('Send code');
  await pass(0);
  // The server's 12.2 seconds are rounded up to 13, so a new request can't come too early.
  expect(screen.getByRole('button', { name: 'Request a new code in 13 s' })).toBeDisabled();
  await pass(13_000);

  // Six digits are already on the clipboard when the code is requested. The field must end up with
  // the later text, not with these.
  mockClipboard = '000000';
  press('Send code');
  expect(requestCode).toHaveBeenCalledTimes(2);
  await pass(200);
  act(() => appGoes('background'));
  // Spaces around the code are dropped and Arabic-Indic digits become 0 to 9.
  mockClipboard = ' ١٢٣٤٥٦ ';
  act(() => appGoes('active'));
  await pass(300);
  expect(screen.getByLabelText('Verification code, 6 digits').props.value).toBe('123456');
  expect(verifyCode).not.toHaveBeenCalled();

  verifyCode.mockRejectedValueOnce(new ApiError(429, 'too_many_attempts'));
  press('Verify code');
  // Pressed while the check is still pending. The single call expected below shows that this
  // starts no second one.
  press('Paste code');
  await pass(0);
  expect(verifyCode.mock.calls).toEqual([['ann@work.test', '123456']]);
  screen.getByText('Too many attempts. Request a new code.');
  screen.getByRole('button', { name: /^Request a new code in/ });
  await pass(60_000);
  screen.getByRole('button', { name: 'Send a new code' });
});
