/*
 * Runs the earnings and wallet screens of the whole app against a local server. Money is booked
 * straight into the server's world, then the user signs in, opens the screen and acts on it. Both
 * tests bring in a failure, a lost answer or an unusable page, and check that the user gets past
 * it.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { cents, dollars } from '@/lib/currency';
import { earn, setKyc } from '../../../server/api/earnings';
import { bookInWallet } from '../../../server/api/wallet';
import { serverForAll } from '../../local-server';
import { forgetNotices, said, untilSaid } from '../notices';
import { goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

const button = (name: string | RegExp) => screen.getByRole('button', { name });

async function open(address: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, 'ann');
  // The screen is opened only after the sign-in, so it loads with an account.
  goTo(address);
}

test('a withdrawal is checked, written as banks do, and requested once even if its answer is lost', async () => {
  server.world.features.payments = true;
  const { id } = server.user('ann');
  const at = server.world.now() - 90 * 86_400_000;
  earn(server.world, { owner: id, chat: 'x', payer: 'y', plan: 'once', amount: cents(20_000), at });
  setKyc(server.world, id, { full_name: '', country: '', payout_method: '', status: 'approved' });
  await open('/earnings');

  fireEvent.press(await screen.findByRole('button', { name: 'Request a withdrawal' }));
  const type = (label: string, text: string) =>
    fireEvent.changeText(screen.getByLabelText(label), text);
  // The form starts with the amount that can be withdrawn. 500 is above it and is turned down with
  // a notice.
  expect((await screen.findByLabelText('Amount in USD')).props.value).toBe('180');
  type('Amount in USD', '500');
  type('Full name as shown on your ID', 'Ann Baker');
  type('Bank name', 'First Bank');
  type('IBAN', 'jo94 cbjo 0010 0000');
  type('SWIFT code', 'cbjojoax');
  fireEvent.press(button('Request withdrawal'));
  expect(said()).toBe('The amount exceeds your available balance.');

  // Arabic digits for 50. The fee of $3.00 leaves $47.00.
  type('Amount in USD', '٥٠');
  screen.getByText('You receive $47.00 (fee $3.00)');
  // `said` keeps returning a notice that has ended, so the old one has to be cleared before
  // waiting for the next.
  act(forgetNotices); // the notice has ended
  server.loseAnswer('POST /earnings/payout');
  // Starts listening before the press, because this notice is soon replaced and a later look could
  // miss it.
  const isChecked = untilSaid(/^No answer yet/);
  fireEvent.press(button('Request withdrawal'));
  // A second press while the first request is under way. The server must still see only one.
  fireEvent.press(button('Request withdrawal'));
  await isChecked;
  await waitFor(() => expect(said()).toMatch(/^We received your withdrawal request/));
  const request = {
    amount: 50,
    method: 'bank',
    details: 'Name: Ann Baker\nBank: First Bank\nIBAN: JO94CBJO00100000\nSWIFT: CBJOJOAX',
  };
  // The IBAN typed in small letters with spaces is sent in capitals without them, and ٥٠ arrives
  // as the number 50.
  expect(server.seen('POST /earnings/payout').map(({ body }) => body)).toEqual([request]);
  await screen.findByText('Transfer in progress');
  expect(button('Request a withdrawal')).toBeDisabled();
});

test('a wallet shows even tiny payments, and can be loaded again after a failure', async () => {
  const { id } = server.user('ann');
  const book = (kind: string, amount: number, note?: string) =>
    bookInWallet(server.world, id, { kind, amount: dollars(amount), note });
  // Forty payments of 0.004 make 0.16. Rounded to cents one by one they would each read as zero,
  // so the rows show four decimals.
  for (let i = 0; i < 40; i += 1) book('reply', -0.004);
  // Valid JSON without the expected fields, which the screen must treat as a failed load.
  server.answerPage('GET /wallet', { type: 'application/json', body: '{}' });
  await open('/wallet');
  await screen.findByText('…');
  fireEvent.press(await screen.findByRole('button', { name: 'Try again' }));
  await screen.findByText('-$0.16');
  expect(screen.getAllByText('-$0.0040')).toHaveLength(40);
});
