/*
 * Tests the message menu and the quick reaction bar by themselves, with callbacks that record what
 * is asked of the app. The menu is controlled by its open prop, and its tests look at the order of
 * closing and acting. The bar is driven through a ref with show, react and burst, and gets a
 * function that tells it where the message is. All waiting happens on a fake clock, so the limits
 * are checked to the millisecond.
 */
import 'react-native-gesture-handler/jestSetup';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { AccessibilityInfo, Modal, Text } from 'react-native';
import { setPrefs } from '@/lib/prefs';
import {
  MessageMenu,
  type MessageMenuProps,
  QUICK_REACTIONS,
  QuickReactionOverlay,
  type QuickReactionOverlayHandle,
  type QuickReactionOverlayProps,
} from '@/ui/chat/menu';
import { CONTEXT_EXIT } from '@/ui/kit';
import type { Locate, WindowRect } from '@/ui/message/bubble-props';
import { aMessage } from '../../records';

jest.useFakeTimers();
// The device's answer would arrive in the middle of a test.
jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockReturnValue(new Promise(() => {}));
// Preferences are shared by all tests here and outlive a render, so they are put back after each
// one.
afterEach(() => act(() => setPrefs({ reduceMotion: false, recentEmoji: [] })));

/**
 * The heart followed by the selector for emoji style. A chat may list it without the selector,
 * which makes a different string, as the double-tap cases below show.
 */
const HEART = '\u2764\uFE0F';
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const MANY = ['①', '②', '③', '④', '⑤', '⑥', '⑦', '⑧', '⑨'];
const names = () =>
  screen.queryAllByRole('button').map(({ props }) => props.accessibilityLabel as string);
const press = (name: string) => fireEvent.press(screen.getAllByLabelText(name)[0]!);

describe('the menu of a message', () => {
  /** The events in their order. */
  const story: unknown[] = [];
  // An event without a detail is kept as plain text and one with a detail as a pair. Only
  // undefined counts as no detail, so a removed reaction is recorded with its null.
  const tell = (event: string) => (detail?: unknown) =>
    void story.push(detail === undefined ? event : [event, detail]);
  // Empties the array in place, since tell() adds to this very array.
  beforeEach(() => void (story.length = 0));

  const menu = (props: Partial<MessageMenuProps> = {}) => (
    <MessageMenu
      open
      anchorY={300}
      side="left"
      items={[{ title: 'Reply', icon: 'reply', onPress: tell('replied') }]}
      reactions={QUICK_REACTIONS}
      limited={false}
      mine="👍"
      onReact={tell('reacted')}
      onClose={tell('closed')}
      {...props}
    />
  );

  test('closes before the picked action runs, and takes only one pick', () => {
    render(menu());
    press('Reply');
    // The reaction and the request to close come while the menu is already on its way out after
    // "Reply". Neither may show up in the story.
    press('🔥');
    fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
    // One millisecond before the exit ends nothing has been reported. At its end the menu reports
    // closing, and the action follows within 60 ms.
    pass(CONTEXT_EXIT.duration - 1);
    expect(story).toEqual([]);
    pass(1);
    expect(story).toEqual(['closed']);
    pass(60);
    expect(story).toEqual(['closed', 'replied']);
  });

  test('closes at once with reduced motion', () => {
    act(() => setPrefs({ reduceMotion: true }));
    render(menu());
    press('Reply');
    // No time has passed since the press: without an animation the menu closes at once, but the
    // action still waits for its own short delay.
    expect(story).toEqual(['closed']);
    pass(60);
    expect(story).toEqual(['closed', 'replied']);
  });

  test('does nothing more once it is closed from outside', () => {
    const { rerender } = render(menu());
    press('Reply');
    // The parent closes the menu before its exit has ended, which drops both the pending report of
    // closing and the picked action.
    rerender(menu({ open: false }));
    pass(1_000);
    expect(story).toEqual([]);
  });

  test.each([
    ['another reaction', '🔥', '🔥'],
    ['the user’s own reaction, which removes it', '👍', null],
  ])('reacts with %s', (_, key, given) => {
    render(menu());
    press(key);
    pass(1_000);
    expect(story).toEqual(['closed', ['reacted', given]]);
  });

  // At most seven reactions fit in the row. Nine allowed ones give seven and a button for the
  // rest, eight buttons in all, while two give just two. The last case expects none although
  // "Reply" is there, so names() counts reactions and not the actions.
  test.each<[string, Partial<MessageMenuProps>, number, boolean]>([
    ['all reactions', {}, 7, true],
    ['a few', { limited: true, reactions: ['👍', '🔥'] }, 2, false],
    ['many, but not all', { limited: true, reactions: MANY }, 7, true],
    ['none', { reactions: undefined }, 0, false],
  ])('offers %s', (_, props, shown, hasMore) => {
    render(menu(props));
    expect(names()).toHaveLength(shown + (hasMore ? 1 : 0));
    expect(names().includes('More reactions')).toBe(hasMore);
  });

  test('shows all reactions in place of the actions', () => {
    setPrefs({ recentEmoji: ['🥑'] });
    render(menu());
    press('More reactions');
    expect(screen.queryByText('Reply')).toBeNull();
    for (const title of ['Kelvor emoji', 'Recently used', 'All reactions']) {
      expect(screen.getByText(title)).toBeOnTheScreen();
    }
    expect(names()).toEqual(expect.arrayContaining(['🥑', '👌', 'Rocket']));
    // The same button leads back to the actions.
    press('More reactions');
    expect(screen.getByText('Reply')).toBeOnTheScreen();
  });

  test('hides its copy of the message from screen readers', () => {
    const content = <Text>hello</Text>;
    render(
      menu({
        preview: {
          rect: { x: 0, y: 10, width: 100, height: 40 },
          locate: () => undefined,
          content,
        },
      }),
    );
    // The plain query skips what is hidden from screen readers; the next one includes it and
    // proves that the copy was rendered.
    expect(screen.queryByText('hello')).toBeNull();
    expect(screen.getByText('hello', { includeHiddenElements: true })).toBeTruthy();
  });
});

describe('quick reactions', () => {
  // The message already has a reaction of the user "me", which is why the bar shows 🔥 as selected.
  const m = aMessage({ reactions: { '🔥': ['me'] } });
  const bubble = { x: 10, y: 300, width: 200, height: 50 };
  // Reports the same place each time, as for a message that does not move.
  const stays: Locate = (found) => found(bubble);
  const onReact = jest.fn();
  beforeEach(() => void onReact.mockClear());

  function show(props: Partial<QuickReactionOverlayProps> = {}) {
    const ref = createRef<QuickReactionOverlayHandle>();
    const overlay = (more: Partial<QuickReactionOverlayProps> = {}) => (
      <QuickReactionOverlay
        ref={ref}
        reactions={QUICK_REACTIONS}
        limited={false}
        myId="me"
        access="member"
        onReact={onReact}
        {...props}
        {...more}
      />
    );
    const { rerender } = render(overlay());
    // The ref is filled when the overlay mounts, so it can be read only after render().
    return {
      bar: ref.current!,
      change: (more: Partial<QuickReactionOverlayProps>) => rerender(overlay(more)),
    };
  }

  test('are sent from the bar, which then closes', () => {
    const { bar } = show();
    act(() => bar.show(m, bubble, stays));
    expect(screen.getByLabelText('🔥')).toBeSelected();
    press('🔥');
    // The bar passes on the emoji itself even if the user has already given it, unlike the menu,
    // which turns that into null.
    expect(onReact.mock.calls).toEqual([[m, '🔥']]);
    expect(names()).toEqual([]);
  });

  test('all show behind “More reactions”', () => {
    const { bar } = show();
    act(() => bar.show(m, bubble, stays));
    press('More reactions');
    // The button that opens the full set, plus 41 reactions. Showing the bar for another message
    // goes back to the short row of seven and the button.
    expect(names()).toHaveLength(1 + 41);
    act(() => bar.show(aMessage({ seq: 2 }), bubble, stays));
    expect(names()).toHaveLength(7 + 1);
  });

  test('close when the user’s rights change', () => {
    const { bar, change } = show();
    act(() => bar.show(m, bubble, stays));
    change({ access: 'owner' });
    expect(names()).toEqual([]);
  });

  test.each([
    ['moves', { ...bubble, y: 240 }],
    ['has left the screen', null],
  ])('close when the message %s', (_, now) => {
    const { bar } = show();
    let place: WindowRect | null = bubble;
    // The place is read anew each time the bar asks. It stays open for a second while the message
    // rests, and is gone within 100 ms of the change.
    act(() => bar.show(m, bubble, (found) => found(place)));
    pass(1_000);
    expect(names()).not.toEqual([]);
    place = now;
    pass(100);
    expect(names()).toEqual([]);
  });

  // A chat without limits gets the heart with its selector. A limited one gets the heart as it
  // spells it, even if 👍 comes first, or else the first reaction on its list. An empty list gives
  // undefined, and onReact is not called.
  test.each<[string, string[], boolean, string | undefined]>([
    ['the heart', [...QUICK_REACTIONS], false, HEART],
    ['the heart as the chat has it', ['👍', '\u2764'], true, '\u2764'],
    ['what the chat has instead', ['👍', '🔥'], true, '👍'],
    ['nothing where nobody can react', [], false, undefined],
  ])('on a double tap are %s', (_, reactions, limited, key) => {
    const { bar } = show({ reactions, limited });
    let given: string | null | undefined;
    act(() => {
      // The bar is opened first, to show that a double tap closes it as well.
      bar.show(m, bubble, stays);
      given = bar.react(m);
    });
    expect(given).toBe(key);
    // A double tap passes true as a third argument, which a press in the bar does not.
    expect(onReact.mock.calls).toEqual(key === undefined ? [] : [[m, key, true]]);
    expect(names()).toEqual([]);
  });

  test('pulse briefly, unless motion is reduced', () => {
    const { bar } = show();
    const pulses = () => screen.queryAllByText('👏', { includeHiddenElements: true }).length;
    act(() => bar.burst('👏', bubble));
    pass(300);
    act(() => bar.burst('👏', bubble));
    pass(300);
    // The second pulse began at 300 ms. At 600 ms just one is left of the two, and at 700 ms, 400
    // ms after the second began, there is none.
    expect(pulses()).toBe(1);
    pass(100);
    expect(pulses()).toBe(0);
    act(() => setPrefs({ reduceMotion: true }));
    act(() => bar.burst('👏', bubble));
    expect(pulses()).toBe(0);
  });
});
