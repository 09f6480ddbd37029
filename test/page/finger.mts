import { expect, type Locator, type Page } from '@playwright/test';

interface Place {
  x: number;
  y: number;
}

async function finger(page: Page) {
  const chrome = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Place[]) =>
    chrome.send('Input.dispatchTouchEvent', { type, touchPoints });
}

/** Holds a finger on a place of the screen until something has opened, and lifts it then. */
export async function holdUntil(page: Page, place: Place, opened: Locator) {
  const touch = await finger(page);
  await touch('touchStart', [place]);
  await expect(opened).toBeVisible();
  await page.waitForTimeout(500); // until it stands
  await touch('touchEnd', []);
  await page.waitForTimeout(300); // the browser may press something now
}

/** Draws a finger down from a place. */
export async function pullDown(page: Page, { x, y }: Place, by: number) {
  const touch = await finger(page);
  await touch('touchStart', [{ x, y }]);
  for (let step = 1; step <= 10; step += 1) {
    await touch('touchMove', [{ x, y: y + (by * step) / 10 }]);
    await page.waitForTimeout(16);
  }
  await touch('touchEnd', []);
}
