/*
 * Renders the chat header over a store filled by hand and checks its pinned bar, its subtitle, its
 * notice about filtered messages and its way to leave. show() replaces the chat records and mounts
 * the header with a DialogHost, where the confirmation appears. Later changes go straight into the
 * store or the preferences, and the mounted header has to follow them.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { setPrefs, usePrefs } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { steadyNow } from '@/platform/time';
import { ChatHeader, type ChatHeaderProps } from '@/ui/chat/header';
import { DialogHost } from '@/ui/kit';
import { aChat, aMessage } from '../../records';

// The device's answer would arrive in the middle of a test.
jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockReturnValue(new Promise(() => {}));

const jump = jest.fn();
const showAll = jest.fn();

/**
 * The given props are spread last and win over the defaults, while the jump and showAll mocks are
 * shared by all tests in the file.
 */
function show(chat: Partial<ChatRecord>, props: Partial<ChatHeaderProps> = {}) {
  useStore.setState({ chats: { lobby: aChat(chat) } });
  const header = {
    scope: null,
    onShowAll: showAll,
    onBarGone: () => undefined,
    onJump: jump,
    onTool: () => undefined,
    ...props,
  };
  return render(
    <>
      <ChatHeader chatId="lobby" {...header} />
      <DialogHost />
    </>,
  );
}
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('pins are visited one after another, and stay hidden until they change', () => {
  // Only message 2 has a record; message 5 is known by its number alone, yet it counts among the
  // two pins.
  useStore.setState({ pins: { lobby: [2, 5] }, msgs: { lobby: [aMessage({ seq: 2 })] } });
  show({});
  expect(screen.getByText('Pinned message 1 of 2')).toBeTruthy();
  // A press jumps to the pin on display and then moves the bar to the next one, from 1 of 2 to 2
  // of 2.
  fireEvent.press(screen.getByText('text 2'));
  expect(jump).toHaveBeenCalledWith(2);
  expect(screen.getByText('Pinned message 2 of 2')).toBeTruthy();
  press('Hide pinned message');
  expect(screen.queryByText(/^Pinned/)).toBeNull();
  // Hiding applied to the list 2 and 5. The new list brings the bar back, and with a single pin
  // the title has no count.
  act(() => useStore.setState({ pins: { lobby: [5] } }));
  expect(screen.getByText('Pinned message')).toBeTruthy();
});

test('a typing member replaces the number of members for five seconds', () => {
  jest.useFakeTimers();
  show({ member_count: 3 });
  // The time is read at each call, so a second call counts as fresh typing.
  const types = () =>
    act(() => useStore.setState({ typing: { lobby: { name: 'Ann', at: steadyNow() } } }));
  types();
  act(() => jest.advanceTimersByTime(3_000));
  types();
  // The second event at 3,000 ms starts the five seconds anew: the name is still there at 7,999 ms
  // and gone at 8,000 ms.
  act(() => jest.advanceTimersByTime(4_999));
  expect(screen.getByText('Ann is typing…')).toBeTruthy();
  act(() => jest.advanceTimersByTime(1));
  expect(screen.getByText('3 members')).toBeTruthy();
  jest.useRealTimers();
});

test('the header says whose messages are shown, or how many people’s are hidden', () => {
  // The entry of the other chat is there to prove that showing messages again empties the list of
  // this chat alone.
  setPrefs({ hiddenSenders: { lobby: ['a', 'b'], other: ['c'] } });
  const { unmount } = show({}, { scope: { ids: ['u_ann'], names: ['Ann'] } });
  expect(screen.getByText('You only see messages from Ann')).toBeTruthy();
  press('Show all');
  expect(showAll).toHaveBeenCalledTimes(1);
  unmount();

  show({});
  expect(screen.getByText('Messages from 2 people are hidden')).toBeTruthy();
  press('Show messages');
  expect(screen.queryByText(/are hidden/)).toBeNull();
  expect(usePrefs.getState().hiddenSenders).toEqual({ lobby: [], other: ['c'] });
});

test('leaving asks for confirmation, which can be cancelled', async () => {
  show({ title: 'Chess' });
  const leave = async () => {
    press('More options');
    fireEvent.press(await screen.findByText('Leave community'));
    await waitFor(() => expect(screen.getByText('Do you want to leave “Chess”?')).toBeTruthy());
  };
  await leave();
  press('Cancel');
  await waitFor(() => expect(screen.queryByText(/^Do you want/)).toBeNull());
  // Asking a second time shows that a cancelled dialog does not block the next one.
  await leave();
});
