/*
 * Takes the linking of devices through the app's screens: entering a code, approving or rejecting
 * a request, and asking for a change. The local server plays the other device and can refuse calls
 * or lose answers, and the tests check that the app reports what really happened there. The proof
 * of the network is mocked, so its calls can be counted. The tests share one server and one mock,
 * so counts are taken relative to an earlier point or after a reset.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { askForLink } from '../../../server/api/device-link';
import { serverForAll } from '../../local-server';
import { lastNotice, said } from '../notices';
import { goTo, isAt, signOut, visit } from '../whole-app';

const mockProve = jest.fn(async () => 'proof');
jest.mock('@/platform/local-network', () => ({
  // Wrapped in a function because Jest moves the mock above mockProve, which has no value yet when
  // the module is first loaded.
  networkProof: () => mockProve,
  mayUseNetwork: async () => true,
}));

const server = serverForAll();
beforeAll(() => {
  server.world.features.device_linking = true;
});
afterEach(signOut);

/**
 * Waits for the button to appear, so a press may directly follow a change of screen.
 */
const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
/**
 * The bodies of decisions on whatever link, oldest first. The calls of earlier tests may be among
 * them, so tests look at the last one or at the growth.
 */
const sent = () => server.seen('POST /me/device-links/:id').map(({ body }) => body);

test('a computer is linked by its code, and unlinked once staff approve a change', async () => {
  server.askForLink('ann', 'desktop', { code: 'ABCD-EFGH', label: 'Old laptop' });
  await visit(server, 'ann', '/settings/linked-devices');
  await press('Link a device');
  const field = await screen.findByLabelText('Link code');
  // One character short of a full code, so it can't be sent yet.
  fireEvent.changeText(field, 'abcd-efg');
  expect(screen.getByRole('button', { name: 'Link a device' })).toBeDisabled();
  fireEvent.changeText(field, 'abcd-efgx');
  // This code has the full length but a wrong last letter. It is sent from the keyboard, and the
  // server is the one to turn it down.
  fireEvent(field, 'submitEditing');
  await screen.findByText('The link code is invalid, expired, or already used.');
  fireEvent.changeText(field, 'abcd-efgh');
  // The field turns what is typed into capitals itself.
  expect(field.props.value).toBe('ABCD-EFGH');
  await press('Link a device');

  await screen.findByText('Old laptop');
  screen.getByText('Madrid, Spain');
  await press('Approve');
  await isAt('/settings/linked-devices');
  await waitFor(() => expect(said()).toBe('Device linked.'));
  // An approval carries the proof as its signature; a rejection, further below, goes without one.
  expect(sent().at(-1)).toEqual({ decision: 'approve', signature: 'proof' });

  await press('Request a device change: Computer');
  fireEvent.changeText(screen.getByLabelText('Reason for the change'), '  ');
  expect(screen.getByRole('button', { name: 'Submit request' })).toBeDisabled();
  fireEvent.changeText(screen.getByLabelText('Reason for the change'), ' It broke ');
  await press('Submit request');
  await screen.findByText('Change request under review');
  // The reason is sent without its surrounding spaces, and a blank one couldn't be sent at all.
  expect(server.seen('POST /me/device-changes')[0]!.body).toEqual({
    device_class: 'desktop',
    reason: 'It broke',
  });

  // A staff member approves the change by direct calls to the server, past the app, so the app can
  // learn of it only from the server.
  server.user('ida', { platformAdmin: true });
  const headers = {
    authorization: `Bearer ${server.signIn('ida')}`,
    'x-lang': 'en',
    'x-app-cap': 'support, private',
  };
  const changes = `${server.api}/admin/device-changes`;
  const { requests } = await (await fetch(changes, { headers })).json();
  const body = JSON.stringify({ decision: 'approve' });
  await fetch(`${changes}/${requests[0].id}`, {
    method: 'POST',
    headers: { ...headers, 'content-type': 'application/json' },
    body,
  });
  // The list reloads by itself.
  const empty = () => screen.getAllByText('No device linked').length;
  // The computer's entry has joined the two that had no device from the start.
  await waitFor(() => expect(empty()).toBe(3));
});

test('the network proof is made once, and again after a refusal that it may have caused', async () => {
  const { id } = server.askForLink('ben');
  await visit(server, 'ben', `/device-link/${id}`);
  // Presses Approve against one refusal and checks the total of proofs made so far. It first waits
  // for the new call to be counted, because the text of an earlier refusal may still be on the
  // screen.
  const refused = async (status: number, code: string, told: RegExp, proofs: number) => {
    server.refuse('POST /me/device-links/:id', status, code);
    const before = sent().length;
    await press('Approve');
    await waitFor(() => expect(sent()).toHaveLength(before + 1));
    await screen.findByText(told);
    expect(mockProve).toHaveBeenCalledTimes(proofs);
  };
  await screen.findByText('Windows 11');
  // Earlier approvals have used the mock too; from here the count starts at zero.
  mockProve.mockClear();
  await refused(500, 'server_error', /^We can’t tell/, 1);
  // The proof made for the first press is used again, so a server error doesn't discard it and the
  // count stays at 1. This refusal does discard it, so the next press makes the second.
  await refused(409, 'device_fixed', /^A device of this type is already/, 1);
  await refused(500, 'server_error', /^We can’t tell/, 2);
  await press('Reject');
  await isAt('/settings/linked-devices');
  expect(sent().at(-1)).toEqual({ decision: 'reject' });
  expect(mockProve).toHaveBeenCalledTimes(2);
});

test('a device counts as linked when the answer to its approval was lost', async () => {
  const { id } = server.askForLink('dan', 'tv', { label: 'Den' });
  await visit(server, 'dan', `/device-link/${id}`);
  // The approval takes effect on the server, but the app isn't told; it must look up the outcome
  // before it reports one.
  server.loseAnswer('POST /me/device-links/:id');
  await press('Approve');
  await isAt('/settings/linked-devices');
  await waitFor(() => expect(said()).toBe('Device linked.'));
});

test('rejecting a device that was approved elsewhere isn’t reported as a rejection', async () => {
  const link = server.askForLink('gus', 'tv', { label: 'Den' });
  await visit(server, 'gus', `/device-link/${link.id}`);
  await screen.findByText('Den');
  // Changes the server's own link object in place, as if another device had approved it while this
  // screen still offers both choices.
  Object.assign(link, { decision: 'approve', linkedAt: 1 });
  await press('Reject');
  await screen.findByText('This link request has expired or was already used.');
});

test('a link code isn’t sent again when its answer was lost', async () => {
  askForLink(server.world, null, 'tv', { code: 'WXYZ-1234', label: 'Loft' });
  await visit(server, 'fay', '/device-link/enter');
  // Emptied in place, so that the count at the end covers only this test.
  server.calls.length = 0;
  server.loseAnswer('POST /me/device-link-code');
  fireEvent.changeText(await screen.findByLabelText('Link code'), 'wxyz-1234');
  await press('Link a device');
  await screen.findByText('Loft');
  // The code was used up by the first call, so sending it again would be answered as already used.
  expect(server.seen('POST /me/device-link-code')).toHaveLength(1);
});

test('a request to change a device counts when its answer was lost', async () => {
  // The device starts out linked, since only a linked one can be the subject of a change.
  server.askForLink('eve', 'tv', { decision: 'approve', linkedAt: 1 });
  await visit(server, 'eve', '/settings/linked-devices');
  await press('Request a device change: TV');
  fireEvent.changeText(screen.getByLabelText('Reason for the change'), 'Sold');
  server.loseAnswer('POST /me/device-changes');
  await press('Submit request');
  await screen.findByText('Change request under review');
  // No notice at all is fine as well; only an error would be wrong here.
  expect(lastNotice()?.kind).not.toBe('err');
});

test('link requests that can’t be reloaded lose their actions, and an invalid id isn’t requested', async () => {
  server.askForLink('cal', 'tv', { label: 'Den' });
  await visit(server, 'cal', '/settings/linked-devices');
  await screen.findByRole('button', { name: /Den/ });
  // The refusal lasts until lift is called, so the list's own reloads keep failing.
  const lift = server.refuse('GET /me/device-links', 500, 'server_error', { times: Infinity });
  const nothing = 'Something went wrong. Try again';
  await screen.findByText(nothing);
  // Without a fresh list the app can't know whether the request still stands, so it must not offer
  // to approve it.
  expect(screen.queryByRole('button', { name: /^Approve/ })).toBeNull();
  lift();
  await screen.findByRole('button', { name: /^Approve/ });

  // Marks where this test's calls begin. Other calls may still be made after it, so only those
  // that name the short id count.
  const before = server.calls.length;
  goTo('/device-link/dl_short');
  await screen.findByText('This link request has expired or was already used.');
  const asked = server.calls.slice(before).map(({ path }) => path);
  expect(asked.filter((path) => path.includes('dl_short'))).toEqual([]);
});
