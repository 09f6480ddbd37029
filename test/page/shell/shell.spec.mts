/*
 * Checks the frame around the app's screens: where links lead with and without a session, how the
 * page looks before its scripts load, a switch to a right-to-left language, and recovery from
 * crashes and failed downloads. Tests choose the account, locale or text size with `test.use` and
 * start the app with `open`. Failed downloads are simulated by aborting requests in `page.route`,
 * which has to be registered before the navigation that makes those requests.
 */
import type { Route } from '@playwright/test';
import { expect, test } from '../app.mts';
import { toRead } from '../conversation.mts';

test('signed-out visitors get the welcome screen from any link that needs a session', async ({
  page,
  open,
}) => {
  await open();
  await expect(page).toHaveURL(/\/welcome$/);
  await open('/chat/lobby');
  await expect(page).toHaveURL(/\/welcome$/);
});

for (const colorScheme of ['light', 'dark'] as const) {
  test(`on a device set to ${colorScheme} the page is ${colorScheme} before its scripts load`, async ({
    browser,
    server,
  }) => {
    const page = await browser.newPage({ colorScheme });
    // Aborts addresses that end in .js, so neither the colour nor the splash can depend on a
    // script file. Inline scripts in the HTML still run.
    await page.route(/\.js$/, (route) => route.abort());
    await page.goto(server.url);
    const colour = colorScheme === 'dark' ? 'rgb(24, 34, 45)' : 'rgb(244, 245, 247)';
    await expect(page.locator('html')).toHaveCSS('background-color', colour);
    await expect(page.locator('#splash')).toBeVisible();
    await page.close();
  });
}

test.describe('on a touch screen', () => {
  test.use({ user: 'ann', hasTouch: true });

  test('an error before the first tap doesn’t vibrate, which browsers would refuse', async ({
    page,
    server,
    open,
  }) => {
    await open('/chats');
    const complaints: string[] = [];
    // Registered before the visit that fails, since a listener doesn't get earlier console
    // messages.
    page.on('console', (message) => complaints.push(message.text()));
    await page.goto(`${server.url}/c/nowhere`);
    await page.waitForURL('**/chats'); // asking the page earlier would count as a tap
    await expect(page.getByText('We couldn’t find this community')).toBeVisible();
    expect(complaints.filter((text) => text.includes('vibrate'))).toEqual([]);
  });
});

test.describe('signed in', () => {
  test.use({ user: 'ann' });

  test('links open above the tabs, so that there is a way back', async ({ page, server, open }) => {
    server.chat('lobby', { accessMode: 'subscribers' });
    for (const [link, place] of [
      ['/@acme_1', '/brand/acme_1'],
      ['/c/lobby', '/group/lobby'],
      ['/join/lobby?s=pay_1', '/join/lobby?s=pay_1'],
      ['/qr?url=a&url=b', '/qr?url=a'],
    ]) {
      await open(link);
      // Escapes the question mark, which would otherwise make the character before it optional.
      // The `$` matters for the last pair: the address has to end after `url=a`, so the second
      // `url` must be gone.
      await expect(page).toHaveURL(new RegExp(`${place?.replace('?', '\\?')}$`));
      await page.getByRole('button', { name: 'Back' }).first().click();
      await expect(page.getByRole('tab', { name: 'Communities' })).toHaveAttribute(
        'aria-selected',
        'true',
      );
      await expect(page).toHaveURL(/\/chats$/);
    }
    await open('/no/such/place');
    await page.getByRole('button', { name: 'Back to communities' }).click();
    await expect(page).toHaveURL(/\/chats$/);
  });

  test('changing the language reloads the page once, with a mirrored layout', async ({
    page,
    open,
  }) => {
    await open('/settings');
    // Left edge of a tab in pixels, or 0 if it isn't visible. Comparing two tabs before and after
    // the change shows whether the layout is mirrored.
    const place = async (name: string) =>
      (await page.getByRole('tab', { name }).boundingBox())?.x ?? 0;
    expect(await place('Communities')).toBeLessThan(await place('Profile'));
    let loads = 0;
    // Added after the first load, so the count starts with the change of language.
    page.on('load', () => (loads += 1));
    await page.getByRole('button', { name: /^Language/ }).click();
    const arabic = page.getByRole('radio', { name: 'العربية' });
    // Offline, the choice fails with a message; the same option must then work when it is clicked
    // again.
    await page.context().setOffline(true);
    await toRead(page);
    await arabic.click();
    await expect(page.getByText('No internet connection')).toBeVisible();
    await page.context().setOffline(false);
    await toRead(page);
    // Holds the request until the option shows that it is busy. Without this, a quick answer could
    // end that state before the test sees it.
    const showsWaiting = async (route: Route) => {
      await expect(arabic).toHaveAttribute('aria-busy', 'true');
      return route.continue();
    };
    await page.route('**/settings/language', showsWaiting, { times: 1 });
    await arabic.click();
    await toRead(page);
    await page.getByRole('button', { name: 'تغيير وإعادة فتح' }).click();
    await page.getByRole('button', { name: 'رجوع' }).click();
    await expect(page.getByRole('tab', { name: 'المجتمعات' })).toBeVisible();
    expect(await place('المجتمعات')).toBeGreaterThan(await place('الملف الشخصي'));
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
    await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
    await page.waitForTimeout(500); // long enough for a second reload to begin
    expect(loads).toBe(1);
  });

  test('a screen that crashes affects neither others nor the address, and can be retried', async ({
    page,
    open,
  }) => {
    await open('/showroom/failure');
    const again = page.getByRole('button', { name: 'Try again' });
    // The cause of the crash remains, so this first retry fails too and must offer another one.
    await again.click();
    await expect(again).toBeVisible();
    // Removes the cause from within the page. The flag lives in `window`, so it would be lost if
    // the page were reloaded.
    await page.evaluate(() => Object.assign(window, { isMended: true }));
    await toRead(page);
    await again.click();
    await expect(page.getByText('Mended')).toBeVisible();
    await expect(page).toHaveURL(/\/showroom\/failure$/);
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL(/\/chats$/);
  });

  test.describe('in Arabic', () => {
    test.use({ locale: 'ar' });
    for (const [name, failures, tab] of [
      ['is loaded again', 2, 'المجتمعات'],
      ['leaves the app in English', Infinity, 'Communities'],
    ] as const) {
      test(`a language file that fails to load ${name}`, async ({ page, open }) => {
        let asked = 0;
        // With 2 failures, the first two requests are aborted and the third goes through. With
        // Infinity none does, and the tabs have to appear in English.
        await page.route(/\/ar-\w+\.js$/, (route) =>
          (asked += 1) > failures ? route.continue() : route.abort(),
        );
        await open();
        await expect(page.getByRole('tab', { name: tab })).toBeVisible();
      });
    }
  });

  test('a part of the app that fails to load is loaded again', async ({ page, open }) => {
    // `times: 1` aborts only the first request, so a second attempt reaches the server.
    await page.route(/\/app2-\w+\.js$/, (route) => route.abort(), { times: 1 });
    await open();
    await expect(page.getByRole('tab', { name: 'Communities' })).toBeVisible();
  });

  test('the app opens without its fonts', async ({ page, open }) => {
    await page.route(/\.[ot]tf$/, (route) => route.abort());
    await open();
    await expect(page.getByRole('tab', { name: 'Communities' })).toBeVisible();
  });
});

test.describe('with the largest text on a small phone', () => {
  test.use({ user: 'ann', textSize: 135, viewport: { width: 360, height: 700 } });
  for (const locale of ['fr', 'ar']) {
    test.describe(locale, () => {
      test.use({ locale });
      test('the titles of the tabs aren’t cut off', async ({ page, open }) => {
        await open();
        const bar = page.getByRole('tablist').last().getByRole('tab');
        // Guards the check below, which would also pass if no tabs were found.
        await expect(bar).toHaveCount(4);
        // A box is cut off if its content is wider than its visible part. Returning the texts
        // makes a failure name the titles concerned.
        const cut = await bar.evaluateAll((tabs) =>
          tabs
            .flatMap((tab) => Array.from(tab.querySelectorAll('div')))
            .filter((box) => box.scrollWidth > box.clientWidth)
            .map((box) => box.textContent),
        );
        expect(cut).toEqual([]);
      });
    });
  }
});
