import { expect, type Locator, type Page } from '@playwright/test';

/** Holds a finger on a place of the screen until something has opened, and lifts it then. */
export async function holdUntil(page: Page, place: { x: number; y: number }, opened: Locator) {
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', touchPoints: (typeof place)[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [place]);
  await expect(opened).toBeVisible();
  await page.waitForTimeout(500); // until it stands
  await touch('touchEnd', []);
  await page.waitForTimeout(300); // the browser may press something now
}
