/*
 * Tries the parts of the showroom in a browser: mirroring in Arabic, focus in windows, taps and
 * clicks beside them, notices, and texts that get cut off. It uses Playwright's own `test` with a
 * server started in `beforeAll`, whose address `show` needs, so `show` can be called only within
 * tests. Each test opens one part through `show` and then mostly measures boxes and styles, as
 * mirrored or clipped content would still count as visible.
 */
import { type BrowserContextOptions, expect, type Page, test } from '@playwright/test';
import { type LocalServer, startServer } from '../../../server/index';
import { PAGES } from '../app.mts';

let server: LocalServer;

test.beforeAll(async () => {
  server = await startServer({ pages: PAGES });
});
test.afterAll(() => server.close());

type Language = 'en' | 'ar';

async function show(page: Page, part: string, language: Language = 'en', size = 100) {
  // The script runs before the page's own ones on each navigation, so the direction is already
  // stored when the layout is first made. For English it stores `false`.
  await page.addInitScript((force) => {
    localStorage.setItem('layout-direction', JSON.stringify({ force }));
  }, language === 'ar');
  await page.goto(`${server.url}/showroom?part=${part}&size=${size}`);
  await expect(page.getByTestId('parts')).toBeVisible();
  // Widths measured before the fonts have loaded would be those of a fallback font.
  await page.evaluate(() => document.fonts.ready);
}

const centre = async (page: Page, name: string) => {
  const box = await page.getByText(name, { exact: true }).first().boundingBox();
  return box ? box.x + box.width / 2 : NaN;
};

const inLanguage = (locale: Language): BrowserContextOptions => ({ locale });

test.describe('in Arabic', () => {
  test.use(inLanguage('ar'));

  test('the layout is mirrored, and data is not', async ({ page }) => {
    await show(page, 'texts', 'ar');
    const digits = await Promise.all(['1', '2', '3'].map((digit) => centre(page, digit)));
    // Digits have to run from left to right in Arabic too: centres like 40, 50, 60 equal their
    // sorted copy, while 60, 50, 40 would not. The copy is needed because `sort` works in place;
    // without it the list would be compared with itself and always match.
    expect(digits).toEqual([...digits].sort((a, b) => a - b));

    await show(page, 'headers', 'ar');
    const back = page.getByRole('button', { name: 'رجوع' }).first();
    expect((await back.boundingBox())?.x).toBeGreaterThan(300);
    expect(await back.locator('svg').evaluate((svg) => svg.parentElement?.style.transform)).toBe(
      '',
    );

    await show(page, 'overlays', 'ar');
    await page.getByRole('button', { name: 'menu' }).click();
    // Polled because the menu may still move while it opens. It ends up 8 pixels from the left
    // edge.
    await expect.poll(async () => (await page.getByRole('menu').boundingBox())?.x).toBe(8);
  });

  test('a line that is cut off keeps or drops a number as a whole', async ({ page }) => {
    await show(page, 'texts', 'ar');
    const number = page.getByText('2025/06/12', { exact: true });
    // An inline block counts as one unit when a line is cut, so the dots replace all of the number
    // and never a part of it.
    await expect(number.first()).toHaveCSS('display', 'inline-block');
  });

  test('chips start at the right, and fade where more are hidden', async ({ page }) => {
    await show(page, 'chips', 'ar');
    const strip = page.getByTestId('strip');
    // Takes the elements beside the strip as its fades and names each by its position. At the
    // start more chips are hidden only at the left, and after scrolling to the last one only at
    // the right.
    const fades = () =>
      strip.evaluate((node) =>
        Array.from(node.parentElement?.children ?? [])
          .filter((one) => one !== node)
          .map((fade) => (fade.getBoundingClientRect().x > 100 ? 'right' : 'left')),
      );
    expect((await strip.getByRole('tab').first().boundingBox())?.x).toBeGreaterThan(300);
    expect(await fades()).toEqual(['left']);
    await strip.getByRole('tab').last().scrollIntoViewIfNeeded();
    await expect.poll(fades).toEqual(['right']);

    await strip.getByRole('tab').first().focus();
    const chips = await strip.getByRole('tab').count();
    // Starts at 1 because the first chip has the focus already: five chips take four presses. In a
    // mirrored strip the left arrow leads onwards, and each chip reached must be wholly in view.
    for (let i = 1; i < chips; i += 1) {
      await page.keyboard.press('ArrowLeft');
      await expect(page.locator(':focus')).toBeInViewport({ ratio: 1 });
    }
  });
});

test('the focus moves into a sheet, stays there, and returns', async ({ page }) => {
  await show(page, 'overlays');
  const opener = page.getByRole('button', { name: 'actions' });
  // The opener is focused and pressed by key, as it is where the focus must return in the end.
  await opener.focus();
  await page.keyboard.press('Enter');
  const sheet = page.getByRole('dialog', { name: 'Notifications' });
  await expect(sheet.getByRole('button', { name: 'Notifications' })).toBeFocused();
  // Back from the first button leads to the last one in the sheet, and not out to the page behind
  // it.
  await page.keyboard.press('Shift+Tab');
  await expect(sheet.getByRole('button', { name: 'Delete' })).toBeFocused();

  // A dialog above the sheet: Escape closes one at a time.
  await page.keyboard.press('Enter');
  const question = page.getByRole('dialog', { name: 'Delete this group?' });
  await expect(question.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await expect(sheet).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(sheet).toBeHidden();
  await expect(opener).toBeFocused();
});

test.describe('by touch', () => {
  // `tap` throws in Playwright unless the context has touch.
  test.use({ hasTouch: true, isMobile: true });

  for (const motion of ['no-preference', 'reduce'] as const) {
    test(`a tap beside a window doesn’t press what is beneath it, motion: ${motion}`, async ({
      page,
    }) => {
      await page.emulateMedia({ reducedMotion: motion });
      await show(page, 'overlays');
      const beneath = page.getByRole('button', { name: 'menu', exact: true });
      // The place is measured while nothing is open yet. The same point, 10 pixels inside the
      // menu's button, then serves for all three windows.
      const { x, y } = (await beneath.boundingBox()) ?? { x: 0, y: 0 };
      for (const [name, role] of [
        ['menu', 'menu'],
        ['actions', 'dialog'],
        ['dialog', 'dialog'],
      ] as const) {
        await page.getByRole('button', { name, exact: true }).tap();
        await expect(page.getByRole(role)).toBeVisible();
        await page.waitForTimeout(350); // until it has opened
        await page.touchscreen.tap(x + 10, y + 10);
        await page.waitForTimeout(600); // time to close, and to open what was pressed
        // None may be left: neither the window that the tap should close, nor a menu opened by a
        // tap that went through to the button.
        await expect(page.locator('[aria-modal=true]')).toHaveCount(0);
      }
    });
  }
});

test('a double click that closes a window doesn’t press what is beneath it', async ({ page }) => {
  await show(page, 'overlays');
  const beneath = page.getByRole('button', { name: 'form', exact: true });
  const { x, y } = (await beneath.boundingBox()) ?? { x: 0, y: 0 };
  await page.getByRole('button', { name: 'menu', exact: true }).click();
  await expect(page.getByRole('menu')).toBeVisible();
  // The first click closes the menu, so the second may arrive when nothing covers the button for
  // the form any more.
  await page.mouse.dblclick(x + 10, y + 10);
  await page.waitForTimeout(600); // what was pressed would open
  await expect(page.locator('[aria-modal=true]')).toHaveCount(0);
});

test('notices show above an open sheet', async ({ page }) => {
  await show(page, 'overlays');
  await page.getByRole('button', { name: 'actions' }).click();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('button', { name: 'Notifications' }).click();
  // Looked up within the sheet, so a notice shown elsewhere on the page wouldn't be found.
  await expect(sheet.getByText('Your changes are saved')).toBeInViewport({ ratio: 1 });
});

test('a notice covers nothing of a short sheet', async ({ page }) => {
  await show(page, 'overlays');
  await page.getByRole('button', { name: 'form' }).click();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('button', { name: 'Cancel' }).click();
  const notice = sheet.getByText('No connection');
  const title = sheet.getByRole('heading', { name: 'Notifications' });
  await expect
    .poll(async () => {
      const [words, top] = [await notice.boundingBox(), await title.boundingBox()];
      // The lower edge of the words must be above the title: words at 20 with a height of 30 end
      // at 50, so the title has to start below that. If either box is missing the result isn't
      // `true`, and the poll goes on.
      return words && top && words.y + words.height < top.y;
    })
    .toBe(true);
});

test('a switch can be toggled by mouse and by keys', async ({ page }) => {
  await show(page, 'rows');
  const row = page.getByRole('switch', { name: 'Notifications' });
  await expect(row).toBeChecked();
  await page.getByText('Sounds, previews').nth(1).click();
  await expect(row).not.toBeChecked();
  await row.press(' ');
  await expect(row).toBeChecked();
});

/** Returns texts that are partly hidden, unless they end in dots. */
const cutTexts = (page: Page) =>
  page.evaluate(() => {
    // Keeps elements with a `dir` that have text and contain no `div`, so containers aren't
    // measured as texts, and leaves out what is hidden from screen readers.
    const texts = Array.from(document.querySelectorAll<HTMLElement>('body [dir]')).filter(
      (node) =>
        node.innerText.trim() && !node.querySelector('div') && !node.closest('[aria-hidden]'),
    );
    return texts.flatMap((text) => {
      const style = getComputedStyle(text);
      const own = text.getBoundingClientRect();
      // Dots appear only if the overflow is clipped as well, so the style alone is no excuse for a
      // long text.
      const endsInDots = style.textOverflow === 'ellipsis' && style.overflow !== 'visible';
      // One pixel is allowed for rounding: in a width of 120, a content of 121 passes and 122 is
      // reported.
      const tooLong = !endsInDots && text.scrollWidth > text.clientWidth + 1;
      let outside = own.left < -1 || own.right > innerWidth + 1;
      for (let box = text.parentElement; box; box = box.parentElement) {
        const { overflowX, overflowY } = getComputedStyle(box);
        // The climb ends at a box that scrolls, since the user can scroll to what lies beyond it,
        // and at a dialog, so a window isn't compared with the boxes around it. Neither box is
        // measured itself.
        if (/auto|scroll/.test(overflowX + overflowY) || box.role === 'dialog') break;
        const around = box.getBoundingClientRect();
        outside ||= own.top < around.top - 1 || own.bottom > around.bottom + 1;
        outside ||= own.left < around.left - 1 || own.right > around.right + 1;
      }
      return tooLong || outside ? [text.innerText] : [];
    });
  });

for (const language of ['en', 'ar'] as const) {
  test.describe(`at the largest text, ${language}`, () => {
    test.use({ ...inLanguage(language), viewport: { width: 360, height: 800 } });

    for (const part of ['texts', 'buttons', 'rows', 'chats', 'headers', 'states', 'pictures']) {
      test(`nothing is cut off in ${part}`, async ({ page }) => {
        await show(page, part, language, 150);
        expect(await cutTexts(page)).toEqual([]);
      });
    }

    test('nothing is cut off in windows above a screen', async ({ page }) => {
      for (const name of ['menu', 'actions', 'form', 'dialog', 'failure']) {
        // Loads the page anew for each name, so the window from the round before is gone.
        await show(page, 'overlays', language, 150);
        await page.getByRole('button', { name, exact: true }).click();
        await page.waitForTimeout(400); // until it shows; it may still move
        // Polled because a moving window can stick out for a moment. The name is passed as the
        // message, which tells which window failed.
        await expect.poll(() => cutTexts(page), name).toEqual([]);
      }
    });
  });
}
