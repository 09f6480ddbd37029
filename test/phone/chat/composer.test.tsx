/*
 * Tests the message composer by itself, mounted on an otherwise empty screen but joined to the
 * real store and a local server. One server and one session of bob serve all tests, so the
 * messages in the lobby add up and some tests use those sent by earlier ones. A small store plays
 * the part of the chat page: tests change the composer's props through it, and the composer clears
 * its reply or edit through it. Unsent texts outlive the screen, so a test that leaves one behind
 * empties the field at its end.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { ExpoRoot } from 'expo-router';
import { getMockContext } from 'expo-router/build/testing-library/mock-config';
import { create } from 'zustand';
import { BRAND } from '@/lib/brand';
import { setPrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import type { ComposerProps } from '@/ui/chat/composer';
import { type LocalServer, startServer } from '../../../server';
import { forgetNotices, said } from '../notices';
import { appStore, signIn } from '../whole-app';

const isListed = () =>
  waitFor(() => expect(appStore().useStore.getState().chats).toHaveProperty('lobby'));
/**
 * Asks for bob's connection in this chat, not merely for one to his account.
 */
const isLive = () => waitFor(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.chat('lobby', { privateMsg: true });
  BRAND.api = server.api;
  await signIn(server, 'bob');
  await isListed();
  await act(() => appStore().openChat('lobby'));
  await isLive();
});
// Checked after each test, so that a mistake noted by the server is blamed on the test that caused
// it.
afterEach(() => expect(server.mistakes).toEqual([]));
afterAll(async () => {
  await act(() => appStore().logout('ended'));
  await server.close();
});

const NO_TARGET = { reply: null, editing: null };
const endTarget = () => usePage.setState(NO_TARGET);
/**
 * Holds whatever a test wants to differ from the normal props. Tests set it through change, which
 * merges, so earlier changes stay until the test ends.
 */
const usePage = create<Partial<ComposerProps> & { rebuilt?: number }>()(() => NO_TARGET);
const change = (next: ReturnType<typeof usePage.getState>) => act(() => usePage.setState(next));
/**
 * Clears both targets before setting one, so the composer never gets a reply and an edit together.
 */
const aim = (next: Partial<Pick<ComposerProps, 'reply' | 'editing'>>) =>
  change({ ...NO_TARGET, ...next });
// The second argument replaces the whole state. A mere merge would carry things like slow mode
// over into the next test.
afterEach(() => act(() => usePage.setState(NO_TARGET, true)));

/** A chat screen with nothing but the composer. */
function Screen() {
  const { Composer } = require('@/ui/chat/composer') as typeof import('@/ui/chat/composer');
  const { conversationRights } =
    require('@/ui/chat/conversation-rights') as typeof import('@/ui/chat/conversation-rights');
  // A new value of rebuilt becomes a new key, which makes React throw the composer away and mount
  // another. That is how tests imitate leaving the chat and coming back.
  const { rebuilt, ...changed } = usePage();
  const { canSend, composer } = conversationRights(
    appStore().useStore.getState().chats['lobby']!,
    0,
  );
  // Later entries win: the rights from the store override the empty target, a test's changes
  // override both, and clearing leads back to the page's store.
  const props = { ...NO_TARGET, ...composer, canSend, ...changed, onClear: endTarget };
  return <Composer key={rebuilt} chatId="lobby" bottomInset={0} {...props} />;
}

const open = () => render(<ExpoRoot context={getMockContext({ index: Screen })} location="/" />);
/**
 * The label of the field differs between public and private writing, and both forms are accepted
 * here.
 */
const field = () => screen.getByLabelText(/^(Write a|Only admins)/);
const write = (text: string) => fireEvent.changeText(field(), text);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const send = () => press('Send message');
const written = () => field().props.value as string;
const messages = () => appStore().useStore.getState().msgs['lobby'] ?? [];
const last = () => messages().at(-1) as MessageRecord;
/**
 * Waits for the number of the message as well as its text, since the text alone is in the store as
 * soon as it is sent.
 */
const arrived = (text: string) =>
  waitFor(() => expect(last()).toMatchObject({ text, seq: expect.any(Number) }));

test('sending clears the field at once, and a double press sends only once', async () => {
  open();
  write(' hello ');
  // The button is looked up once and pressed twice without a pause, so the second press meets the
  // composer right after the first has emptied the field.
  const button = screen.getByRole('button', { name: 'Send message' });
  fireEvent.press(button);
  fireEvent.press(button);
  expect(written()).toBe('');
  await arrived('hello');
  // The spaces around the text are gone, and there is a single message.
  expect(server.textsIn('lobby')).toEqual(['hello']);
});

test('the return key sends only if the user has chosen that', async () => {
  open();
  expect(field().props).toMatchObject({ submitBehavior: 'newline', returnKeyType: 'default' });
  // The setting has to reach a field that is already on the screen.
  act(() => setPrefs({ enterSends: true }));
  expect(field().props).toMatchObject({ submitBehavior: 'submit', returnKeyType: 'send' });
  write('by key');
  fireEvent(field(), 'submitEditing');
  expect(last().text).toBe('by key');
  // Preferences outlive the test, so the default is put back for those that follow.
  act(() => setPrefs({ enterSends: false }));
  await arrived('by key');
});

test('starting a reply keeps the text, and the bar names the other person', async () => {
  const question = server.write('lobby', 'ann', 'who comes?');
  await arrived('who comes?');
  open();
  write('me');
  // The reply is chosen after the text was typed, which is the order that could lose it.
  aim({ reply: last() });
  expect(screen.getByText('Reply to Ann')).toBeTruthy();
  send();
  expect(last()).toMatchObject({ text: 'me', reply_to: question.seq });
  expect(screen.queryByText('Reply to Ann')).toBeNull();
  await arrived('me');
});

test('an edit keeps its custom emoji, and returns when the server refuses it', async () => {
  open();
  const { sendText } = appStore();
  // The emoji is marked by its place in the text: "up " takes 3 units, and the bear takes 2.
  // Writing "so " in front moves the place to 6, which the check at the end expects.
  act(() => sendText('lobby', 'up 🐻', { ents: [{ o: 3, l: 2, e: 'bear_w' }] }));
  await arrived('up 🐻');
  const message = last();
  aim({ editing: message });
  expect(screen.getByText('Edit message')).toBeTruthy();
  const lift = server.refuse('PATCH /chats/:id/messages/:seq', 403, 'forbidden');
  write(`so ${written()}`);
  press('Done');
  // The field empties at once, as if the edit had worked. The refusal then brings back both the
  // edit and its changed text.
  expect(written()).toBe('');
  await waitFor(() => expect(screen.getByText('Edit message')).toBeTruthy());
  expect(written()).toMatch(/^so up 🐻/);
  lift();
  press('Done');
  await waitFor(() =>
    expect(server.asSeenBy('ann', 'lobby', message.seq!)).toMatchObject({
      text: 'so up 🐻',
      ents: [{ o: 6, l: 2, e: 'bear_w' }],
    }),
  );
  expect(screen.queryByText('Edit message')).toBeNull();
});

test('a private text never becomes public', async () => {
  open();
  write('open');
  press('Send privately');
  expect(screen.getByText('Only admins and coaches can see this')).toBeTruthy();
  write('secret');
  press('Send privately');
  // Public and private writing each have their own text. Switching back shows the public one
  // again, and the secret doesn't come along.
  expect(written()).toBe('open');

  press('Send privately');
  write('for the team');
  send();
  expect(last()).toMatchObject({ text: 'for the team', private: true });
  // Sending privately ends the private mode, so the next text is public unless the user switches
  // again.
  expect(screen.queryByText('Only admins and coaches can see this')).toBeNull();
  await arrived('for the team');

  // An answer to a private message is private anyway, so there is no switch. Turning to the first
  // message, which is public, must drop the secret text and not carry it over.
  aim({ reply: last() });
  expect(screen.queryByRole('button', { name: 'Send privately' })).toBeNull();
  write('secret');
  aim({ reply: messages()[0] });
  expect(written()).toBe('');
});

test('slow mode and the link rule keep the text in the field', async () => {
  open();
  change({ slow: 30 });
  write('too soon');
  send();
  expect(said()).toMatch(/^Slow mode is on. Try again in (30|29|28) s$/);
  expect(written()).toBe('too soon');
  // Slow mode is still on, since changes are merged. The notice about links shows that this rule
  // is looked at before the waiting time.
  change({ richMedia: false });
  write('www.example.org');
  send();
  expect(said()).toBe('Only admins can send links');
  expect(written()).toBe('www.example.org');
});

test('an unsent text returns with the screen; a private one is dropped when its readers change', () => {
  open();
  write('half a thou');
  screen.unmount();
  open();
  expect(written()).toBe('half a thou');
  press('Send privately');
  write('half a secret');
  // A newly mounted composer has to return to the private mode together with its text, or the text
  // would turn up as a public one.
  change({ rebuilt: 1 });
  expect(written()).toBe('half a secret');
  screen.getByText('Only admins and coaches can see this');
  const setReaders = (private_to: 'coaches' | undefined) =>
    act(() => appStore().patchChat('lobby', { private_to }));
  // The text was written for other readers than those it would now reach, so it goes, and the
  // public text takes its place.
  setReaders('coaches');
  expect(written()).toBe('half a thou');
  setReaders(undefined);
  write('');
});

test('an unsent text is dropped when the session ends', () => {
  const { forgetSession } =
    require('@/lib/store/session/session-memory') as typeof import('@/lib/store/session/session-memory');
  open();
  write('half a thou');
  // The composer stays mounted here, so the field itself must empty and not just the stored text.
  act(forgetSession);
  expect(written()).toBe('');
});

test('an unsent text returns after an edit', () => {
  // An edit needs a message of bob's own, and the earlier tests have left some.
  const message = messages().find(({ sender }) => sender.name === 'Bob')!;
  open();
  write('half a thou');
  aim({ editing: message });
  expect(written()).toBe(message.text);
  press('Cancel');
  expect(written()).toBe('half a thou');
  // Cancelling has to tell the page too, or the edit would still be set there.
  expect(usePage.getState().editing).toBeNull();
  write('');
});

// Writing can be taken away by a ban, or by switching off text and media together. Either way the
// field disappears for a while.
test.each([{ writeBanned: true }, { textOff: true, mediaOff: true }])(
  'an unsent text survives a time without the right to write: %j',
  (silence) => {
    open();
    press('Send privately');
    write('half a thou');
    change(silence);
    expect(screen.queryByLabelText(/^Write a/)).toBeNull();
    change({ writeBanned: false, textOff: false, mediaOff: false });
    expect(written()).toBe('half a thou');
    // The private mode has to survive along with the text, else a text meant for a few would come
    // back as public.
    screen.getByText('Only admins and coaches can see this');
    press('Send privately');
    write('');
  },
);

test('an invisible text isn’t sent', () => {
  open();
  // These are two right-to-left marks. They show nothing, yet trimming doesn't remove them as it
  // does spaces, so a check for an empty trimmed text would let them through.
  write('\u200f\u200f');
  expect(screen.queryByRole('button', { name: 'Send message' })).toBeNull();
  // The return key is a second way to send, and it must refuse as well when the button is missing.
  fireEvent(field(), 'submitEditing');
  expect(messages().map(({ text }) => text)).not.toContain('\u200f\u200f');
});

test('others see the user typing, at most every three seconds and never in private', async () => {
  const frames: unknown[] = [];
  // The server builds a frame for each reader by calling a function. The mock calls it for ann and
  // keeps the result, so the test sees what she would get.
  const sending = jest
    .spyOn(server.world.hub, 'inChat')
    .mockImplementation((_, frame) => void frames.push(frame('u_ann')));
  open();
  press('Send privately');
  write('a');
  press('Send privately');
  write('b');
  write('bc');
  // The texts "b" and "bc" follow each other within three seconds and make one frame together. The
  // private "a" must not add another.
  await waitFor(() => expect(frames).toEqual([{ type: 'typing', user: { name: 'Bob' } }]));
  sending.mockRestore();
});

test('a scheduled text exists only once, however often it is tried', async () => {
  open();
  // Sets only what the app believes about its connection. The server can still be reached, but the
  // app doesn't retry by itself.
  const goes = (online: boolean) => act(() => appStore().useStore.setState({ online }));
  const schedule = async (isOffline = false) => {
    fireEvent(screen.getByRole('button', { name: 'Send message' }), 'longPress');
    const inOneHour = await screen.findByRole('button', { name: 'In 1 hour' });
    if (isOffline) goes(false); // else it would be retried by itself
    fireEvent.press(inOneHour);
  };
  // The server stores the text but its answer is lost, so the app can't tell whether it worked.
  // The text therefore stays in the field for another try.
  const scheduleInDoubt = async (text: string) => {
    server.loseAnswer('POST /chats/:id/scheduled');
    write(text);
    await schedule(true);
    await waitFor(() => expect(screen.queryByText('Schedule message')).toBeNull());
  };
  await scheduleInDoubt('later');
  expect(written()).toBe('later');
  const times = () => [...server.world.chats.get('lobby')!.scheduled.values()].map((s) => s.sendAt);
  const [first = 0] = times();
  const LATER_MS = 5 * 60_000; // "In 1 hour" is another time by now
  // Moves the clock on for code that calls getTime, while valueOf still gives the real time and
  // keeps the mock from calling itself.
  const clock = jest.spyOn(Date.prototype, 'getTime').mockImplementation(function (this: Date) {
    return this.valueOf() + LATER_MS;
  });
  await schedule();
  await waitFor(() => expect(written()).toBe(''));
  await waitFor(() => expect(said()).toMatch(/^Scheduled to send /));
  clock.mockRestore();
  // One entry with the later time: the second try has moved the first one by five minutes instead
  // of adding to it.
  expect(times()).toEqual([first + LATER_MS]);

  // While the app counts as online, it tries again after the lost answer by itself. The field
  // empties without another press, and the text is there once.
  goes(true);
  server.loseAnswer('POST /chats/:id/scheduled');
  write('later still');
  await schedule();
  await waitFor(() => expect(written()).toBe(''));
  const texts = () => [...server.world.chats.get('lobby')!.scheduled.values()].map((s) => s.text);
  expect(texts()).toEqual(['later', 'later still']);

  await scheduleInDoubt('We meet at 5');
  // The text is changed while the first try is in doubt. The version for 5 may be on the server
  // already and has to give way to the one for 6.
  write('We meet at 6');
  await schedule();
  await waitFor(() => expect(written()).toBe(''));
  expect(texts()).toEqual(['later', 'later still', 'We meet at 6']);

  await scheduleInDoubt('We meet at 7');
  expect(written()).toBe('We meet at 7');
  goes(true);
  // The new composer finds the unsure text in the field, learns that the server has it after all,
  // and empties the field.
  change({ rebuilt: 2 }); // as after a new start
  await waitFor(() => expect(written()).toBe(''));

  await scheduleInDoubt('We eat at 7');
  write('We eat at 9');
  goes(true);
  // Counts how often the app has asked for the scheduled texts. Waiting for one more makes sure
  // that the new composer has begun to look before the next try.
  const looks = () => server.seen('GET /chats/:id/scheduled').length;
  const before = looks();
  change({ rebuilt: 3 });
  await waitFor(() => expect(looks()).toBeGreaterThan(before));
  await schedule();
  await waitFor(() => expect(written()).toBe(''));
  // The text in the field differs from the one on the server, so it isn't cleared by the look, and
  // scheduling it replaces the old one.
  expect(texts().filter((text) => text.startsWith('We eat'))).toEqual(['We eat at 9']);

  // The first request takes half a second, so it is still under way when the composer is replaced
  // and the changed text is scheduled. The slow one must not leave a second entry.
  server.delay('POST /chats/:id/scheduled', 500, 1);
  write('We sing at 7');
  await schedule();
  change({ rebuilt: 4 }); // the user leaves the chat and comes back
  write('We sing at 9');
  await schedule();
  await waitFor(() => expect(written()).toBe(''));
  expect(texts().filter((text) => text.startsWith('We sing'))).toEqual(['We sing at 9']);

  await scheduleInDoubt('We meet at 8');
  await waitFor(() => expect(texts()).toContain('We meet at 8'));
  goes(true);
  forgetNotices();
  // Sending at once has to take the scheduled copy back, or the text would appear twice. The
  // answer to the first removal is lost, so a second request follows: two more than before.
  const take = 'DELETE /chats/:id/scheduled/:sid';
  const takenBack = server.seen(take).length;
  server.loseAnswer(take);
  fireEvent.press(screen.getByRole('button', { name: 'Send message' })); // sends it at once instead
  await waitFor(() => expect(server.textsIn('lobby')).toContain('We meet at 8'));
  await waitFor(() => expect(texts()).not.toContain('We meet at 8'));
  await waitFor(() => expect(server.seen(take)).toHaveLength(takenBack + 2));
  expect(said()).toBeUndefined(); // a notice would seem to be about the sent text
});
