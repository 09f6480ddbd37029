/*
 * Runs the whole app against a local server and follows a user from sign-in through chats and
 * links. A test first fills the server with members and messages, then opens the app, signs in and
 * moves with openChatScreen. What it expects is read from the screen, the current address and the
 * app's store. Nothing measures views here, so shows() keeps sending layout events until the
 * awaited text appears. Signing out after each test ends the session.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AccessibilityInfo, AppState } from 'react-native';
import { openChatScreen } from '@/lib/navigation';
import { serverForAll } from '../../local-server';
import { address, appStore, goBack, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

/**
 * Lists render rows once they know their own size, and a timeline shows them once it knows the
 * rows' sizes.
 */
function layOut(): void {
  // Only host views, whose type is a string, are taken; a component that passes onLayout down
  // would otherwise be measured a second time.
  const sized = screen.UNSAFE_root.findAll(
    ({ type, props }) => typeof type === 'string' && typeof props.onLayout === 'function',
  );
  for (const view of sized) {
    // A scroll view of 700 with rows of 60 has room for eleven full rows, enough for the few
    // messages written here.
    const height = String(view.type) === 'RCTScrollView' ? 700 : 60;
    const layout = { x: 0, y: 0, width: 390, height };
    fireEvent(view, 'layout', { nativeEvent: { layout } });
  }
}

/**
 * Layout events are sent on every try, because rows that mount after one round need an event of
 * their own in the next.
 */
const shows = (text: string) =>
  waitFor(() => {
    layOut();
    screen.getByText(text);
  });

test('chats open one after another and back, until the user is removed', async () => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'hello bob');
  server.join('other', 'bob');
  server.write('other', 'eve', 'over here');
  openApp(server);
  await signIn(server, 'bob');
  const state = () => appStore().useStore.getState();

  act(() => openChatScreen('lobby'));
  await shows('hello bob');
  await waitFor(() => expect(state().chats.lobby?.unread).toBe(0));

  act(() => openChatScreen('other'));
  await shows('over here');
  goBack();
  await waitFor(() => expect(address()).toBe('/chat/lobby'));
  await shows('hello bob');
  expect(state().openChatId).toBe('lobby');
  // The spy starts after both chats have been shown, so the exact list below proves that only the
  // new message is announced, and just once.
  const spoken = jest.spyOn(AccessibilityInfo, 'announceForAccessibilityWithOptions');
  act(() => void server.write('lobby', 'ann', 'welcome back'));
  await shows('welcome back');
  expect(spoken.mock.calls.map(([text]) => text)).toEqual(['Ann: welcome back']);

  act(() => server.kick('lobby', 'bob'));
  await screen.findByText('You’re no longer a member of this community');
});

test('a chat’s address leads an outsider to the page to join it', async () => {
  server.join('club', 'ann', { role: 'owner' });
  server.chat('club', { title: 'Harbour Club', visibility: 'public' });
  openApp(server);
  await signIn(server, 'bob');
  act(() => openChatScreen('club'));
  await waitFor(() => expect(address()).toBe('/group/club'));
  fireEvent.press(await screen.findByRole('button', { name: 'Join' }));
  await waitFor(() => expect(address()).toBe('/chat/club'));
});

test('records without optional fields are shown, from the network and from the device', async () => {
  // Keeps the real fetch before the spy takes its place; calling globalThis.fetch inside the mock
  // would call the mock again without end.
  const ask = globalThis.fetch;
  const spy = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const answer = await ask(url, init);
    const text = await answer.text();
    // Renames the keys, so "title": becomes "gone_title": and the field is absent, not null.
    const thinned = text.replace(/"(title|sender|reactions|peer)":/g, '"gone_$1":');
    const isThinned = /\/sync|\/messages/.test(url as string);
    return new Response(isThinned ? thinned : text, answer);
  });
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'from nobody');
  openApp(server);
  await signIn(server, 'bob');
  act(() => openChatScreen('lobby'));
  await shows('from nobody');
  goBack();
  const { useStore } = appStore();
  // With the messages gone from memory and the server disconnected, the text can only come back
  // from the device.
  act(() => useStore.setState({ msgs: {}, hasOlder: {}, hasNewer: {} }));
  server.disconnect();
  act(() => openChatScreen('lobby'));
  await shows('from nobody');
  server.reconnect();
  spy.mockRestore();
});

test('a link to a message jumps there each time, also after another link', async () => {
  server.join('lobby', 'eve');
  const { seq } = server.write('lobby', 'ann', 'look here');
  const other = server.write('lobby', 'ann', 'or here').seq;
  openApp(server);
  await signIn(server, 'eve');
  const { jumpFlashSerial } = require('@/lib/jump-flash') as typeof import('@/lib/jump-flash');
  let last = 0;
  // The last target repeats the one before it. Its serial must still exceed the previous value, so
  // a second jump to the same message counts as a new one.
  for (const target of [seq, other, seq, seq]) {
    act(() => openChatScreen('lobby', target));
    await waitFor(() => {
      layOut();
      expect(jumpFlashSerial('lobby', target)).toBeGreaterThan(last);
    });
    last = jumpFlashSerial('lobby', target);
  }
});
