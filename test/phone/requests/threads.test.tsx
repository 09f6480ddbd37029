/*
 * Drives the private-request screen of the whole app against a local server, as the member Bob who
 * writes a request or the owner Ann who decides on one. Each test makes its own group, opens the
 * app as one user at the group's address, and then compares what the screen says with what the
 * server was sent. A refusal or a special answer has to be set before the press that meets it.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import type { PrivateRequest } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { goTo, openApp, signIn, signOut } from '../whole-app';

// Set before a test runs, so code that asks for the app's state finds it in the foreground.
AppState.currentState = 'active';

const HOUR = 3_600_000;
const CREATE = 'POST /chats/:id/private/requests';
const DECIDE = 'POST /chats/:id/private/requests/:rid';
const REPORT = 'POST /chats/:id/private/requests/:rid/report';

const server = serverForAll();
afterEach(signOut);

let groups = 0;
/** A group whose owner Ann gets private requests. With `change`, the member Bob has written one. */
function aGroup(change?: Partial<PrivateRequest>) {
  // The tests share one server, so the counter keeps them apart: the first call gives runners1 and
  // pr_1, the second runners2 and pr_2.
  groups += 1;
  const chat = `runners${groups}`;
  const id = `pr_${groups}`;
  server.chat(chat, { title: 'Runners', kind: 'group', privateChat: true });
  server.join(chat, 'ann', { role: 'owner' });
  server.join(chat, 'bob');
  const createdAt = Date.now() - 20 * HOUR;
  // An empty change still writes a request, because {} is truthy; only a call without the argument
  // leaves the group without one. The change is spread last, so it can replace the time of 20
  // hours ago.
  if (change) server.writeToTeam(chat, 'bob', 'hello', { id, createdAt, ...change });
  return { chat, id };
}

async function open(name: string, address: string): Promise<void> {
  openApp(server);
  await signIn(server, name);
  goTo(address);
}

/**
 * getByRole throws unless exactly one button matches, so the button must already be on the screen.
 */
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

/**
 * The store's module is required at the call, not at the top of the file; the import in the cast
 * is a type and loads nothing.
 */
const own = () =>
  (
    require('@/lib/private-requests') as typeof import('@/lib/private-requests')
  ).useOwnPrivateRequestsStore.getState();

test('after a decline the text field returns by itself when the wait is over', async () => {
  const { chat, id } = aGroup({ status: 'rejected', decidedAt: Date.now() });
  await open('bob', `/message-request/${chat}`);
  await screen.findByText(/You can ask again from/);
  expect(screen.queryByLabelText('Write a message')).toBeNull();
  // The wait is 12 hours from the decision, not from the request, which is already 20 hours old.
  // Decided 12 hours less 1,000 ms ago, it has one second left.
  server.world.requests.get(id)!.decidedAt = Date.now() - 12 * HOUR + 1_000;
  await act(() => own().refresh());
  // Read without waiting, within that last second: the refresh alone must not end the wait.
  screen.getByText(/You can ask again from/);
  // Nothing is refreshed from here on, so the field can only come back through the screen's own
  // sense of time.
  await screen.findByLabelText('Write a message');
  screen.getByText('Your last request was declined. You can send a new one now.');
});

test('a refused text shows its reason and can be discarded', async () => {
  const { chat } = aGroup();
  server.refuse(CREATE, 429, 'private_request_limit');
  await open('bob', `/message-request/${chat}`);
  fireEvent.changeText(await screen.findByLabelText('Write a message'), ' hello ');
  press('Send message');
  await screen.findByText('You can send up to 5 requests in 24 hours. Try again later.');
  // The spaces around the text are gone in the message. The failed text now lives there, to be
  // retried or discarded, and the field is empty.
  screen.getByLabelText(/^You, hello, .*, Couldn’t send. Tap to retry.$/);
  expect(screen.getByLabelText('Write a message').props.value).toBe('');
  press('Discard message');
  await waitFor(() => expect(screen.queryByText('hello')).toBeNull());
});

test('a text that the team no longer accepts returns to the field', async () => {
  const { chat } = aGroup();
  server.refuse(CREATE, 403, 'private_request_unavailable');
  await open('bob', `/message-request/${chat}`);
  fireEvent.changeText(await screen.findByLabelText('Write a message'), 'hello');
  press('Send message');
  await screen.findByText('You can’t send a request right now.');
  // Here trying again wouldn't help, so the text goes back to the field instead of staying as a
  // failed message.
  expect(screen.getByLabelText('Write a message').props.value).toBe('hello');
});

test('an approval that is answered without a chat shows an error, and the request can still be decided', async () => {
  const { chat, id } = aGroup({});
  await open('ann', `/message-request/${chat}?request=${id}&reviewer=held`);
  await screen.findByText('hello');
  // The answer is valid JSON but has no chat in it, so the app can't take the approval as done.
  server.answerPage(DECIDE, { type: 'application/json', body: '{}' });
  press('Approve');
  await waitFor(() => expect(said()).toBe('Something went wrong. Try again'));
  expect(screen.queryByText('Request declined')).toBeNull();
  // The button has to be enabled again before another decision can be pressed.
  await waitFor(() => expect(screen.getByRole('button', { name: 'Approve' })).toBeEnabled());
  press('Put on hold');
  expect(await screen.findByRole('button', { name: 'On hold' })).toBeDisabled();

  press('More options');
  fireEvent.press(await screen.findByRole('menuitem', { name: 'Report request' }));
  // Details of nothing but spaces are left out: the body below holds the reason alone.
  fireEvent.changeText(await screen.findByLabelText('Details (optional)'), '  ');
  fireEvent.press(screen.getByRole('radio', { name: 'Scam' }));
  press('Submit report');
  await waitFor(() => expect(said()).toMatch(/^We received your report/));
  expect(server.seen(REPORT).map(({ body }) => body)).toEqual([{ reason: 'scam' }]);

  press('More options');
  fireEvent.press(await screen.findByRole('menuitem', { name: 'Decline and block requests' }));
  // The menu item opens a dialog whose button has the same name; the role tells the two apart.
  fireEvent.press(await screen.findByRole('button', { name: 'Decline and block requests' }));
  await screen.findByText('Request declined. The student is blocked from sending new requests.');
  expect(screen.queryByText('hello')).toBeNull();
  // The approval went over the same route earlier, so only the last call is compared.
  expect(server.seen(DECIDE).at(-1)?.body).toEqual({ action: 'reject', block: true });
});
