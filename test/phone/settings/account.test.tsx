/*
 * Checks that the profile and privacy screens follow what the server has done, even when its
 * answer is a refusal, comes late or is lost. Each test signs in as a user of its own, so a
 * changed name or a deleted account doesn't reach the next test. The fault is set just before the
 * press that meets it, and the result is then awaited in a notice, the store or the address.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useToast } from '@/lib/toast';
import { serverForAll } from '../../local-server';
import { forgetNotices, said } from '../notices';
import { address, appStore, goTo, isAt, signOut, visit } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
const me = () => appStore().useStore.getState().me;

test('a profile is saved without surrounding spaces, and the screen closes', async () => {
  await visit(server, 'ann', '/settings/profile');
  const name = await screen.findByLabelText('Name');
  fireEvent.changeText(name, ' A ');
  // Three characters, but only one without the spaces, which is too short to save.
  expect(screen.getByRole('button', { name: 'Save' })).toBeDisabled();
  fireEvent.changeText(name, ' Anna ');
  fireEvent.changeText(screen.getByLabelText('Bio'), ' walks ');
  // The refusal holds for one call: the first press on Save meets it, the second gets through.
  server.refuse('PATCH /me', 400, 'bad_name');
  press('Save');
  await waitFor(() => expect(said()).toBe('The name is too short'));
  // A refused save leaves the field as it was typed, spaces included, and the screen open.
  expect(screen.getByLabelText('Name').props.value).toBe(' Anna ');
  press('Save');
  await isAt('/chats');
  expect(me()).toMatchObject({ name: 'Anna', bio: 'walks' });
});

test('a user who leaves while the profile is being saved stays where they are', async () => {
  await visit(server, 'ben', '/settings/profile');
  fireEvent.changeText(await screen.findByLabelText('Name'), 'Benjamin');
  const { arrived, release } = server.hold('PATCH /me');
  press('Save');
  // The save must have reached the server before the user leaves; otherwise the test wouldn't
  // cover a save under way.
  await arrived;
  goTo('/settings/language');
  await isAt('/settings/language');
  release();
  // The address is checked only after the answer has reached the store, since that is when the
  // screen would close itself.
  await waitFor(() => expect(me()?.name).toBe('Benjamin'));
  expect(address()).toBe('/settings/language');
});

test('the switch for search shows what the server has accepted', async () => {
  await visit(server, 'cal', '/settings/privacy');
  const row = await screen.findByRole('switch', { name: /^Appear in search/ });
  expect(row).toBeChecked();
  server.refuse('PUT /me/privacy', 403, 'forbidden');
  fireEvent.press(row);
  await waitFor(() => expect(said()).toBe('You don’t have permission to do this'));
  expect(row).toBeChecked();
  // The server makes the change but its answer doesn't arrive, so the app has to find out by other
  // means that the switch is off.
  server.loseAnswer('PUT /me/privacy');
  fireEvent.press(row);
  await waitFor(() => expect(row).not.toBeChecked());
  expect(server.user('cal').discoverable).toBe(false);
});

test('an account counts as deleted only when the server has done it', async () => {
  await visit(server, 'dan', '/settings/privacy');
  await screen.findByText('Delete account');
  const asked = () => server.seen('DELETE /me').length;
  const deletePermanently = async () => {
    const before = asked();
    press('Delete account');
    // A dialog that follows another at once takes no press for a moment.
    await waitFor(() => {
      // The press is repeated until the request is counted. The dialog may be gone by then, so its
      // absence must not throw; a second request would fail the exact count.
      const agree = screen.queryByRole('button', { name: 'Delete permanently' });
      if (agree) fireEvent.press(agree);
      expect(asked()).toBe(before + 1);
    });
  };
  server.refuse('DELETE /me', 403, 'owner_cannot_leave');
  await deletePermanently();
  await waitFor(() => expect(said()).toMatch(/owner/));
  expect(appStore().useStore.getState().authed).toBe(true);
  // Without this the notice about the owner could still be there at the last check, which expects
  // none.
  forgetNotices();
  server.loseAnswer('DELETE /me');
  await deletePermanently();
  await isAt('/welcome');
  await screen.findByText('Account deleted');
  await act(() => new Promise((resolve) => setTimeout(resolve, 700))); // time for a look-up
  expect(useToast.getState().notice).toBeNull();
});
