/*
 * These tests cover the panel for emoji and GIFs next to the message field: inserting, sending,
 * adding and deleting from it with mouse and keys, and what happens when requests fail. Bob owns
 * the chat, and GIFs are switched on before the page opens. Labels are looked up in `en`, so the
 * tests follow the app's English texts. Lost answers and requests are arranged on `server` just
 * before the step that should meet them, and the outcome is then read from both the page and the
 * server.
 */
import { landscape } from '../../../server/lively/drawing';
import { expect, test } from '../app.mts';
import { button, en, field, write } from '../conversation.mts';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann');
  server.join('lobby', 'bob', { role: 'owner' });
  server.world.features.gif = true;
});

const panel = en['EmojiGifPanel.emojiEmojigifpanel'];

test('emoji are inserted while writing, and a GIF is sent without the text', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await field(page).click();
  await page.keyboard.type('up ');
  await button(page, panel).click();
  await button(page, '🚀').click();
  await page.getByRole('tab', { name: en['EmojiGifPanel.customEmojigifpanel'] }).click();
  await button(page, en['chat.reactions.rocketId']).click();
  await page.keyboard.type('!');
  await expect(page.getByText(en['chat.messagePreviewId'])).toBeVisible();

  await page.getByRole('tab', { name: 'GIF' }).click();
  // Choosing a GIF sends it at once as a message of its own and closes the panel; the text begun
  // before must stay in the field unsent.
  await button(page, 'GIF 2').click();
  await expect
    .poll(() => server.chat('lobby').messages)
    .toMatchObject([{ kind: 'gif', media: { gid: 'gifs_1' } }]);
  await expect(page.getByRole('tablist')).toBeHidden();
  // The first rocket is the plain emoji and the second the custom one. In the field they look the
  // same, because a custom emoji is held there as its plain character.
  await expect(field(page)).toHaveValue('up 🚀🚀!');

  await field(page).fill('');
  await button(page, panel).click();
  await page.getByRole('tab', { name: en['EmojiGifPanel.customEmojigifpanel'] }).click();
  await button(page, en['chat.reactions.rocketId']).click();
  await page.keyboard.press('Enter');
  // What makes the rocket a custom one travels beside the text: an entity at offset 0 with length
  // 2, as this emoji takes two UTF-16 units in a JavaScript string.
  await expect
    .poll(() => server.chat('lobby').messages.at(-1))
    .toMatchObject({ text: '🚀', ents: [{ o: 0, l: 2, e: 's_rocket' }] });
});

test('a picture becomes a community emoji; after its deletion, messages show the plain one', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await button(page, panel).click();
  await page.getByRole('tab', { name: en['EmojiGifPanel.customEmojigifpanel'] }).click();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    button(page, en['EmojiGifPanel.addEmojiEmojigifpanel']).last().click(),
  ]);
  const buffer = Buffer.from(landscape(3, 90, 60));
  await chooser.setFiles({ name: 'a.png', mimeType: 'image/png', buffer });
  const form = page.getByRole('dialog', {
    name: en['EmojiGifPanel.newCommunityEmojiEmojigifpanel'],
  });
  await form.getByRole('textbox').fill('Hills');
  await form.getByRole('radio', { name: '🔥' }).click();
  // The server adds the emoji, but the page never hears of it. Trying again must not add a second
  // one, and the list below passes only with exactly one entry.
  server.loseAnswer('POST /emoji');
  await form.getByRole('button', { name: en['EmojiGifPanel.addEmojiEmojigifpanel'] }).click();
  const hills = button(page, 'Hills');
  await expect(hills).toBeVisible();
  expect([...server.world.emoji.values()]).toMatchObject([
    { name: 'Hills', alt: '🔥', chat: 'lobby' },
  ]);

  await hills.click();
  await button(page, en['privateRequests.sendMessage']).click();
  await expect.poll(() => server.textsIn('lobby')).toEqual(['🔥']);
  // The same for deleting: the emoji is gone on the server although the answer is lost, and the
  // page still has to end up without it.
  server.loseAnswer('DELETE /emoji/:id');
  await hills.click({ button: 'right' });
  await page.getByRole('dialog').getByRole('button', { name: en['admin.chat.deleteId'] }).click();
  await expect(hills).toBeHidden();
  expect(server.world.emoji.size).toBe(0);
  // Other users have never loaded it.
  await page.route(/\/m\/e\//, (route) => route.fulfill({ status: 404 }));
  // After the reload with its images refused, the message can only show '🔥', the plain emoji
  // chosen in the form, which was also sent as its text.
  await page.reload();
  await expect(page.getByText('🔥', { exact: true }).last()).toBeVisible();
});

test('GIFs already found stay when the next ones fail to load', async ({ page, server, open }) => {
  await open('/chat/lobby');
  await button(page, panel).click();
  // With `Infinity` the requests keep failing, however often the page repeats them by itself,
  // until the returned function is called.
  const lift = server.loseRequest('GET /gifs', Infinity);
  await page.getByRole('tab', { name: 'GIF' }).click();
  const again = button(page, en['security.retry']);
  await expect(page.getByText(en['EmojiGifPanel.couldntLoadResultsEmojigifpanel'])).toBeVisible();
  lift();
  await again.click();
  await expect(button(page, 'GIF 9')).toBeVisible();
  const liftAll = server.loseRequest('GET /gifs', Infinity);
  // The wheel scrolls what lies under the pointer, so the pointer has to be over the GIFs before
  // it asks for the next ones.
  await button(page, 'GIF 9').hover();
  await page.mouse.wheel(0, 600);
  await expect(again).toBeVisible();
  await expect(button(page, 'GIF 9')).toBeVisible();
  liftAll();
  await again.click();
  // GIF 12 comes with the second load, so it shows that the retry continued the list.
  await expect(button(page, 'GIF 12')).toBeVisible();
});

test('the emoji panel can be opened, used and closed with keys', async ({ page, open }) => {
  await open('/chat/lobby');
  await write(page, 'hello');
  await button(page, panel).focus();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('tablist')).toBeVisible();
  await button(page, '😀').focus();
  // From '😀' one row down and one to the right leads to '😊', which Enter inserts. The expected
  // value thus depends on the order of the emoji and on how many fit in a row.
  for (const key of ['ArrowDown', 'ArrowRight', 'Enter']) await page.keyboard.press(key);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('tablist')).toBeHidden();
  await expect(field(page)).toBeFocused();
  await expect(field(page)).toHaveValue('😊');
});

test('Escape closes a panel that the mouse has opened', async ({ page, open }) => {
  await open('/chat/lobby');
  await field(page).click();
  await button(page, panel).click();
  await expect(page.getByRole('tablist')).toBeVisible();
  // After the mouse click the key has to work wherever the focus is, and the focus must return to
  // the field.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('tablist')).toBeHidden();
  await expect(field(page)).toBeFocused();
});
