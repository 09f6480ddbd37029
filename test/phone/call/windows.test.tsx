/*
 * Checks that an incoming call, which takes over the screen for a moment, doesn't cost the user
 * what was typed before. Each test opens a page as bob, fills in part of a form, lets ann's call
 * come and be rejected, and then reads the form again. All of them share one server and one direct
 * chat, which is made ready before each test.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { serverForAll } from '../../local-server';
import { isAt, signOut, visit } from '../whole-app';

const server = serverForAll();
afterEach(signOut);
beforeEach(() => {
  // The tests ring in the same chat on the same server, so calls left from the test before are
  // dropped first.
  server.world.calls.clear();
  for (const name of ['ann', 'bob']) server.join('dm', name);
  server.chat('dm', { kind: 'dm', title: 'Ann' });
});

const press = async (name: string) =>
  fireEvent.press(await screen.findByRole('button', { name, disabled: false }));

/** Ann calls bob, who rejects it. */
async function interrupt(place: string) {
  // Bob must be connected before ann rings, or the call would not show.
  await waitFor(() => expect(server.world.hub.isOpen('u_bob')).toBe(true));
  server.ring('dm', 'ann');
  await screen.findByRole('button', { name: 'Answer' });
  // A native modal lies above the app's own screens, so one still visible would cover the buttons
  // of the call.
  expect(screen.UNSAFE_queryAllByType(Modal).filter(({ props }) => props.visible)).toEqual([]);
  await press('Reject');
  await isAt(place);
}

test('a call keeps the text typed in a sheet', async () => {
  await visit(server, 'bob', '/settings/folders');
  await press('New folder');
  fireEvent.changeText(await screen.findByLabelText('Folder name'), 'Family');
  await interrupt('/settings/folders');
  expect((await screen.findByLabelText('Folder name')).props.value).toBe('Family');
});

test('a call keeps an address being added, and its half-typed code', async () => {
  server.chat('club', { title: 'Rowing club', kind: 'community', accessMode: 'subscribers' });
  await visit(server, 'bob', '/group/club');
  await press('Did you register with another email?');
  fireEvent.changeText(
    await screen.findByLabelText('Course registration email'),
    'bob@club.example',
  );
  await press('Send code');
  fireEvent.changeText(await screen.findByLabelText('Verification code, 6 digits'), '123');
  await interrupt('/group/club');
  const code = await screen.findByLabelText('Verification code, 6 digits');
  expect(code.props.value).toBe('123');
  // Going through with the real code shows that more than the text has survived: the form still
  // knows which address it is for.
  fireEvent.changeText(code, server.codeFor('bob@club.example')!);
  await screen.findByRole('button', { name: 'Done' });
});
