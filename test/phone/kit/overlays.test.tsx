/*
 * Drives dialogs, sheets, menus and notices through fake time, checking what is on screen and when
 * callbacks run. The helpers move the clock, or dismiss the topmost window by a tap outside or the
 * back button. showDialog and toast are called without a reference to a host, so whatever is
 * mounted has to pick their content up.
 */
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { AccessibilityInfo, Modal, StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { setPrefs } from '@/lib/prefs';
import { toast } from '@/lib/toast';
import {
  Button,
  DialogHost,
  PopMenu,
  SafeScrollView,
  Sheet,
  SHEET_EXIT,
  SheetItem,
  type SheetProps,
  showDialog,
  ToastHost,
} from '@/ui/kit';

jest.useFakeTimers();
const user = userEvent.setup();

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
/**
 * The last match is taken as the topmost window when several are open.
 */
const tapOutside = () =>
  fireEvent.press(screen.getAllByTestId('outside', { includeHiddenElements: true }).at(-1)!);
/**
 * On Android the back button reaches a Modal as onRequestClose.
 */
const pressBack = () => fireEvent(screen.UNSAFE_getAllByType(Modal).at(-1)!, 'requestClose');
const tap = (name: string) => user.press(screen.getByRole('button', { name }));

/** Shows a dialog. `answer` is set once it is answered. */
function asked(...question: Parameters<typeof showDialog>) {
  // Undefined means not answered yet, null means dismissed, and a number is the index of the
  // chosen button.
  const result: { answer?: number | null } = {};
  act(() => void showDialog(...question).then((answer) => (result.answer = answer)));
  return result;
}

describe('dialogs', () => {
  beforeEach(() => {
    pass(1000); // since the last answer
    render(<DialogHost />);
  });

  test('one shows at a time, and each gets its own answer', async () => {
    const first = asked('First?', undefined, [{ text: 'No', style: 'cancel' }, { text: 'Yes' }]);
    // Without buttons of its own a dialog gets a single OK, whose index is 0.
    const second = asked('Second?');
    expect(screen.queryByText('Second?')).toBeNull();
    await tap('Yes');
    expect([first.answer, second.answer]).toEqual([1, undefined]);
    expect(screen.queryByText('First?')).toBeNull();
    await tap('OK'); // a double tap: nobody has read it yet
    expect(second.answer).toBeUndefined();
    // A dialog that has just taken another's place ignores taps for a moment; after this wait the
    // same tap counts.
    pass(400);
    await tap('OK');
    expect(second.answer).toBe(0);
    pass(250); // it fades
    expect(screen.toJSON()).toBeNull();
  });

  test.each([
    ['a tap outside', tapOutside],
    ['the back button', pressBack],
  ])('%s dismisses a dialog without running an action', async (_, dismiss) => {
    const run = jest.fn();
    // Even the cancel button's own onPress stays out of it, and the answer is null rather than its
    // index 0.
    const result = asked('Leave?', 'For good', [{ text: 'Stay', style: 'cancel', onPress: run }]);
    dismiss();
    // Lets the promise settle, so that asked() has stored the answer.
    await act(async () => undefined);
    expect(result.answer).toBeNull();
    expect(run).not.toHaveBeenCalled();
  });

  test('an action that fails shows an error, and counts as chosen', async () => {
    render(
      <View>
        <DialogHost />
        <ToastHost />
      </View>,
    );
    const onPress = () => Promise.reject(new Error('offline'));
    const result = asked('Delete?', undefined, [{ text: 'Delete', onPress }]);
    const button = screen.getByRole('button', { name: 'Delete' });
    // Both presses come before the rejection is handled, and getByText below fails on two notices,
    // so the error may show just once.
    fireEvent.press(button);
    fireEvent.press(button);
    await act(async () => undefined);
    expect(result.answer).toBe(0);
    screen.getByText('Something went wrong. Try again');
  });

  // iOS shows no window that opens while another is still there.
  test('a window that an answer opens appears once the dialog has closed', async () => {
    function Owner() {
      const [isOpen, setIsOpen] = useState(false);
      const ask = () =>
        void showDialog('Sure?', undefined, [{ text: 'Go', onPress: () => setIsOpen(true) }]);
      return (
        <>
          <DialogHost />
          <Button title="Ask" onPress={ask} />
          <Sheet open={isOpen} onClose={() => setIsOpen(false)}>
            <SheetItem icon="bell" title="Mute" onPress={jest.fn()} />
          </Sheet>
        </>
      );
    }
    render(<Owner />);
    fireEvent.press(screen.getByRole('button', { name: 'Ask' }));
    fireEvent.press(screen.getByRole('button', { name: 'Go' }));
    await act(async () => undefined);
    const windows = () => screen.UNSAFE_queryAllByType(Modal).filter(({ props }) => props.visible);
    // Looks at four moments 16 ms apart, the first right after the answer: the dialog's window has
    // to be gone before the sheet's becomes visible.
    for (let frame = 0; frame < 4; frame += 1) {
      expect(windows().length).toBeLessThanOrEqual(1);
      pass(16);
    }
    screen.getByRole('button', { name: 'Mute' });
  });

  test('a dialog from a sheet shows above the sheet', async () => {
    render(
      <>
        <DialogHost />
        <Sheet open onClose={jest.fn()} />
      </>,
    );
    asked('Sure?');
    expect(screen.getAllByText('Sure?')).toHaveLength(1);
    expect(screen.UNSAFE_getAllByType(Modal)).toHaveLength(2);
    await tap('OK');
  });
});

describe('a sheet', () => {
  /** As screens use it: closing is up to the owner. */
  function Owner({ lets = true, ...rest }: Partial<SheetProps> & { lets?: boolean }) {
    const [isOpen, setIsOpen] = useState(true);
    // The given props come first, so a test can't override open or onClose; its own onClose is
    // still called, before the owner decides.
    return (
      <Sheet {...rest} open={isOpen} onClose={() => (rest.onClose?.(), lets && setIsOpen(false))}>
        <SheetItem icon="bell" title="Mute" onPress={jest.fn()} />
      </Sheet>
    );
  }

  test('animates out before it closes, and closes only once', () => {
    const onClose = jest.fn();
    render(<Owner onClose={onClose} />);
    pressBack();
    pressBack();
    tapOutside();
    // Three dismissals started one exit. A millisecond before its end the owner hasn't been told;
    // at the end it is told once.
    pass(SHEET_EXIT.duration - 1);
    expect(onClose).not.toHaveBeenCalled();
    pass(1);
    expect(onClose).toHaveBeenCalledTimes(1);
    expect(screen.toJSON()).toBeNull();
  });

  test('that its owner keeps open can be used and dismissed again', async () => {
    const onClose = jest.fn();
    render(<Owner lets={false} onClose={onClose} />);
    pressBack();
    // The owner has kept open true, so after the exit the sheet must return to a usable state; the
    // second dismissal makes the count 2.
    pass(1000);
    await user.press(screen.getByRole('button', { name: 'Mute' }));
    pressBack();
    pass(1000);
    expect(onClose).toHaveBeenCalledTimes(2);
  });

  test('doesn’t close while its action runs', () => {
    const onClose = jest.fn();
    render(<Owner locked onClose={onClose} />);
    pressBack();
    tapOutside();
    pass(1000);
    expect(onClose).not.toHaveBeenCalled();
  });

  test.each([
    ['in the app', () => setPrefs({ reduceMotion: true })],
    [
      'on the device',
      () => jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(true),
    ],
  ])('closes at once if motion is reduced %s', async (_, ask) => {
    // Set before rendering; the device's answer comes as a promise, which the empty act below lets
    // arrive before the sheet is dismissed.
    ask();
    const onClose = jest.fn();
    render(<Owner onClose={onClose} />);
    await act(async () => undefined);
    pressBack();
    // No time has passed since the press, so there was no exit to wait for.
    expect(onClose).toHaveBeenCalledTimes(1);
    // Preferences and spies are shared, and would carry over into later tests.
    act(() => setPrefs({ reduceMotion: false }));
    jest.restoreAllMocks();
  });

  test('shows notices above itself', () => {
    render(<Owner />);
    // No ToastHost is rendered here, so the sheet itself has to draw the notice.
    act(() => toast('Saved'));
    expect(screen.getByText('Saved')).toBeOnTheScreen();
  });
});

test('a menu closes before its action runs', async () => {
  const onClose = jest.fn();
  const onPress = jest.fn();
  render(
    <PopMenu
      open
      onClose={onClose}
      items={[{ title: 'Search', icon: 'search', right: 'off', onPress }]}
    />,
  );
  fireEvent.press(screen.getByRole('menuitem', { name: 'Search, off' }));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(onPress).not.toHaveBeenCalled();
  pass(60);
  expect(onPress).toHaveBeenCalledTimes(1);
  // open stays true here, so the menu can be dismissed again: onClose is called a second time, the
  // action isn't.
  tapOutside();
  expect([onClose.mock.calls.length, onPress.mock.calls.length]).toEqual([2, 1]);
});

test('a menu item that starts with a foreign name keeps the direction of the others', () => {
  // The title's first letter is Arabic, which alone would suggest right to left.
  const item = { title: 'هدى’s profile', icon: 'user', onPress: jest.fn() } as const;
  render(<PopMenu open onClose={jest.fn()} items={[item]} />);
  expect(screen.getByText(/profile/)).toHaveStyle({ writingDirection: 'ltr' });
});

test('a notice stays its full time after the last one was shown', () => {
  render(
    <>
      <Button title="Below" />
      <ToastHost />
    </>,
  );
  act(() => toast('Saved'));
  pass(1000);
  act(() => toast('Sent'));
  // 'Sent' came 1000 ms after 'Saved' and gets its own 2800 ms; with the older timer it would go
  // after 1800.
  pass(2799);
  screen.getByText('Sent');
  expect(screen.queryByText('Saved')).toBeNull();
  pass(1);
  screen.getByText('Sent'); // on its way out
  pass(220);
  expect(screen.queryByText('Sent')).toBeNull();
});

test('a scroll view in a sheet adds no second padding for the system’s bar', () => {
  render(
    <SafeAreaInsetsContext value={{ top: 40, bottom: 34, left: 0, right: 0 }}>
      <Sheet open onClose={jest.fn()}>
        <SafeScrollView testID="form" contentContainerStyle={{ paddingBottom: 20 }} />
      </Sheet>
    </SafeAreaInsetsContext>,
  );
  const { contentContainerStyle } = screen.getByTestId('form').props;
  // Adding the inset of 34 again would give 54.
  expect(StyleSheet.flatten(contentContainerStyle)).toMatchObject({ paddingBottom: 20 });
});
