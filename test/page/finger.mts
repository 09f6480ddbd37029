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

/** Holds a finger on a place until something has opened, and then lifts it. */
export async function holdUntil(page: Page, place: Place, opened: Locator) {
  const touch = await finger(page);
  await touch('touchStart', [place]);
  await expect(opened).toBeVisible();
  await page.waitForTimeout(500); // until it has settled
  await touch('touchEnd', []);
  await page.waitForTimeout(300); // time for the browser to press something
}

/** Two taps so quick that they count as a double tap, however busy the machine is. */
export async function doubleTap(page: Page, place: Place) {
  const touch = await finger(page);
  await Promise.all([
    touch('touchStart', [place]),
    touch('touchEnd', []),
    touch('touchStart', [place]),
    touch('touchEnd', []),
  ]);
}

/** Drags a finger over the screen. With `rests` it is lifted without speed. */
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
