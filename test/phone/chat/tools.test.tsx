/*
 * Tests three tools of a chat against a local server: the list of mentions, the sheet that
 * advertises another community, and the ad bar that members see. Faults and held answers of the
 * server decide when a load fails or arrives, and the requests it has seen show what the app asked
 * for. The tests share the chat 'lobby' and bob's session, so what one changes on the server lasts
 * into the next unless it is put back. Each loads its component with `require`, after the app has
 * been entered.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { kvGet } from '@/lib/db';
import type { ChatRecord } from '@/lib/records';
import { type LocalServer, startServer } from '../../../server';
import { said } from '../notices';
import { appStore, enterChat } from '../whole-app';

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  server.world.features.ads = true;
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  // 70 messages by ann, each of which mentions bob. He is then marked as having read them all, and
  // his noted mentions are cleared, so the list has to come from the messages themselves.
  server.fill('lobby', ['ann'], 70, (seq) => ({ text: `@bob_user number ${seq}` }));
  server.readBy('lobby', 'bob', 70);
  server.chat('lobby').members.get('u_bob')!.mentions.clear();
  await enterChat(server, 'bob', 'lobby');
});
afterEach(() => {
  // Lifted before the expectation, so that a fault doesn't reach the next test even if this one
  // fails.
  server.liftFaults();
  expect(server.mistakes).toEqual([]);
});
afterAll(async () => {
  await act(() => appStore().logout('ended'));
  await server.close();
});

/**
 * Reads the store anew on each call, so that a render after a sync gets the current record.
 */
const chat = () => appStore().useStore.getState().chats['lobby']!;
const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
const nothing = () => undefined;

test('mentions load page by page, and a page that failed can be loaded again', async () => {
  const { ChatMentions } =
    require('@/ui/chat/mentions/ChatMentions') as typeof import('@/ui/chat/mentions/ChatMentions');
  const pick = jest.fn();
  const sheet = (open: boolean) => (
    <ChatMentions id="lobby" open={open} isShown={() => true} onClose={nothing} onPick={pick} />
  );
  // The refusal is used up by one request: 'Try again' succeeds although nothing lifts it.
  server.refuse('GET /chats/:id/mentions', 500, 'server_error');
  const { rerender } = render(sheet(true));
  await press('Try again');
  await screen.findByText('@bob_user number 70');
  expect(screen.queryByRole('button', { name: 'Newer mentions' })).toBeNull();
  await press('Older mentions');
  await screen.findByText('@bob_user number 40');
  await press('Older mentions');
  // The comma keeps the pattern from matching number 70. With pages of 30, for example, the list
  // would be split into 70 to 41, 40 to 11 and 10 to 1, so 7 is on the last page and nothing older
  // is offered.
  await press(/number 7,/);
  expect(pick).toHaveBeenCalledWith(7);
  expect(screen.queryByRole('button', { name: 'Older mentions' })).toBeNull();

  rerender(sheet(false));
  server.refuse('GET /chats/:id/mentions', 500, 'server_error');
  rerender(sheet(true));
  await screen.findByRole('button', { name: 'Try again' });
  screen.getByText('@bob_user number 7'); // it is still loaded
  await press('Newer mentions');
  screen.getByText('@bob_user number 40'); // at once
});

test('another community is advertised once, with the user’s own text', async () => {
  const { PromoSheet } = require('@/ui/chat/PromoSheet') as typeof import('@/ui/chat/PromoSheet');
  server.join('lobby', 'bob', { role: 'admin', perms: ['post'] });
  server.chat('chess', { title: 'Chess', visibility: 'public' });
  server.chat('secret', { title: 'Secret', visibility: 'private' });
  server.chat('own', { title: 'Own', visibility: 'private' });
  server.join('own', 'bob', { role: 'owner' });
  // Bob is a plain member of both, and only the public one may be offered. 'Own' is private too,
  // but is listed because he owns it.
  for (const id of ['chess', 'secret']) server.join(id, 'bob');
  await act(() => appStore().sync(true));
  const close = jest.fn();
  render(<PromoSheet open chatId="lobby" onClose={close} />);
  const rows = screen.getAllByRole('button').map((row) => row.props.accessibilityLabel as string);
  expect(rows.map((name) => name.split(',')[0])).toEqual(['Own', 'Chess']);

  fireEvent.changeText(screen.getByLabelText('Ad text (optional)'), ' Come and play ');
  // The first attempt is refused, which must leave the sheet open and the row usable for another
  // try.
  server.refuse('POST /chats/:id/promo', 403, 'no_permission');
  await press(/^Chess/);
  await waitFor(() => expect(said()).toMatch(/^You don’t have permission/));
  expect(close).not.toHaveBeenCalled();
  await waitFor(() => expect(screen.getByRole('button', { name: /^Chess/ })).toBeEnabled());
  // The answer is held so that the second press falls while the first request is under way. It
  // must send nothing: after `slice(1)` drops the refused attempt, one request remains, its text
  // without the outer spaces.
  const held = server.hold('POST /chats/:id/promo');
  await press(/^Chess/);
  await press(/^Chess/);
  held.release();
  await waitFor(() => expect(said()).toBe('Ad sent'));
  expect(close).toHaveBeenCalledTimes(1);
  expect(server.seen('POST /chats/:id/promo').slice(1)).toMatchObject([
    { body: { chat: 'chess', text: 'Come and play' } },
  ]);
  // Undoes the admin role, as the next test looks at the chat as a member. The store learns of it
  // with that test's sync.
  server.join('lobby', 'bob', { role: 'member' });
});

test('a member sees an ad, which is counted once it has been seen', async () => {
  const { AdBar, useAd } = require('@/ui/chat/header') as typeof import('@/ui/chat/header');
  type Reading = Partial<Parameters<typeof useAd>[1]>;
  const Advert = ({ of, isRead = false, isTopFree = false }: Reading & { of: ChatRecord }) => {
    const shown = useAd(of, { isRead, isTopFree });
    return shown && <AdBar {...shown} onGone={() => undefined} />;
  };
  server.chat('lobby', { adsOn: true });
  server.chat('radios', {
    title: 'Old radios',
    about: '',
    visibility: 'public',
    kind: 'community',
  });
  await act(() => appStore().sync(true));
  // Neither an owner nor a chat with `paid` set asks for an ad. The proof comes below, where the
  // first member's view makes the count of ad requests exactly 1.
  const owner = render(<Advert of={{ ...chat(), role: 'owner' }} />);
  await waitFor(() => expect(server.seen('GET /ads/info')).toHaveLength(1));
  owner.unmount();
  render(<Advert of={{ ...chat(), paid: true }} />).unmount();

  const seen = () => server.seen('POST /ads/:id/view').map(({ body }) => body);
  const bar = render(<Advert of={chat()} isRead />);
  await waitFor(() => expect(server.seen('GET /chats/:id/ad')).toHaveLength(1));
  // Waits until the ad has been stored. Without this the next expectation would also pass simply
  // because no answer had come yet.
  await waitFor(() => expect(kvGet('ad:lobby')).toBeTruthy());
  // It came late, and would push down what the user reads at the top.
  expect(bar.queryByText(/Old radios/)).toBeNull();
  bar.rerender(<Advert of={chat()} isRead isTopFree />);
  await bar.findByText(/Old radios · .*No members/);
  expect(server.seen('GET /chats/:id/ad')).toHaveLength(1);
  bar.unmount();
  const other = render(<Advert of={chat()} />);
  fireEvent.press(await other.findByRole('button', { name: 'Close' }));
  await waitFor(() => expect(other.queryByText(/Old radios/)).toBeNull());
  // The ad has been on screen in two mounts by now, but one view is expected.
  await waitFor(() => expect(seen()).toEqual([{ chat: 'lobby' }]));
  expect(server.seen('GET /ads/info')).toHaveLength(1);
  other.unmount();

  server.chat('lobby', { adsOn: false });
  // Holds the answer back, so that the stored ad can be seen before the server's word that there
  // is none any more takes it away.
  const answer = server.hold('GET /chats/:id/ad');
  const withdrawn = render(<Advert of={chat()} isRead />);
  withdrawn.getByText(/Old radios · /); // stored by the last visit
  answer.release();
  await waitFor(() => expect(withdrawn.queryByText(/Old radios/)).toBeNull());
});
