/*
 * Drives a desktop-sized browser with a mouse and visible scrollbars, and checks how both affect
 * the layout. Wheel turns over a row of cards must move the row before the page, and columns and
 * forms must keep their place whether or not a scrollbar stands beside them. Positions come from
 * bounding boxes and are compared as exact pixels, so the numbers depend on the viewport that is
 * set here or inside a test.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from '../app.mts';

// As on Windows and Linux: scrollbars take room, and a mouse has one wheel.
test.use({
  world: 'lively',
  user: 'layla',
  viewport: { width: 1280, height: 800 },
  launchOptions: {
    executablePath: process.env.CHROMIUM_PATH,
    args: ['--no-sandbox'],
    ignoreDefaultArgs: ['--hide-scrollbars'],
  },
});

/** Polls the scrollbar's width around this part; NaN while the part is being rendered again. */
const barBeside = (part: Locator) =>
  expect.poll(() =>
    part.evaluate((element) => {
      let at: HTMLElement | null = element as HTMLElement;
      // The climb starts at the part itself and stops at the nearest element that can scroll.
      // There the difference between outer and inner width is the room taken by the bar. A
      // detached part has no such ancestor and gives NaN, which satisfies neither matcher used
      // below, so the poll tries again.
      while (at && !/auto|scroll/.test(getComputedStyle(at).overflowY)) at = at.parentElement;
      return at ? at.offsetWidth - at.clientWidth : NaN;
    }),
  );

for (const locale of ['en', 'ar']) {
  test.describe(locale, () => {
    test.use({ locale });

    test('the wheel scrolls a strip to its end, and only then the page', async ({ page, open }) => {
      await open('/explore');
      const cards = page.locator('[id^="featured-"]');
      const { x, y, width } = (await cards.first().boundingBox())!;
      await page.mouse.move(x + width / 2, y + 20);
      // Each poll turns the wheel once more and reports the height of the first card. While the
      // strip still takes the turns this stays at y; the first smaller value means that the page
      // has moved.
      const turn = async () => {
        await page.mouse.wheel(0, 100);
        return (await cards.first().boundingBox())?.y;
      };
      await expect.poll(turn, { intervals: [50] }).toBeLessThan(y);
      await expect(cards.last()).toBeInViewport();
      await expect(cards.first()).not.toBeInViewport();
    });

    test('hidden scrollbars take no room, and visible ones don’t shift the column', async ({
      page,
      open,
    }) => {
      await open('/chats');
      const chat = page.getByRole('button', { name: /Weekend Photographers/ });
      await barBeside(chat).toBe(0);
      await chat.click();
      const field = page.locator('textarea');
      for (const text of ['', 'مرحبا 👋', 'hello']) {
        await field.fill(text);
        await barBeside(field).toBe(0);
      }
      await barBeside(page.locator('[data-bubble]').first()).toBe(0);

      // A list and a page with a bar: their columns are 720 wide, in the middle.
      for (const [address, rows] of [
        ['/chat/members/c_markets', page.getByRole('button', { name: /Omar Farouk/ })],
        ['/report?kind=group&target=c_photo', page.getByRole('radio')],
      ] as const) {
        await open(address);
        await barBeside(rows.first()).toBeGreaterThan(5);
        const { x, width } = (await rows.first().boundingBox())!;
        // A centred column of 720 leaves (1280 - 720) / 2 = 280 on each side. In Arabic the row
        // starts at the right, so the gap is measured from there.
        expect(locale === 'ar' ? 1280 - x - width : x).toBe(280);
      }
    });
  });
}

test('a wheel that already scrolls the page, or a trackpad, doesn’t move a strip', async ({
  page,
  open,
}) => {
  await open('/explore');
  const isMoved = await page
    .locator('[id^="featured-"]')
    .first()
    .evaluate(async (card) => {
      // dispatchEvent returns false once a listener has prevented the default, so turn is true
      // exactly when the strip took the wheel for itself. Without cancelable it could never be
      // true.
      const turn = (over: Element, deltaY: number) =>
        !over.dispatchEvent(new WheelEvent('wheel', { deltaY, bubbles: true, cancelable: true }));
      const pause = () => new Promise((done) => setTimeout(done, 400));
      turn(document.body, 100);
      const inPassing = turn(card, 100);
      await pause();
      // The second turn runs only if the first was not taken, so false means that both the small
      // step of 4 and the following 60 were left to the browser.
      const byFingers = turn(card, 4) || turn(card, 60);
      await pause();
      return { inPassing, byFingers, byWheel: turn(card, 100) };
    });
  expect(isMoved).toEqual({ inPassing: false, byFingers: false, byWheel: true });
});

test('a form doesn’t move when its scrollbar appears', async ({ page, open }) => {
  await page.setViewportSize({ width: 600, height: 1200 });
  await open('/poll/new?chat=c_markets');
  const question = page.getByRole('textbox').first();
  const { x, width } = (await question.boundingBox())!;
  await page.setViewportSize({ width: 600, height: 500 });
  expect(await question.boundingBox()).toMatchObject({ x, width });
});

test.describe('signed out', () => {
  test.use({ user: undefined });

  test('a form in a column is centred', async ({ page, open }) => {
    await open('/email');
    const { x, width } = (await page.getByRole('textbox').boundingBox())!;
    // Half of the 1280 wide viewport is 640.
    expect(x + width / 2).toBe(640);
  });
});
