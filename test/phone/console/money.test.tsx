/*
 * Tests the staff page where withdrawal requests are decided, with earnings and requests put on
 * the local server beforehand. A decision opens a sheet with an optional note, and its effect is
 * read both from the page and from the owners' balances on the server. The list is refused twice:
 * on the first load, when there is nothing to show, and later, when the rows already loaded have
 * to stay.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { cents } from '@/lib/currency';
import { useToast } from '@/lib/toast';
import { earn, earningsBalance, requestPayout, setKyc } from '../../../server/api/earnings';
import { serverForAll } from '../../local-server';
import { findRow, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const DAY = 86_400_000;
const button = (name: string | RegExp) => screen.findByRole('button', { name });
const leaveSheet = async () => {
  // requestClose is the event a Modal gets from Android's back button. Waiting for the note field
  // to go keeps the next lookup from finding the sheet that is closing.
  fireEvent(screen.UNSAFE_getAllByType(Modal).at(-1)!, 'requestClose');
  await waitFor(() => expect(screen.queryByLabelText('Note (optional)')).toBeNull());
};
const notice = () => useToast.getState().notice?.text;

async function open(user: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, user);
  const { router } = require('@/lib/navigation') as typeof import('@/lib/navigation');
  act(() => router.push('/admin/money' as never));
}

/** An owner who has earned 180 dollars and wants 50 of them. */
function wantsMoney(name: string): string {
  const { id } = server.user(name);
  const at = server.world.now() - 90 * DAY;
  // Of the 20,000 cents paid, 18,000 become the owner's, a tenth less. The request below takes
  // 5,000 of them, which leaves 13,000 available.
  earn(server.world, { owner: id, chat: 'x', payer: 'y', plan: 'once', amount: cents(20_000), at });
  setKyc(server.world, id, { full_name: name, country: '', payout_method: '', status: 'approved' });
  const asked = { amount: cents(5000), method: 'bank', details: `IBAN of ${name}` };
  return requestPayout(server.world, id, asked).id;
}

test('who isn’t platform staff sees nothing of it and asks for nothing', async () => {
  await open('bob');
  await screen.findByText('This page is for platform admins only');
  expect(server.seen('GET /admin/payouts')).toEqual([]);
});

test('a withdrawal is decided with a note of its own, and its owner has the money back', async () => {
  server.world.accounts.get(server.user('staff').id)!.platformAdmin = true;
  wantsMoney('ann');
  wantsMoney('cid');
  server.refuse('GET /admin/payouts', 500, 'server_error');
  await open('staff');
  fireEvent.press(await button('Try again'));
  expect(screen.queryByText('No withdrawal requests')).toBeNull();

  fireEvent.press(await findRow(/^Reject and return funds to balance: Cid/));
  fireEvent.changeText(await screen.findByLabelText('Note (optional)'), ' Wrong bank ');
  await leaveSheet();
  fireEvent.press(await findRow(/^Reject and return funds to balance: Ann/));
  expect((await screen.findByLabelText('Note (optional)')).props.value).toBe('');
  await leaveSheet();

  fireEvent.press(await findRow(/^Reject and return funds to balance: Cid/));
  // Cid's draft has outlived the closing of its sheet and the opening of Ann's, spaces included.
  // They are cut only in the saved note.
  expect((await screen.findByLabelText('Note (optional)')).props.value).toBe(' Wrong bank ');
  fireEvent.press(await button('Confirm'));
  await waitFor(() => expect(notice()).toBe('Done'));
  await screen.findByText('Note: Wrong bank');
  // The rejection gives cid the 5,000 back, 13,000 + 5,000 = 18,000, while ann's stay reserved
  // because her request is still undecided.
  expect(earningsBalance(server.world, server.user('cid').id).available).toBe(18_000);
  expect(earningsBalance(server.world, server.user('ann').id).available).toBe(13_000);

  server.refuse('GET /admin/payouts', 500, 'server_error');
  fireEvent.press(await findRow(/^Confirm transfer completed: Ann/));
  fireEvent.press(await button('Confirm'));
  await waitFor(() => expect(notice()).toBe('Something went wrong. Try again'));
  screen.getByText('Note: Wrong bank');
});
