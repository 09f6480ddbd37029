import { expect, test } from '../app.mts';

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
  await hills.focus();
  await page.keyboard.press('Enter');
  await expect(page).toHaveTitle(/^Hills/);
  await expect(page.getByRole('main').getByLabel('Back')).toBeVisible();
  server.write('Harbour', 'bob', 'Its row moves up, and the one that was above goes down.');
  await page.goBack();
  await expect(hills).toBeFocused();
  await expect(page).toHaveTitle(/^Communities/);

  const more = page.getByRole('button', { name: 'More options' });
  await more.focus();
  await page.keyboard.press('Enter');
  const actions = page.getByRole('menuitem');
  await expect(actions.first()).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(actions.last()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(more).toBeFocused();

  const search = page.getByRole('button', { name: 'Search your communities' });
  await search.focus();
  await page.keyboard.press('Enter');
  await page.keyboard.type('hil');
  await expect(page.getByRole('button', { name: /^Lobby/ })).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: /^Lobby/ })).toBeVisible();
  await expect(search).toBeFocused();
});

test('arrows walk through radio buttons', async ({ page, open }) => {
  await open('/settings/chat');
  await page.getByRole('radio', { name: '19' }).focus();
  await page.keyboard.press('ArrowRight');
  await expect(page.getByRole('radio', { name: '20' })).toBeFocused();
});

test('where the device has its own few colours, chosen chips and icons in bars are still seen', async ({
  page,
  open,
}) => {
  await page.emulateMedia({ forcedColors: 'active' });
  await open('/settings/chat');
  const ground = (name: string) =>
    page
      .getByRole('radio', { name })
      .first()
      .evaluate((chip) => getComputedStyle(chip).backgroundColor);
  expect(await ground('16')).not.toBe(await ground('17'));
  const back = page.getByRole('button', { name: 'Back' }).locator('path').first();
  await expect(back).toHaveCSS('stroke', 'rgb(0, 0, 0)');
});
