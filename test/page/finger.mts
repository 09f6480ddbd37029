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

/** Two taps so close to each other that they are one deed, however busy the machine is. */
export async function doubleTap(page: Page, place: Place) {
  const touch = await finger(page);
  await Promise.all([
    touch('touchStart', [place]),
    touch('touchEnd', []),
    touch('touchStart', [place]),
    touch('touchEnd', []),
  ]);
}

/** Draws a finger over the screen. One that rests at the end is lifted without speed. */
export async function drag(page: Page, { x, y }: Place, by: Partial<Place>, rests = false) {
  const touch = await finger(page);
  await touch('touchStart', [{ x, y }]);
  for (let step = 1; step <= 10; step += 1) {
    const part = step / 10;
    await touch('touchMove', [{ x: x + (by.x ?? 0) * part, y: y + (by.y ?? 0) * part }]);
    await page.waitForTimeout(16);
  }
  if (rests) await page.waitForTimeout(100);
  await touch('touchEnd', []);
}
