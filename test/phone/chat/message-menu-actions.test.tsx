/*
 * Drives the message menu from a press on a message to the effect on a real local server. Chat()
 * joins useMessageActions to the menu, the forwarding sheet and the hosts for dialogs and notices,
 * with plain texts as messages. The server, the store and the user bob are set up once, so what
 * one test changes stays for the next ones, while the screen is mounted anew for each test.
 * Results are checked as notices on the screen, as state in the store and as records on the
 * server; the clipboard and the gallery are mocks.
 */
import 'react-native-gesture-handler/jestSetup';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useRef, useState } from 'react';
import { AccessibilityInfo, Text } from 'react-native';
import { BRAND } from '@/lib/brand';
import { setPrefs, usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import { computeSignal } from '@/lib/signal/compute';
import { type LocalServer, startServer } from '../../../server';
import { storeFile } from '../../../server/api/media';
import { newPoll } from '../../../server/api/poll';

/**
 * Jest moves jest.mock calls above the imports and lets their factories refer only to outside
 * variables whose names begin with "mock". The arrow function in the factory reads this one when
 * it is called, by which time it has a value.
 */
const mockClipboard = jest.fn(async (_text: string) => true);
jest.mock('expo-clipboard', () => ({ setStringAsync: (text: string) => mockClipboard(text) }));
const mockSave = jest.fn(async (_message: MessageRecord) => undefined);
// Only saving is replaced; the other exports of the module stay real.
jest.mock('@/lib/share', () => ({
  ...jest.requireActual<object>('@/lib/share'),
  saveToPhone: (message: MessageRecord) => mockSave(message),
}));
jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockReturnValue(new Promise(() => {}));

let server: LocalServer;
/**
 * Just the type is imported here. The module itself is required in beforeAll, once the server's
 * address is known; a normal import would load it too early.
 */
let store: typeof import('@/lib/store');
let Screen: () => React.JSX.Element | null;

beforeAll(async () => {
  server = await startServer();
  BRAND.api = server.api; // the app reads it when its code loads
  setPrefs({ reduceMotion: true });
  store = require('@/lib/store');
  // This must come after the store is loaded and the address is set, since screenOfChat() requires
  // the app's modules itself.
  Screen = screenOfChat();
  server.join('lobby', 'bob', { role: 'owner' });
  server.join('lobby', 'ann');
  server.write('lobby', 'ann', 'first');
  server.write('lobby', 'bob', 'mine');
  await store.finishDeviceLogin({ token: server.signIn('bob'), needs_profile: false });
  // Chat() takes the chat's record for granted, so syncing and opening the chat have to finish
  // before the first render.
  await act(() => store.sync(true));
  await store.openChat('lobby');
});
// Realtime is stopped before the server closes, so that it is not left running without its server.
afterAll(async () => {
  (
    require('@/lib/store/live/realtime') as typeof import('@/lib/store/live/realtime')
  ).stopRealtime();
  await server.close();
});

/** A chat's screen in plain texts: pressing a message opens its menu. */
function screenOfChat() {
  const { conversationRights } =
    require('@/ui/chat/conversation-rights') as typeof import('@/ui/chat/conversation-rights');
  const menus = require('@/ui/chat/menu') as typeof import('@/ui/chat/menu');
  const { ForwardSheet } =
    require('@/ui/forwarding/ForwardSheet') as typeof import('@/ui/forwarding/ForwardSheet');
  const { DialogHost, ToastHost } = require('@/ui/kit') as typeof import('@/ui/kit');

  return function Chat() {
    const chat = store.useStore((state) => state.chats['lobby']);
    const messages = store.useStore((state) => state.msgs['lobby']);
    // Replying and editing only leave a line of text here, which the first test reads back.
    const [target, setTarget] = useState('');
    const bar = useRef(null);
    const loader = useRef(undefined);
    const actions = menus.useMessageActions({
      chat: chat!,
      rights: conversationRights(chat!, Date.now()),
      myId: 'u_bob',
      quickReactions: bar,
      scope: { key: '', loader },
      onReply: (m) => setTarget(`answering ${m.text}`),
      onEdit: (m) => setTarget(`editing ${m.text}`),
    });
    return (
      <>
        {messages?.map((m: MessageRecord) => (
          <Text key={m.id} onPress={() => actions.onMenu(m, 100)}>
            {m.text}
          </Text>
        ))}
        <Text>{target}</Text>
        <menus.MessageMenu {...actions.menu} />
        <ForwardSheet {...actions.forward} />
        <DialogHost />
        <ToastHost />
      </>
    );
  };
}

/** Opens a message's menu and picks something. */
function pick(message: string, action: string) {
  // getByText fails on more than one match, so the text of a message to be picked has to be unique
  // on the screen.
  fireEvent.press(screen.getByText(message));
  fireEvent.press(screen.getByLabelText(action));
}
/**
 * Takes the first of several matches, because the awaited text may be on the screen more than
 * once.
 */
const sees = (text: string) =>
  waitFor(() => expect(screen.getAllByText(text)[0]).toBeOnTheScreen());

beforeEach(() => void render(<Screen />));
// A test that passes on the screen still fails if the server has noted a mistake meanwhile.
afterEach(() => expect(server.mistakes).toEqual([]));

test('the menu starts a reply or an edit', async () => {
  pick('first', 'Reply');
  await sees('answering first');
  pick('mine', 'Edit');
  await sees('editing mine');
});

test('copying a text shows a notice, or an error if it fails', async () => {
  pick('first', 'Copy text');
  await sees('Copied');
  expect(mockClipboard).toHaveBeenCalledWith('first');
  // Applies to the next copy only; after it the mock answers true again.
  mockClipboard.mockResolvedValueOnce(false);
  pick('first', 'Copy text');
  await sees('Something went wrong. Try again');
});

test('a pinned message can be unpinned', async () => {
  pick('first', 'Pin');
  // The message "first" was written first in the lobby and has number 1, which the reaction test
  // relies on too.
  await waitFor(() => expect(store.useStore.getState().pins['lobby']).toEqual([1]));
  pick('first', 'Unpin');
  await waitFor(() => expect(store.useStore.getState().pins['lobby']).toEqual([]));
});

test('a message can be hidden from members and shown again', async () => {
  pick('first', 'Hide content from members');
  await sees('Message hidden from members');
  pick('first', 'Show content to everyone');
  await sees('Message is now visible to everyone');
});

test('a photo is saved to the gallery, or the notice gives the phone’s reason', async () => {
  server.write('lobby', 'ann', 'sky', { kind: 'image', media: { key: 'c/lobby/sky.jpg' } });
  await sees('sky');
  // Only the first attempt is refused. The second one falls back to the mock's normal answer, so
  // the same menu item then succeeds.
  mockSave.mockRejectedValueOnce(new Error('save_denied'));
  pick('sky', 'Save photo to gallery');
  await sees('Allow saving to the gallery in your phone settings');
  pick('sky', 'Save photo to gallery');
  await sees('Image saved to gallery');
  expect(mockSave).toHaveBeenLastCalledWith(expect.objectContaining({ text: 'sky' }));
});

test('a vote can be retracted, and a poll ended for good', async () => {
  const poll = newPoll(['Gold', 'Oil']);
  const { seq } = server.write('lobby', 'ann', 'What next?', { kind: 'poll', poll });
  server.vote('lobby', seq, 'bob', [0]);
  await sees('What next?');
  const seen = () => server.asSeenBy('bob', 'lobby', seq)?.poll;
  // The vote was cast on the server in bob's name. The menu can offer to retract it only when the
  // app knows of it, so the test waits for choice 0 to reach the store. The poll is the newest
  // message, hence at(-1).
  await waitFor(() => {
    const shown = store.useStore.getState().msgs['lobby']?.at(-1);
    expect(shown?.poll?.my_votes).toEqual([0]);
  });
  pick('What next?', 'Retract my vote');
  await waitFor(() => expect(seen()?.my_votes).toEqual([]));
  pick('What next?', 'End poll');
  await waitFor(() => expect(seen()?.closed).toBe(true));
  // Every try presses the message again, so the check passes as soon as the news of the ended poll
  // has reached the app.
  await waitFor(() => {
    fireEvent.press(screen.getByText('What next?'));
    expect(screen.queryByLabelText('End poll')).toBeNull();
  });
});

test('a signal moves from target to target, and can be cancelled only while it is open', async () => {
  // A buy at 100 with its stop at 95 and targets at 110 and 120. Two targets are needed, so that
  // the signal is still running after the first is reached.
  const signal = computeSignal({
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 100,
    sl: { mode: 'price', value: 95 },
    tps: [
      { mode: 'price', value: 110 },
      { mode: 'price', value: 120 },
    ],
    rr: null,
    order: 'market',
    note: '',
  });
  const { seq } = server.write('lobby', 'ann', 'gold', { kind: 'signal', signal });
  await sees('gold');
  fireEvent.press(screen.getByText('gold'));
  expect(screen.getByLabelText('Cancel signal')).toBeOnTheScreen();
  fireEvent.press(screen.getByLabelText('Mark target 1 as reached'));
  await sees('Signal updated');
  // Reaching target 1 turns the status into tp1. From then on the menu offers neither cancelling
  // nor the same target again.
  expect(server.asSeenBy('ann', 'lobby', seq)?.signal?.status).toBe('tp1');
  fireEvent.press(screen.getByText('gold'));
  expect(screen.queryByLabelText('Cancel signal')).toBeNull();
  expect(screen.queryByLabelText('Mark target 1 as reached')).toBeNull();

  // Another admin has closed it.
  server.message('lobby', seq).signal!.status = 'closed';
  // The menu opened above still offers target 2, although the server's record is closed by now.
  // The server's refusal has to come back as a notice.
  fireEvent.press(screen.getByLabelText('Mark target 2 as reached'));
  await sees('This signal has already been updated');
});

test('a reaction is kept as recently used, and removed by a second tap', async () => {
  const reactions = () => server.asSeenBy('ann', 'lobby', 1)?.reactions;
  pick('first', '🔥');
  await waitFor(() => expect(reactions()).toEqual({ '🔥': ['u_bob'] }));
  pick('first', '🔥');
  // Removing the last reaction drops the emoji's key altogether instead of leaving an empty list.
  // The emoji stays among the recently used ones, listed once despite two taps.
  await waitFor(() => expect(reactions()).toEqual({}));
  expect(usePrefs.getState().recentEmoji).toEqual(['🔥']);
});

test('a file can be archived and taken out again', async () => {
  const stored = { type: 'application/pdf', bytes: Buffer.from('plan'), owner: 'u_ann' };
  const { key } = storeFile(server.world, { ...stored, chat: 'lobby' });
  // The size matches the four bytes of "plan" stored above.
  const media = { key, name: 'plan.pdf', size: 4 };
  server.write('lobby', 'ann', 'plan', { kind: 'file', media });
  await sees('plan');
  const archive = () => pick('plan', 'Archive or unarchive file');
  archive();
  await sees('File added to the archive.');
  archive();
  await sees('Unarchived');
  // Takes the file away from the server's record only. The app still shows it and offers the
  // action, so the next pick meets the server's error.
  server.world.chats.get('lobby')!.messages.find(({ text }) => text === 'plan')!.media = null;
  archive();
  await sees('File not found');
  expect(server.seen('POST /chats/:id/messages/:seq/archive')).toHaveLength(2);
});

test('custom emoji are added to the collection until one fails', async () => {
  for (const id of ['cat_p', 'owl_p']) {
    const emoji = { id, name: id, alt: '🐾', chat: null, owner: 'u_ann', url: '' };
    server.world.emoji.set(id, emoji);
  }
  // Gives each of the four letters one emoji: cat_p at 0, s_bull at 1, gone_p at 2 and owl_p at 3.
  // The server was given cat_p and owl_p above, but not gone_p, so adding them in order breaks off
  // before owl_p and the collection holds one.
  const ents = ['cat_p', 's_bull', 'gone_p', 'owl_p'].map((e, o) => ({ o, l: 1, e }));
  server.write('lobby', 'ann', 'abcd', { ents });
  await sees('abcd');
  pick('abcd', 'Add emoji to my collection');
  await waitFor(() => expect(server.world.savedEmoji.get('u_bob')?.size).toBe(1));
  await sees('Emoji not found');
  expect(screen.queryByText('Added to your collection')).toBeNull();
});

test('a message is forwarded to the picked chat', async () => {
  server.join('club', 'bob', { role: 'owner' });
  // Bob joined the club after the first sync, so another one is needed before the sheet can list
  // it.
  await act(() => store.sync(true));
  // Returns a function that lifts the refusal again, which is called below.
  const refuse = server.refuse('POST /chats/:id/forward', 403, 'forbidden');
  pick('first', 'Forward');
  await sees('Forward to');
  const { title } = store.useStore.getState().chats['club']!;
  fireEvent.press(screen.getByLabelText(title));
  await sees('You don’t have permission to do this');
  refuse();
  // The sheet has stayed open after the refusal, so the same chat can be picked again without
  // going back to the menu.
  fireEvent.press(screen.getByLabelText(title));
  await sees(`Sent to ${title}`);
  expect(screen.queryByText('Forward to')).toBeNull();
  // A single "first" proves that the refused attempt left nothing in the club.
  expect(server.textsIn('club')).toEqual(['first']);
});

test('a message is deleted after a confirmation', async () => {
  pick('mine', 'Delete for everyone');
  await sees('Delete message');
  fireEvent.press(screen.getByLabelText('Cancel'));
  // Cancelling must not send a request at all.
  expect(server.seen('DELETE /chats/:id/messages/:seq')).toEqual([]);
  fireEvent.press(screen.getByText('mine'));
  fireEvent.press(await screen.findByLabelText('Delete for everyone')); // iOS waits for the dialog to go
  await sees('Delete message');
  // Presses again on each try until the server no longer has the message. The button may already
  // be gone by then, hence the check before the press.
  await waitFor(() => {
    const choice = screen.queryByLabelText('Delete'); // it takes no tap before it can have been read
    if (choice) fireEvent.press(choice);
    expect(server.textsIn('lobby')).not.toContain('mine');
  });
});
