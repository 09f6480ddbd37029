/*
 * These tests drive chats mainly from the keyboard and check which element has the focus after
 * each step. Each one fills the server with members and messages, opens the list or a chat,
 * presses keys and looks at the focus. Keys go to whatever has the focus at that moment, so most
 * steps first wait for the expected element before the next key. Messages are found as buttons by
 * accessible name.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';
import { button, en, field, openByKeys, toLatest } from '../conversation.mts';

test.use({ user: 'bob' });

/**
 * Patterns such as /number 4,/ end in the comma that follows the text in the name, so that 4 isn't
 * mistaken for 41 or 42.
 */
const heard = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

test('keys lead from the list to the first unread message, through the chat, to a reply and back', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 90, (seq) => ({ text: `number ${seq}` }));
  // With 40 of the 90 messages read, the first unread one is 41, where the focus has to land.
  server.readBy('lobby', 'bob', 40);
  await open('/chats');
  await openByKeys(page, heard(page, /^lobby/));
  await expect(heard(page, /^Ann, number 41,/)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(heard(page, /number 42,/)).toBeFocused();

  // One press may do nothing while messages are still arriving, so each try presses again. The
  // short timeout keeps a failed try from using up the time of the others.
  await expect(async () => {
    // A chat that has just opened may not have all its messages yet.
    await page.keyboard.press('PageDown');
    await expect(heard(page, /number 42,/)).not.toBeInViewport({ timeout: 500 });
  }).toPass();
  // Message 42 has just left the view, so a visible focus means that it moved along with the page.
  await expect(page.locator(':focus')).toBeInViewport();
  await page.keyboard.press('End');
  await expect(heard(page, /number 90,/)).toBeFocused();
  await expect(heard(page, /number 90,/)).toBeInViewport();

  await page.keyboard.press('Enter');
  // The arrow key below must reach the dialog, so this waits until something inside it has the
  // focus.
  await expect(page.getByRole('dialog').locator(':focus')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(field(page)).toBeFocused();
  await page.keyboard.type('my answer');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Shift+Tab');
  await expect(page.locator(':focus')).toBeInViewport();

  await button(page, en['common.back']).focus();
  // Only the number of words matters: three presses of Tab, one for each stop that a word
  // describes.
  for (const _ of ['the chat', 'more options', 'messages']) await page.keyboard.press('Tab');
  await expect(page.locator(':focus')).toHaveAccessibleName(/Ann|number/);
  await expect(page.locator(':focus')).toBeInViewport();
});

test('arrow keys select a name after an “@”, and Enter inserts it', async ({
  page,
  server,
  open,
}) => {
  // Finn comes last both by joining and by alphabet, so ArrowUp from the fresh list must wrap
  // round to him and scroll him fully into view. Carla and Carl share their first letters, so
  // “car” alone can't decide between them.
  for (const name of ['bob', 'carla', 'carl', 'dan', 'eve', 'finn']) server.join('lobby', name);
  await open('/chat/lobby');
  await field(page).focus();
  await page.keyboard.type('hi @');
  await expect(heard(page, 'Finn, @finn_user')).toBeVisible();
  await page.keyboard.press('ArrowUp');
  await expect(heard(page, 'Finn, @finn_user')).toBeInViewport({ ratio: 1 });
  await page.keyboard.type('car');
  await expect(heard(page, 'Carl, @carl_user')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(field(page)).toHaveValue('hi @carl_user ');
  await page.keyboard.type('and @car');
  await expect(heard(page, 'Carl, @carl_user')).toBeVisible();
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Enter');
  await expect.poll(() => server.textsIn('lobby')).toEqual(['hi @carl_user and @car']);
});

test('the focus follows the button for the latest message', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 200, (seq) => ({ text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 60);
  await open('/chat/lobby');
  await expect(heard(page, /number 61,/)).toBeFocused();
  // Pressing through the locator focuses the button first, so the focus has to travel from there
  // to message 200, 139 messages after the first unread one.
  await toLatest(page).press('Enter');
  await expect(heard(page, /number 200,/)).toBeFocused();
  await expect(heard(page, /number 200,/)).toBeInViewport();
});

test('when a pressed button disappears with its bar, the focus moves to the messages', async ({
  page,
  server,
  open,
}) => {
  for (const name of ['bob', 'carla']) server.join('lobby', name);
  server.fill('lobby', ['ann', 'carla'], 20, (seq) => ({ text: `number ${seq}` }));
  // This prepares two bars above the messages: one for pinned message 3 and one for an ad. Ads
  // have to be on for the chat and for the whole world, and the public community below is there to
  // be advertised.
  server.chat('lobby', { adsOn: true }).pins = [3];
  server.chat('radios', { title: 'Old radios', visibility: 'public', kind: 'community' });
  server.world.features.ads = true;
  await open('/chat/lobby');
  await expect(heard(page, /number 20,/)).toBeVisible();
  await button(page, en['common.moreOptions']).press('Enter');
  await page.getByRole('menuitem', { name: en['chat.filterByPeopleId'] }).press('Enter');
  await page.getByRole('checkbox', { name: /Carla/ }).press('Enter');
  await button(page, en['PeopleFilter.applyPeoplefilter']).press('Enter');
  // This button goes away when it is pressed, and the focus must not be lost with it.
  await button(page, en['chat.showAllId']).press('Enter');
  await expect(page.locator(':focus')).toHaveAccessibleName(/number \d+,/);

  // Each round takes the focus from a message to a button. The button must be gone before the
  // focus is checked, which shows that it came back to a message by itself.
  for (const name of [en['chat.hidePinned'], en['private.supportCloseShort']]) {
    await button(page, name).press('Enter');
    await expect(button(page, name)).toBeHidden();
    await expect(page.locator(':focus')).toHaveAccessibleName(/number \d+,/);
  }
});

test('arrow keys reach photos like any other message', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  const photo = {
    kind: 'image',
    text: '',
    media: { key: 'c/lobby/none.jpg', w: 4, h: 3 },
  } as const;
  server.fill('lobby', ['ann'], 6, (seq) => (seq === 5 ? photo : { text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 6);
  await open('/chat/lobby');
  await expect(heard(page, /number 6,/)).toBeFocused();
  // From 6 the keys lead to 5, to 4 and back to 5, so the photo is reached from below and from
  // above.
  for (const way of ['ArrowUp', 'ArrowUp', 'ArrowDown']) await page.keyboard.press(way);
  await expect(heard(page, /Photo, .*Message actions/)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(heard(page, /number 6,/)).toBeFocused();
});

test('when a message is deleted, its neighbour gets the focus', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 5, (seq) => ({ text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 5);
  await open('/chat/lobby');
  await expect(heard(page, /number 5,/)).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(heard(page, /number 4,/)).toBeFocused();
  server.delete('lobby', 4);
  // Either neighbour will do. Combining the pattern with the focus leaves one match, while the
  // pattern alone would find both 3 and 5.
  await expect(heard(page, /number (3|5),/).and(page.locator(':focus'))).toBeVisible();
});

test('Tab leads from the header to the messages in view, and into an open emoji panel', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 40, (seq) => ({ text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 40);
  await open('/chat/lobby');
  await expect(heard(page, /number 40,/)).toBeFocused();
  // The test starts from the last button of the header, so that a single Tab must reach the
  // messages.
  await button(page, en['common.moreOptions']).focus();
  await page.keyboard.press('Tab');
  await expect(heard(page, /number 40,/)).toBeInViewport();
  await expect(page.locator(':focus')).toBeInViewport();

  await button(page, en['EmojiGifPanel.emojiEmojigifpanel']).press('Enter');
  await expect(page.getByRole('group').and(page.locator(':focus'))).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('tab').first()).toBeFocused();
  // The name has to begin with a pictograph. The u flag is needed for \p to work.
  const emoji = /^\p{Extended_Pictographic}/u;
  await page.keyboard.press('Tab');
  await expect(page.locator(':focus')).toHaveAccessibleName(emoji);
  await page.keyboard.press('ArrowDown');
  await expect(page.locator(':focus')).toHaveAccessibleName(emoji);
  await page.keyboard.press('Tab'); // all emoji are one tab stop
  // If the focus has left the emoji, nothing matches both conditions, and toBeHidden accepts that.
  await expect(page.locator(':focus').and(page.getByRole('button', { name: emoji }))).toBeHidden();
});

test('Tab goes round the whole chat with one stop for the messages; arrows move through them', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 90, (seq) => ({ text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 60);
  await open('/chat/lobby');
  await expect(heard(page, /number 61,/)).toBeFocused();
  const focused = page.locator(':focus');
  const press = async (keys: string, presses: number) => {
    for (let left = presses; left > 0; left -= 1) await page.keyboard.press(keys);
  };
  // The outline is drawn on the parent of the focused button. It stays away when the chat sets the
  // focus on opening, and must appear once a key has moved the focus.
  await expect(heard(page, /number 61,/).locator('..')).toHaveCSS('outline-style', 'none');
  await press('Home', 1);
  await expect(heard(page, /number 61,/)).not.toBeFocused();
  await expect(focused.locator('..')).not.toHaveCSS('outline-style', 'none');
  // Perhaps the sender's name, then more options, the chat, back.
  for (let left = 4; left > 0; left -= 1) {
    await press('Shift+Tab', 1);
    if ((await focused.getAttribute('aria-label')) === en['common.back']) break;
  }
  // This fails if four steps back were not enough to reach the button.
  await expect(focused).toHaveAccessibleName(en['common.back']);
  await press('Shift+Tab', 2); // the browser's own bar, or nothing where there is none
  await expect(focused).toHaveAccessibleName(en['chat.voiceMessage']);
  // The same two steps forward close the circle: the voice button is the last stop and the back
  // button the first.
  await press('Tab', 2);
  await expect(focused).toHaveAccessibleName(en['common.back']);
});

test('after an action from its menu, the message or its neighbour has the focus again', async ({
  page,
  server,
  open,
}) => {
  // Bob owns the chat, as he is going to delete Ann's message for everyone.
  server.join('lobby', 'bob', { role: 'owner' });
  server.fill('lobby', ['ann'], 5, (seq) => ({ text: `number ${seq}` }));
  server.readBy('lobby', 'bob', 5);
  await open('/chat/lobby');
  // Opens the menu of whichever message has the focus, so it may only be called while one has it.
  // Focusing the item waits for the menu to appear.
  const pick = async (name: string) => {
    await page.keyboard.press('Enter');
    await page.getByRole('menuitem', { name }).focus();
    await page.keyboard.press('Enter');
  };
  await expect(heard(page, /number 5,/)).toBeFocused();
  await pick(en['chat.copyTextId']);
  await expect(page.getByText(en['chat.copiedId'])).toBeVisible();
  await expect(heard(page, /number 5,/)).toBeFocused();
  await pick(en['chat.deleteForEveryoneId']);
  const agree = page.getByRole('dialog').getByRole('button', { name: en['admin.chat.deleteId'] });
  await expect(agree).toBeVisible();
  await page.waitForTimeout(600); // a dialog ignores answers until it can have been read
  await agree.press('Enter');
  // Message 5 was the last, so 4 is its only neighbour.
  await expect(heard(page, /number 4,/)).toBeFocused();
});
