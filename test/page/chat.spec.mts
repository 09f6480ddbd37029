/*
 * Follows conversations in the chat page as bob sees them: talking live, opening at the unread
 * messages, jumping through a long history, and writing while requests get lost. Tests prepare the
 * chat on the local server before they open the page. They then check the page together with the
 * server's record of messages and requests. The live test signs Ann in through the welcome screen
 * in a second browser context.
 */
import { createRequire } from 'node:module';
import type { Browser, Page } from '@playwright/test';
import { expect, test } from './app.mts';

/**
 * This module has no require of its own, so one is made to load the text table. The cast restores
 * the types that require loses.
 */
const load = createRequire(import.meta.url);
const { en } = load('../../src/i18n/texts/en') as typeof import('../../src/i18n/texts/en');

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const message = (page: Page, text: string) => page.getByText(text, { exact: true });
const field = (page: Page) => page.getByLabel(en['chat.writeAMessageId']);
const down = (page: Page) => button(page, en['chat.jumpLatest']);

/** Somebody else, at their own computer. */
async function signInElsewhere(browser: Browser, address: string, email: string): Promise<Page> {
  // A new context shares no cookies or storage with bob's page, so both can be signed in at once.
  const page = await (await browser.newContext()).newPage();
  await page.goto(address);
  await button(page, en['welcome.continueWithEmailWelcome']).click();
  await page.getByLabel(en['email.whatsYourEmailAddressEmail']).fill(email);
  await page.keyboard.press('Enter');
  await page.getByLabel(en['emailAccounts.codeLabel']).fill('123456');
  await page.waitForURL('**/chats');
  return page;
}

test.use({ user: 'bob' });

test('two people talk', async ({ page, browser, server, open }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  await open('/chat/lobby');
  const ann = await signInElsewhere(browser, server.url, 'ann@kelvor.test');
  await ann.goto(`${server.url}/chat/lobby`);
  await expect.poll(() => server.seen('GET /chats/:id').length).toBe(2); // both are connected

  // Sends the letters key by key, as a person would, so Ann's page has time to show the typing
  // before the message goes out.
  await field(page).pressSequentially('hello');
  await expect(ann.getByText(/is typing/)).toBeVisible();
  await button(page, en['privateRequests.sendMessage']).click();
  await expect(message(ann, 'hello')).toBeVisible();
  await expect(ann.getByText(/is typing/)).toBeHidden();

  await message(ann, 'hello').click({ button: 'right' });
  await ann.getByRole('menuitem', { name: en['chat.touch.reply'] }).click();
  await field(ann).fill('hello yourself');
  await button(ann, en['privateRequests.sendMessage']).click();
  await expect(message(page, 'hello yourself')).toBeVisible();
  expect(server.textsIn('lobby')).toEqual(['hello', 'hello yourself']);
});

test('a chat opens at the first unread message, and reading it tells the server', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 300);
  // Fill numbers its messages, so with 250 of 300 read, 251 is the first unread one.
  server.readBy('lobby', 'bob', 250);
  await open('/chat/lobby');

  const divider = message(page, en['chat.unreadDivider']);
  await expect(divider).toBeInViewport();
  await expect(message(page, '251')).toBeInViewport();
  // The divider must stand near the top, with the unread messages below it, and not just anywhere
  // in view.
  expect((await divider.boundingBox())!.y).toBeLessThan(200);
  await expect.poll(() => server.seen('POST /chats/:id/read').length).toBeGreaterThan(0);

  await down(page).click();
  await expect(message(page, '300')).toBeInViewport();
  await expect(down(page)).toBeHidden();
  // Only the last report counts; earlier ones may carry lower numbers from the way down.
  await expect.poll(() => server.seen('POST /chats/:id/read').at(-1)?.body).toEqual({ seq: 300 });
});

test('a jump to an old message, and back', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 1_000);
  // With everything read, only the number in the address can take the page to message 40.
  server.readBy('lobby', 'bob', 1_000);
  await open('/chat/lobby?seq=40');
  await expect(message(page, '40')).toBeInViewport();
  // Also passes when the message isn't in the document at all.
  await expect(message(page, '1000')).toBeHidden();

  await down(page).click();
  await expect(message(page, '1000')).toBeInViewport();
  await expect(message(page, '40')).toBeHidden();
});

test('a message written offline survives a restart and turns into a sent one', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'are you there?');
  await open('/chat/lobby');
  await expect(message(page, 'are you there?')).toBeVisible();
  // Infinity loses each attempt until lift is called, so the message can't reach the server early.
  const lift = server.loseRequest('POST /chats/:id/messages', Infinity);
  await field(page).fill('on my way');
  await button(page, en['privateRequests.sendMessage']).click();
  await expect(message(page, 'on my way')).toBeVisible();
  await page.waitForTimeout(500); // until it is written

  // Requests are still being lost here, so the message can come only from what the page has kept.
  await open('/chat/lobby');
  await expect(message(page, 'on my way')).toBeVisible();
  lift();
  await page.reload();
  await expect.poll(() => server.textsIn('lobby')).toEqual(['are you there?', 'on my way']);
  // The sent message must take the place of the waiting one, not appear beside it.
  await expect(message(page, 'on my way')).toHaveCount(1);
});
