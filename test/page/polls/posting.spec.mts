/*
 * Writes polls and signals in the attachment sheet of a chat, posts them, and checks where the
 * conversation stands afterwards. The tests start from different places, namely the middle of the
 * chat, its end and a point scrolled up from the end, because posting has to lead to the new
 * message from each of them. The user owns the chat, and signals are switched on before each test.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';
import { button, message, scrollUp, toLatest, toRead, toReturn } from '../conversation.mts';

test.use({ user: 'ann' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.chat('lobby', { signals: true });
});

const attach = async (page: Page, tab: string, what: string) => {
  await button(page, 'Send media').click();
  await toRead(page);
  await page.getByRole('tab', { name: tab, exact: true }).click();
  await button(page, what).click();
};
/**
 * Names are matched in part by default, so without exact a short label could also find a longer
 * one that contains it.
 */
const fill = (page: Page, field: string, text: string) =>
  page.getByRole('textbox', { name: field, exact: true }).fill(text);

test('an unfinished poll is still there after going back, and can be posted', async ({
  page,
  server,
  open,
}) => {
  server.fill('lobby', ['bob'], 100);
  server.readBy('lobby', 'ann', 100);
  // Message 50 of 100 is far from the end, so the poll can come into view only if posting leaves
  // this place. The address must lose its seq as well.
  await open('/chat/lobby?seq=50');
  await attach(page, 'Poll', 'Poll or quiz');
  await fill(page, 'Write your question', 'What next?');
  await fill(page, 'Option 1', 'Gold');
  await page.goBack();
  await attach(page, 'Poll', 'Poll or quiz');
  await expect(page.getByRole('textbox', { name: 'Option 1', exact: true })).toHaveValue('Gold');
  await fill(page, 'Option 2', 'Oil');

  await button(page, 'Post poll').click();
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  await expect(page.getByRole('button', { name: /^Gold/ }).last()).toBeInViewport();
  // The first 100 texts are the filled ones; what follows has to be this one poll.
  expect(server.textsIn('lobby').slice(100)).toEqual(['What next?']);
});

test('posting a poll from the end of the chat stays at the end', async ({ page, server, open }) => {
  server.fill('lobby', ['ann', 'bob'], 60);
  server.readBy('lobby', 'ann');
  await open('/chat/lobby');
  await expect(message(page, '60')).toBeInViewport();
  await attach(page, 'Poll', 'Poll or quiz');
  await fill(page, 'Write your question', 'What next?');
  await fill(page, 'Option 1', 'Gold');
  await fill(page, 'Option 2', 'Oil');
  await button(page, 'Post poll').click();
  await expect(message(page, 'What next?')).toBeInViewport();
  await page.waitForTimeout(1_000); // until the list has settled
  await expect(toReturn(page).or(toLatest(page))).toHaveCount(0);
  await expect(message(page, '60')).toBeInViewport();
});

test('a signal shows its levels while it is written, and after posting the chat scrolls to it', async ({
  page,
  server,
  open,
}) => {
  server.fill('lobby', ['ann', 'bob'], 60);
  server.readBy('lobby', 'ann');
  await open('/chat/lobby');
  await expect(message(page, '60')).toBeInViewport();
  await page.mouse.move(200, 400);
  // Leaves the end of the chat, so that the last expectation can't be met by simply staying there.
  await scrollUp(page);
  await attach(page, 'Signal', 'Signal');
  await fill(page, 'Asset symbol, e.g. XAUUSD', 'xau usd');
  await fill(page, 'Entry price', '100');
  await fill(page, 'Target 1', '110');
  // No stop loss has been typed: with an entry of 100 and a target of 110 the drawing already
  // shows one at 95.00. The symbol typed as 'xau usd' appears as XAUUSD after posting.
  await expect(page.getByRole('img', { name: /^Stop loss, 95\.00/ })).toBeVisible();
  await button(page, 'Post signal').click();
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  await expect(page.getByRole('img', { name: /^Buy, XAUUSD/ }).last()).toBeInViewport();
});
