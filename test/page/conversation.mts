import { createRequire } from 'node:module';
import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from '@playwright/test';
import type { LocalServer } from '../../server/index';
import { expect, loseOneAnswer } from './app.mts';

const load = createRequire(import.meta.url);
export const { en } = load('../../src/i18n/texts/en') as typeof import('../../src/i18n/texts/en');

/** A page of history, and a message on its way, as the local server names them. */
export const PAGE = 'GET /chats/:id/messages';
export const POST = 'POST /chats/:id/messages';

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** Their names also tell how much is unread. For a moment there may be two: the last one stays. */
const startsWith = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) }).last();
export const toLatest = (page: Page) => startsWith(page, en['chat.jumpLatest']);
export const toReturn = (page: Page) => startsWith(page, en['chat.jumpReturn']);
/** For a moment a chat that opens has each message twice: the last one stays. */
export const message = (page: Page, text: string) => page.getByText(text, { exact: true }).last();
export const field = (page: Page) => page.getByLabel(en['chat.writeAMessageId']);

/** Waits until what happens in a chat arrives at once. */
export const isLive = (server: LocalServer, name: string, chat: string): Promise<void> =>
  expect.poll(() => server.world.hub.isOpen(server.user(name).id, chat)).toBe(true);

/** Where something stands, once it has stood there for a while: a list settles for some time after it is drawn. */
export async function restingPlace(part: Locator) {
  for (;;) {
    const before = await part.boundingBox();
    await part.page().waitForTimeout(250);
    const place = await part.boundingBox();
    if (place && isDeepStrictEqual(place, before)) return place;
  }
}

/** Turns the wheel away from the end of a chat. One that has just opened may not follow the first time. */
export const scrollUp = (page: Page): Promise<void> =>
  expect(async () => {
    await page.mouse.wheel(0, -2_500);
    await expect(toLatest(page)).toBeVisible({ timeout: 1_000 });
  }).toPass();

/** For what shows for a second only, which a busy machine may miss: the answer waits until it has been there. */
export async function watchForText(part: Locator, text: string): Promise<() => Promise<void>> {
  await part.evaluate((element, wanted) => {
    const look = () => {
      if (element.textContent?.includes(wanted)) Object.assign(element, { [wanted]: true });
    };
    new MutationObserver(look).observe(element, {
      subtree: true,
      childList: true,
      characterData: true,
    });
  }, text);
  return () =>
    expect.poll(() => part.evaluate((element, wanted) => wanted in element, text)).toBe(true);
}

/** What has opened is read first: a tap at once would count as the second one of a double tap. */
export const toRead = (page: Page): Promise<void> => page.waitForTimeout(450);

/**
 * By keys, from the list of chats. Its first rows are drawn before the list itself, and leave with the focus when that
 * comes: then one presses again.
 */
export const openByKeys = (page: Page, row: Locator): Promise<void> =>
  expect(async () => {
    if (page.url().endsWith('/chats')) await row.press('Enter', { timeout: 500 });
    await expect(page).toHaveURL(/\/chat\//, { timeout: 2_000 });
  }).toPass();

export async function write(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  await button(page, en['privateRequests.sendMessage']).click();
}

/**
 * Presses a button whose call is made, but neither is its answer heard nor can the app look for what became of it. Ends
 * when it has said so.
 */
export async function leaveUnclear(
  page: Page,
  server: LocalServer,
  call: string,
  look: string,
  press: Locator,
): Promise<void> {
  const lift: (() => void)[] = [];
  await loseOneAnswer(page, call, () =>
    lift.push(server.refuse(look, 429, 'slow_down', { times: Infinity })),
  );
  await press.click();
  await expect(async () => {
    await page.clock.fastForward(5_000); // it looks for a while
    await expect(page.getByText(en['api.unclear']).first()).toBeVisible({ timeout: 500 });
  }).toPass();
  lift.forEach((end) => end());
}
