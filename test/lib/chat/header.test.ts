/*
 * Checks two pure parts of a chat's header: which pinned message the bar shows after a number of
 * taps, and which entries the menu offers for a kind of chat and role. The menu is compared by its
 * icons, in order.
 */
import type { ChatRecord } from '@/lib/records';
import { chatMenu, type MenuActions } from '@/ui/chat/header/menu';
import { shownPin } from '@/ui/chat/header/pins';
import { aChat, aMessage } from '../../records';

/**
 * Messages 5 and 9 are left out on purpose: a pin may point to a message that isn't loaded.
 */
const loaded = [aMessage({ seq: 3 }), aMessage({ seq: 7, kind: 'deleted' })];

// Taps go round in a circle: with three pins, the third tap is back at place 0. A pin known to be
// deleted is taken out before counting, so [7, 3] has a count of 1.
test.each([
  ['the first', [3, 5, 9], 0, [3, 0, 3]],
  ['the next after a tap', [3, 5, 9], 1, [5, 1, 3]],
  ['the first again', [3, 5, 9], 3, [3, 0, 3]],
  ['no deleted message', [7, 3], 0, [3, 0, 1]],
])('the pin bar shows %s', (_, pins, taps, [seq, place, count]) => {
  expect(shownPin(pins, loaded, taps)).toMatchObject({ seq, place, count });
});

test('a pinned message that is not loaded has no text; without pins there is no bar', () => {
  expect(shownPin([5], loaded, 0)?.message).toBeUndefined();
  expect(shownPin([3], loaded, 0)?.message?.text).toBe('text 3');
  // Two taps without pins must not divide by zero, and a lone deleted pin leaves no bar either.
  expect([shownPin([], loaded, 2), shownPin([7], loaded, 0)]).toEqual([null, null]);
});

const nothing = () => undefined;
const actions: MenuActions = {
  tool: nothing,
  info: nothing,
  clear: nothing,
  files: nothing,
  leave: nothing,
};
const iconsOf = (chat: Partial<ChatRecord>, isProtected = false) =>
  chatMenu(aChat(chat), { isProtected, isScoped: false, hidden: 0 }, actions).map(
    ({ icon }) => icon,
  );

// The owner has no entry to leave, and saved messages keep only what makes sense without other
// people.
test.each<[string, Partial<ChatRecord>, boolean, string]>([
  ['a member', {}, false, 'search history users bell info trash logout'],
  ['the owner', { role: 'owner' }, false, 'search history users bell info trash'],
  [
    'a subscriber',
    { format: 'channel', muted: true },
    false,
    'search history bellOff info trash logout',
  ],
  ['saved messages', { kind: 'saved' }, false, 'search history trash'],
  ['a support chat', { kind: 'support' }, true, 'search history bell info trash doc'],
])('the menu of %s', (_, chat, isProtected, icons) => {
  expect(iconsOf(chat, isProtected).join(' ')).toBe(icons);
});
