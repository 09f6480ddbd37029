/*
 * Follows a user through profiles: blocking and unblocking someone, opening profiles that offer no
 * block, and changing the own photo. Some calls are lost on purpose, so the page has to get by
 * with what it already knows or try again. Where something must be absent, a visible part of the
 * same page is awaited first.
 */
import { expect, test } from '../app.mts';
import { button, en, message } from '../conversation.mts';

test.use({ user: 'ann' });

test('messages of a person blocked from their profile disappear from the chat until they are unblocked', async ({
  page,
  server,
  open,
}) => {
  server.write('lobby', 'bob', 'hello from Bob');
  server.write('lobby', 'carl', 'hello from Carl');
  server.join('lobby', 'ann');
  await open('/chat/lobby');
  await expect(message(page, 'hello from Bob')).toBeVisible();
  await message(page, 'hello from Bob').click({ button: 'right' });
  await page.getByRole('menuitem', { name: /profile/ }).click();
  await expect(page.getByRole('heading', { name: 'Bob' })).toBeVisible();

  await button(page, en['user.blockId']).click();
  await expect(page.getByText(en['user.userBlockedYouWontSeeTheirMessagesId'])).toBeVisible();
  // The chat doesn't need an answer for that.
  const lift = server.loseRequest('GET /blocks', Infinity);
  await button(page, en['common.back']).last().click();
  // Carl's message shows that the chat has been drawn. Only then does the absence of Bob's mean
  // that it was left out.
  await expect(message(page, 'hello from Carl')).toBeVisible();
  await expect(message(page, 'hello from Bob')).toBeHidden();
  lift();

  await open('/user/u_bob?chatId=lobby');
  await button(page, en['settings.unblockBlocked']).click();
  await expect(page.getByText(en['user.userUnblocked'])).toBeVisible();
  await button(page, en['user.messagesInThisGroup']).click();
  await expect(message(page, 'hello from Bob')).toBeVisible();
  await expect(message(page, 'hello from Carl')).toBeHidden(); // only Bob's
});

test('hidden identities have no profile, and users can’t block themselves', async ({
  page,
  server,
  open,
}) => {
  await open('/user/anon_1234');
  await expect(page.getByText(en['user.profileUnavailable'])).toBeVisible();
  // The page has to recognize such an identity by itself, without asking the server for a user.
  expect(server.seen('GET /users/:id')).toEqual([]);
  await open(`/user/${server.user('ann').id}`);
  await expect(page.getByRole('heading', { name: 'Ann' })).toBeVisible();
  await expect(button(page, en['user.blockId'])).toBeHidden();
});

test('a new profile photo is saved even if calls are lost', async ({ page, server, open }) => {
  await open('/profile');
  server.loseRequest('POST /media');
  server.loseAnswer('PATCH /me');
  // The wait for the file chooser starts before the click that opens it, because the event isn't
  // repeated for a late listener.
  const chooser = page.waitForEvent('filechooser');
  await button(page, en['profile.changePhotoProfile']).first().click();
  await (await chooser).setFiles('assets/icon.png');
  // The upload was lost once and so was the answer to the change, so the photo gets here only if
  // the app recovers from the lost upload.
  await expect.poll(() => server.user('ann').avatar).toBeTruthy();
  server.loseRequest('GET /me');
  await expect(page.locator('img[src*="/m/avatars/"]').first()).toBeVisible();
  await expect(page.getByText(en['api.offline'])).toBeHidden();
});
