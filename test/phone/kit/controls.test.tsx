/*
 * Tests the basic controls of the kit one at a time, without the app or a server: presses,
 * switches, steps, avatars, icons, fields and text size. Controls are mostly found by role and
 * accessible name, so the tests also fix what a screen reader is told. Time is faked for the whole
 * module, and moves only when user events or a test advance it. Theme and font size live outside
 * the components, so a change to them outlasts the test that makes it.
 */
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import type { ReactTestRendererJSON } from 'react-test-renderer';
import {
  avatarColour,
  Avatar,
  Button,
  Icon,
  Input,
  Press,
  ResponsiveRow,
  Row,
  Section,
  Steps,
  Switch,
  Txt,
} from '@/ui/kit';
import { setInterfaceFontPercent, useThemeMode } from '@/ui/kit/look/theme';

jest.useFakeTimers();
const user = userEvent.setup();

/**
 * Styles may be nested lists; flattening gives the values that win.
 */
const styleOf = (testID: string) => StyleSheet.flatten(screen.getByTestId(testID).props.style);

test('a press and a long press run different actions', async () => {
  const press = jest.fn();
  const hold = jest.fn();
  render(<Press accessibilityLabel="Pin" onPress={press} onLongPress={hold} />);
  const button = screen.getByRole('button', { name: 'Pin' });
  await user.press(button);
  expect([press.mock.calls.length, hold.mock.calls.length]).toEqual([1, 0]);
  // The hold doesn't count as a press as well: the first number stays at 1.
  await user.longPress(button, { duration: 490 });
  expect([press.mock.calls.length, hold.mock.calls.length]).toEqual([1, 1]);
});

test('a disabled control fades and takes no press', async () => {
  const press = jest.fn();
  render(
    <>
      <Press disabled testID="pale" onPress={press} />
      <Press disabled dim={false} testID="clear" onPress={press} />
    </>,
  );
  await user.press(screen.getByTestId('pale'));
  await user.press(screen.getByTestId('clear'));
  expect(press).not.toHaveBeenCalled();
  // Only the look depends on dim. Both controls are disabled, and neither calls its action.
  expect(styleOf('pale').opacity).toBe(0.45);
  expect(styleOf('clear').opacity).toBeUndefined();
  expect(screen.getByTestId('clear')).toBeDisabled();
});

test('a loading button keeps its name and takes no press', async () => {
  const press = jest.fn();
  render(<Button title="Save" icon="check" loading onPress={press} />);
  const button = screen.getByRole('button', { name: 'Save', busy: true, disabled: true });
  await user.press(button);
  expect(press).not.toHaveBeenCalled();
  // The title is hidden by colour and not removed, so it can still be found by its text.
  expect(screen.getByText('Save')).toHaveStyle({ color: 'transparent' });
});

test('a tap anywhere on a row toggles its switch, unless that is disabled', async () => {
  const turn = jest.fn();
  const { rerender } = render(
    <Row title="Sounds" right={<Switch value={false} onValueChange={turn} />} />,
  );
  // The row itself takes the role of the switch and lends it its title as the name. A press passes
  // on the opposite of the current value, here true.
  await user.press(screen.getByRole('switch', { name: 'Sounds', checked: false }));
  expect(turn).toHaveBeenCalledWith(true);
  rerender(<Row title="Sounds" right={<Switch value disabled onValueChange={turn} />} />);
  await user.press(screen.getByRole('switch', { name: 'Sounds', checked: true }));
  // Still the one call from before: the disabled switch added none.
  expect(turn).toHaveBeenCalledTimes(1);
});

test('only rows with an action are buttons', () => {
  render(
    <Section title="Chat">
      <Row title="Members" value="24" onPress={jest.fn()} />
      {false}
      <Row title="Created" sub="in May" />
    </Section>,
  );
  screen.getByRole('header', { name: 'Chat' });
  // Exactly one button, whose name is the title without the value 24. The false between the rows
  // is a child that a section has to accept, as conditional rows produce it.
  expect(screen.getAllByRole('button')).toEqual([screen.getByRole('button', { name: 'Members' })]);
});

test('steps show which one is selected', async () => {
  const change = jest.fn();
  render(
    <Steps
      values={[1, 7]}
      value={7}
      onChange={change}
      accessibilityLabel={'Period'}
      label={(days) => `${days} d`}
    />,
  );
  screen.getByRole('radio', { name: '7 d', checked: true });
  await user.press(screen.getByRole('radio', { name: '1 d', checked: false }));
  expect(change).toHaveBeenCalledWith(1);
});

test('initials on a colour show while a picture loads or is missing', () => {
  // The colour follows from the seed alone, so the same seed has the same colour everywhere. The
  // fixed values would reveal a change in how it is chosen.
  expect(avatarColour('abc')).toBe('#B5543C');
  expect(avatarColour('?')).toBe('#4F7A2E');
  // The initials are hidden from screen readers, so the search has to include hidden elements.
  const letters = () => screen.queryByText('AL', { includeHiddenElements: true });
  const picture = () => screen.UNSAFE_getByProps({ contentFit: 'cover' });
  render(<Avatar name="Ann Lee" seed="abc" uri="https://kelvor.test/ann.png" />);
  expect(letters()).not.toBeNull();
  fireEvent(picture(), 'load', {});
  // The initials go only after the picture has loaded and this time has passed.
  act(() => jest.advanceTimersByTime(200));
  expect(letters()).toBeNull();
  // A new picture starts over: when it fails, the initials are back although the earlier one had
  // loaded.
  screen.rerender(<Avatar name="Ann Lee" seed="abc" uri="https://kelvor.test/gone.png" />);
  fireEvent(picture(), 'error', {});
  expect(letters()).not.toBeNull();
  // No padding for an ellipsis: the smallest circle would show nothing else.
  screen.rerender(<Avatar name="سلمى Evans" />);
  const mixed = screen.getByText(/سE/, { includeHiddenElements: true });
  expect(mixed).not.toHaveStyle({ paddingHorizontal: 4 });
});

// The counterpart of the Arabic test, where the same 'back' icon stays unmirrored.
test('pointing icons are mirrored with the text, others aren’t', () => {
  const turned = (name: 'back' | 'play') => {
    render(<Icon name={name} />);
    return JSON.stringify(screen.toJSON()).includes('"scaleX":-1');
  };
  expect([turned('back'), turned('play')]).toEqual([true, false]);
});

test('a field for codes has no autocorrection, but its keyboard can be chosen', () => {
  render(<Input code ltr placeholder="Code" keyboardType="number-pad" />);
  // The field is found by a label that was given only as its placeholder. The code setting turns
  // the corrections off but leaves the chosen keyboard alone.
  expect(screen.getByLabelText('Code').props).toMatchObject({
    autoCorrect: false,
    autoCapitalize: 'none',
    keyboardType: 'number-pad',
  });
});

test('an iPhone’s keyboard follows the app’s theme, not the phone’s', () => {
  render(<Input placeholder="Name" value="" />);
  act(() => useThemeMode.getState().set('dark'));
  expect(screen.getByPlaceholderText('Name').props.keyboardAppearance).toBe('dark');
  act(() => useThemeMode.getState().set('light'));
  expect(screen.getByPlaceholderText('Name').props.keyboardAppearance).toBe('light');
});

test('a responsive row stacks its parts when the text is large', () => {
  const direction = () => {
    render(
      <ResponsiveRow>
        <Txt>one</Txt>
      </ResponsiveRow>,
    );
    // Undefined means a column, which is React Native's default direction.
    return StyleSheet.flatten((screen.toJSON() as ReactTestRendererJSON).props.style).flexDirection;
  };
  expect(direction()).toBe('row');
  act(() => setInterfaceFontPercent(125));
  expect(direction()).toBeUndefined();
  // Set back to normal, because the size applies to everything rendered after it.
  act(() => setInterfaceFontPercent(100));
});
