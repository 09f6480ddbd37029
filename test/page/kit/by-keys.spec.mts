/*
 * Walks through screens with the keyboard and checks where the focus is after each step: in lists,
 * menus, groups of choices, sheets, and on screens that load late or fade. Most checks look at the
 * focused element itself, since a lost focus can't be seen in the content. Where loading matters,
 * a request is held before the screen opens, so that the moment without content surely occurs.
 */
import { expect, test } from '../app.mts';
import { button, en, openByKeys } from '../conversation.mts';

test.use({ user: 'ann' });

test('keys lead to a chat and back to its row, into the menu, and out of the search', async ({
  page,
  server,
  open,
}) => {
  for (const title of ['Harbour', 'Hills', 'Lobby']) {
    server.join(title, 'ann');
    server.chat(title, { title });
    server.write(title, 'bob', 'hello');
  }
  await open('/chats');
  const hills = page.getByRole('button', { name: /^Hills/ });
  await openByKeys(page, hills);
  await expect(page).toHaveTitle(/^Hills/);
  await expect(page.getByRole('main').getByLabel('Back')).toBeVisible();
  server.write('Harbour', 'bob', 'Its row moves up, and the one that was above goes down.');
  await page.goBack();
  // The focus has to follow the chat and not the position in the list, which the new message has
  // changed.
  await expect(hills).toBeFocused();
  await expect(page).toHaveTitle(/^Communities/);

  const more = page.getByRole('button', { name: 'More options' });
  await more.focus();
  await page.keyboard.press('Enter');
  const actions = page.getByRole('menuitem');
  await expect(actions.first()).toBeFocused();
  // Up from the first action wraps round to the last.
  await page.keyboard.press('ArrowUp');
  await expect(actions.last()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(more).toBeFocused();

  const search = page.getByRole('button', { name: 'Search your communities' });
  await search.focus();
  await page.keyboard.press('Enter');
  await page.keyboard.type('hil');
  await expect(page.getByRole('button', { name: /^Lobby/ })).toHaveCount(0);
  // One Escape both drops the filter, so that Lobby is back, and returns the focus to the button
  // that opened the search.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: /^Lobby/ })).toBeVisible();
  await expect(search).toBeFocused();
});

test('Tab stops once in a group of choices, at the selected one; arrows move within it', async ({
  page,
  open,
}) => {
  const focused = page.locator(':focus');
  await open('/settings/chat');
  await expect(page.getByRole('radio').first()).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).focus();
  await page.keyboard.press('Tab');
  // The pattern allows for one character before the number that is no letter or digit.
  await expect(focused).toHaveText(/^\W?16$/);
  await page.keyboard.press('ArrowRight');
  await expect(focused).toHaveText(/^\W?17$/);
  // From 17 the key leaves the group instead of going on to its next choice. The 16 below is
  // therefore the stop of another group.
  await page.keyboard.press('Tab');
  await expect(focused).toHaveText(/^\W?16$/); // of the next group
  await page.keyboard.press('Tab');
  await expect(focused).toHaveText('Kelvor pattern');
  // Going backwards also finds a single stop in that group, again at 16.
  await page.keyboard.press('Shift+Tab');
  await expect(focused).toHaveText(/^\W?16$/);

  // A group in a strip, beside a field.
  await open('/signal/new?chat=lobby');
  await page.getByRole('radio', { name: '1:1', exact: true }).focus();
  await page.keyboard.press('ArrowRight');
  await expect(focused).toHaveText(/1:1\.5/);
  await page.keyboard.press('Tab');
  const ratio = page.getByPlaceholder('Custom');
  await expect(ratio).toBeFocused();
  // Within the field the arrow moves the caret and not the choice: after `25` and one step left,
  // the dot lands between the digits and gives `2.5`. Had the group taken the key, the value would
  // differ.
  await page.keyboard.type('25');
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.type('.');
  await expect(ratio).toHaveValue('2.5');
});

test('with forced colours, selected chips and icons in bars are still visible', async ({
  page,
  open,
}) => {
  await page.emulateMedia({ forcedColors: 'active' });
  await open('/settings/chat');
  // Reads the computed background, because forced colours replace the page's own ones. 16 is the
  // selected size, and 17 stands for the chips that aren't selected.
  const ground = (name: string) =>
    page
      .getByRole('radio', { name })
      .first()
      .evaluate((chip) => getComputedStyle(chip).backgroundColor);
  expect(await ground('16')).not.toBe(await ground('17'));
  const back = page.getByRole('button', { name: 'Back' }).locator('path').first();
  // An icon in the colour of its bar would still count as visible, so the colour itself is
  // checked.
  await expect(back).toHaveCSS('stroke', 'rgb(0, 0, 0)');
});

test('a screen whose title loads late gets the focus then', async ({ page, server, open }) => {
  server.chat('club', { title: 'Club', visibility: 'public' });
  const held = server.hold('GET /chats/club');
  await open('/group/club');
  await held.arrived;
  await page.waitForTimeout(200); // the new screen looks for a title at once
  held.release();
  await expect(page.getByRole('heading', { name: 'Club', level: 1 })).toBeFocused();
});

test('a sheet has the focus while its content loads', async ({ page, server, open }) => {
  server.join('lobby', 'ann');
  const held = server.hold('GET /chats/:id/mentions');
  await open('/chat/lobby');
  await button(page, en['common.moreOptions']).click();
  await page.getByRole('menuitem', { name: en['chat.allMentions'] }).click();
  await held.arrived;
  const sheet = page.getByRole('dialog', { name: en['chat.allMentions'] });
  // The sheet itself is expected to hold the focus here, as the mentions are still held back.
  await expect(sheet).toBeFocused();
  held.release();
});

test('after a button to another tab the focus is on the new screen, and going back restores it', async ({
  page,
  open,
}) => {
  // While screens fade, the old one may still contain an element with the same role and name, so a
  // single `main` is awaited before the focus is checked.
  const settledAt = async (role: 'heading' | 'button', name: string) => {
    await expect(page.getByRole('main')).toHaveCount(1); // the screens have finished fading
    await expect(page.getByRole(role, { name }).first()).toBeFocused();
  };
  await open('/chats');
  await page.getByRole('tab', { name: 'Settings' }).press('Enter');
  await page.getByRole('button', { name: '@ann' }).press('Enter');
  await settledAt('heading', 'Ann');
  await page.getByRole('button', { name: 'My communities' }).press('Enter');
  await settledAt('heading', 'Kelvor');
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Settings' }).press('Enter');
  // Settings was left through this button, so returning there by another way puts the focus on it
  // again.
  await settledAt('button', '@ann');
  await page.goBack();
  await settledAt('heading', 'Kelvor');
});

test.describe('in a lively world', () => {
  test.use({ user: 'sam', world: 'lively' });

  test('declining an invitation by key moves the focus to the next one', async ({ page, open }) => {
    await open('/invites');
    const decline = page.getByRole('button', { name: /^No, thanks/ });
    await decline.first().press('Enter');
    // There are three invitations at first. The focus goes to the group of the next one and not to
    // its button, so its name can be read before anything is pressed.
    await expect(decline).toHaveCount(2);
    await expect(page.getByRole('group', { name: 'Robot Garage' })).toBeFocused();
  });
});
