/*
 * Walks through the verification of outside accounts in the whole app: as a condition for joining
 * a community, and on the page of a single platform. Each test prepares chats, requirements and
 * accounts directly in the server's world, then enters through visit and acts on the screen.
 * Checks depend on the server's clock, which tests move forward with server.later, while held
 * answers let a user leave a page in the middle of a request.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState, Linking } from 'react-native';
import { addVerified, platformsOf, requireAccounts } from '../../../server/api/verification';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, goBack, goTo, isAt, screens, signOut, visit } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
/**
 * Counts requests and not memberships, so that an attempt to join shows up even if it changes
 * nothing.
 */
const joins = (id: string) => server.seen(`POST /chats/${id}/join`).length;

const community = (id: string) =>
  server.chat(id, { kind: 'community', visibility: 'public', title: id });

test('verifying the required account leads into the community’s chat', async () => {
  community('makers');
  // Either account is enough here, as no "all" is passed. Ann's 900 subscribers miss the 1500,
  // which leaves the website as her way in.
  requireAccounts(server.world, 'makers', [
    { provider_id: 'website', min_metric: 0 },
    { provider_id: 'youtube', min_metric: 1500 },
  ]);
  const { id } = server.user('ann');
  addVerified(server.world, id, { provider_id: 'youtube', handle: '@ann', metric: 900 });
  await visit(server, 'ann', '/group/makers');
  await press('Join');
  await isAt('/verify?chat=makers');
  await screen.findByText('Meet any one requirement to join the community');
  screen.getByText('At least \u200e1.5K subscribers, you have \u200e900');
  screen.getByText('@ann · \u200e900 subscribers');

  // A requirement with a minimum of 0 asks for no number, so its row just says that a verified
  // account is needed.
  await press('Verified account');
  await isAt('/verify/website');
  expect(await screen.findByRole('button', { name: 'Get code' })).toBeDisabled();
  fireEvent.changeText(screen.getByLabelText('Website domain'), 'ann.example');
  await press('Get code');
  await press('Verify');
  await waitFor(() => expect(said()).toMatch(/^We couldn’t find the code/));
  // The first check found no code. A minute later on the server the same press succeeds, so a
  // failed check doesn't end the attempt.
  server.later(60_000);
  await press('Verify');
  await screen.findByText('Your account is verified');
  // Screens below the front one stay mounted with their own Back buttons, and the last one found
  // belongs to the screen in front.
  fireEvent.press(screen.getAllByRole('button', { name: 'Back' }).at(-1)!);
  await isAt('/chat/makers');
  // The verification pages and the group page are gone from the stack, so going back from the chat
  // leads to the tabs.
  expect(screens()).toEqual(['(tabs)', 'chat/[id]']);
});

test('unlinking an account doesn’t move a user who has left the page', async () => {
  community('guild');
  requireAccounts(server.world, 'guild', [{ provider_id: 'website', min_metric: 0 }], 'all');
  const { id } = server.user('ben');
  addVerified(server.world, id, { provider_id: 'youtube', handle: '@ben', metric: 5 });
  await visit(server, 'ben', '/verify?chat=guild');
  await screen.findByText('Requirement for joining the community');
  // Holding the answer leaves time to open another screen between the request and its result.
  const held = server.hold('DELETE /verify/accounts/:id');
  await press('Unlink account: YouTube, @ben');
  // The first press only asks, and this one confirms.
  await press('Unlink account');
  await held.arrived;
  goTo('/settings/language');
  await isAt('/settings/language');
  requireAccounts(server.world, 'guild', null); // from now on joining would lead into the chat
  // Counted before the answer is released, so that only a join caused by the answer would make a
  // difference.
  const before = joins('guild');
  held.release();
  // Something that must not happen can't be waited for, so a wrong join or move gets 300 ms of
  // real time to show itself.
  await act(() => new Promise((done) => setTimeout(done, 300)));
  expect(address()).toBe('/settings/language');
  expect(joins('guild')).toBe(before);
  // Once the page is in front again, it goes on into the chat, which no longer requires anything.
  goBack();
  await isAt('/chat/guild');
});

test('a code sent by message is found without a press, and the button opens the app for it', async () => {
  // The phone has no app for the link. The user gets a notice, and the page goes on waiting for
  // the message.
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValueOnce(new Error('none'));
  await visit(server, 'cal', '/verify/facebook_page');
  await press('Get code');
  await screen.findByText('Waiting for your message to @kelvor_app');
  await press('Open Facebook page');
  await waitFor(() => expect(said()).toBe('Couldn’t open the app'));
  expect(open).toHaveBeenCalledWith('https://m.me/kelvor_app');
  // There is nothing to press for this method: the page has to notice the result by itself.
  expect(screen.queryByRole('button', { name: 'Verify' })).toBeNull();
  server.later(60_000);
  await screen.findByText('Your account is verified');
});

test('a post with the code can be named, and a rejected request starts again with the typed data', async () => {
  await visit(server, 'dan', '/verify/instagram');
  fireEvent.changeText(await screen.findByLabelText('Instagram username'), 'dan');
  await press('Get code');
  fireEvent.press(await screen.findByRole('radio', { name: 'Post caption' }));
  // A post can't be checked without its link, so the button waits for one. Spaces around the link
  // are removed before it is sent.
  expect(await screen.findByRole('button', { name: 'Verify' })).toBeDisabled();
  fireEvent.changeText(screen.getByLabelText('Post link'), ' https://post.example/1 ');
  const attempt = { id: 'va', code: 'X', status: 'declined', provider: { method: '', inbox: '' } };
  const body = JSON.stringify({ attempt });
  // Replaces the server's own answer to the check with a declined attempt.
  server.answerPage('POST /verify/attempts/:id/check', { type: 'application/json', body });
  await press('Verify');
  await screen.findByText('Request rejected');
  expect(server.seen('POST /verify/attempts/:id/check').at(-1)!.body).toEqual({
    location: 'ig_post',
    content_url: 'https://post.example/1',
  });
  await press('Try again');
  await screen.findByRole('button', { name: 'Get code' });
  expect(screen.getByLabelText('Instagram username').props.value).toBe('dan');
  expect(screen.getByRole('radio', { name: 'Post caption' })).toBeChecked();
});

test('a platform that is no longer offered leads back', async () => {
  await visit(server, 'eve', '/verify');
  await press(/^Snapchat/);
  await isAt('/verify/snapchat');
  await screen.findByRole('button', { name: 'Get code' });
  goBack();
  await isAt('/verify');
  // The platform disappears after its page has already been opened once, so the second visit must
  // not rely on what the first one learned.
  platformsOf(server.world).delete('snapchat');
  goTo('/verify/snapchat');
  await waitFor(() => expect(said()).toBe('This verification method is currently unavailable'));
  await isAt('/verify');
});
