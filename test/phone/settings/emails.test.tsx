/*
 * Follows the removal of extra email addresses when a group was paid for with one of them. The
 * dialog names the groups that would be lost, and the request repeats those names, so the server
 * can tell whether the user agreed to the current list. The test changes the server's data while
 * the app shows older data, once for the groups and once for the address itself.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { pay, settlePayments } from '../../../server/api/payment';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const WORK = 'ann@work.example';
/** The dialog's button, once the dialog names the group. The list's buttons come before it. */
async function remove(group: string) {
  await screen.findByText(group);
  return screen.getAllByRole('button', { name: 'Remove email' }).at(-1)!;
}
const sent = () =>
  server.seen('POST /me/emails/remove').map(({ body }) => (body as { groups: string[] }).groups);

/** Ann has paid for a group with another address of hers. */
function payFor(chatId: string) {
  // The payment is made with the work address and settled for Ann's account before she joins.
  pay(server.world, server.chat(chatId, { title: chatId }), WORK);
  settlePayments(server.world, 'u_ann');
  server.join(chatId, 'ann');
}

test('removing an address names the groups that are lost, and asks again if they change', async () => {
  server.user('ann', { moreEmails: [WORK, 'ann@old.example'] });
  payFor('Traders');
  openApp(server);
  await signIn(server, 'ann');
  await waitFor(() => expect(address()).toBe('/chats'));
  goTo('/settings/emails');

  fireEvent.press(await screen.findByRole('button', { name: `Remove email: ${WORK}` }));
  const agree = await remove('Traders');
  // A second group is paid for while the dialog is open, so the user is about to agree to a list
  // that is out of date.
  payFor('Bakers');
  fireEvent.press(agree);
  await screen.findByText(/^The group list changed/);
  fireEvent.press(await remove('Bakers'));
  await waitFor(() => expect(said()).toBe('Email removed'));
  // The first request names only the group that was shown, and is turned down; the second names
  // both.
  expect(sent()).toEqual([['Traders'], ['Traders', 'Bakers']]);
  // With the address gone, both groups have left the list of chats.
  await waitFor(() => expect(appStore().useStore.getState().chats).toEqual({}));
  expect(screen.queryByText(WORK)).toBeNull();

  server.user('ann', { moreEmails: [] }); // on another device
  fireEvent.press(screen.getByRole('button', { name: 'Remove email: ann@old.example' }));
  await waitFor(() => expect(said()).toBe('This email is no longer linked to your account.'));
  await screen.findByText('Additional addresses (0/5)');
});
