import { createRequire } from 'node:module';
import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from '@playwright/test';
import type { LocalServer } from '../../server/index';
import { expect, loseOneAnswer } from './app.mts';

const load = createRequire(import.meta.url);
export const { en } = load('../../src/i18n/texts/en') as typeof import('../../src/i18n/texts/en');

/** The calls for a page of history and for a new message, as the local server names them. */
export const PAGE = 'GET /chats/:id/messages';
export const POST = 'POST /chats/:id/messages';

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** Their names also have the unread count. For a moment there may be two: the last one stays. */
const startsWith = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) }).last();
export const toLatest = (page: Page) => startsWith(page, en['chat.jumpLatest']);
export const toReturn = (page: Page) => startsWith(page, en['chat.jumpReturn']);
/** While a chat opens, each message may exist twice: the last one stays. */
export const message = (page: Page, text: string) => page.getByText(text, { exact: true }).last();
export const field = (page: Page) => page.getByLabel(en['chat.writeAMessageId']);

/** Waits until the chat's live events arrive. */
export const isLive = (server: LocalServer, name: string, chat: string): Promise<void> =>
  expect.poll(() => server.world.hub.isOpen(server.user(name).id, chat)).toBe(true);

/** Returns the part's place once it has stopped moving: lists settle a while after rendering. */
export async function restingPlace(part: Locator) {
  for (;;) {
    const before = await part.boundingBox();
    await part.page().waitForTimeout(250);
    const place = await part.boundingBox();
    if (place && isDeepStrictEqual(place, before)) return place;
  }
}

/** Scrolls up from a chat's end. A chat that has just opened may ignore the first attempt. */
export const scrollUp = (page: Page): Promise<void> =>
  expect(async () => {
    await page.mouse.wheel(0, -2_500);
    await expect(toLatest(page)).toBeVisible({ timeout: 1_000 });
  }).toPass();

/** For texts that show only briefly. The returned function waits until the text has been there. */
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

/** Waits as if reading: a tap at once would count as the second one of a double tap. */
export const toRead = (page: Page): Promise<void> => page.waitForTimeout(450);

/**
 * Opens a chat from the list by keys. The first rows are replaced when the list itself renders, and
 * take the focus with them: then it presses again.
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
 * Presses a button whose call succeeds, but loses its answer and fails the look-up of the result.
 * Ends when the app reports the result as unclear.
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
    await page.clock.fastForward(5_000); // the look-up takes a while
    await expect(page.getByText(en['api.unclear']).first()).toBeVisible({ timeout: 500 });
  }).toPass();
  lift.forEach((end) => end());
}
