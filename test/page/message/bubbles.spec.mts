/*
 * Opens message bubbles in the showroom and in real chats, and checks how they answer to mouse,
 * keyboard and finger and how their texts are laid out. Showroom tests read the notices that the
 * page prints after a gesture. Chat tests first put members and messages into the local server and
 * then open the conversation, so the seeding has to precede the opening. Many layout checks
 * measure rectangles in the browser, because overlapping, overhanging or clipped text can still
 * count as visible.
 */
import type { Locator, Page } from '@playwright/test';
import { storeFile } from '../../../server/api/media';
import { landscape } from '../../../server/lively/drawing';
import { expect, test } from '../app.mts';
import { en } from '../conversation.mts';
import { drag } from '../finger.mts';

const timeline = (page: Page) => page.getByTestId('bubbles runs');
/**
 * The last match is taken because the same words can also stand in the timeline, as the name in
 * the test below does.
 */
const notice = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).last()).toBeInViewport();

/** Swipes with one finger by `to` points to the right. */
async function pull(page: Page, target: Locator, to: number) {
  // The swipe starts in the middle of the target, and a negative distance goes to the left.
  const { x, y, width, height } = (await target.boundingBox())!;
  await drag(page, { x: x + width / 2, y: y + height / 2 }, { x: to });
}

test('a mouse can like a message, open its menu and press its parts', async ({ page, open }) => {
  await open('/showroom?part=bubbles');
  const words = timeline(page)
    .getByText(/People you mute/)
    .first();
  await words.click();
  await notice(page, /^quick reactions at/);
  await words.dblclick();
  await notice(page, 'burst of ❤️');
  await words.click({ button: 'right' });
  await notice(page, /^menu at/);
  await timeline(page).getByRole('button', { name: 'Layla Haddad' }).first().click();
  await notice(page, 'Layla Haddad');
  // Enter on the focused bubble has to open the same menu as the right mouse button.
  await timeline(page)
    .getByRole('button', { name: /People you mute/ })
    .first()
    .press('Enter');
  await notice(page, /^menu at/);
});

/** Runs in the browser: returns words that overlap. */
function covered(): string[] {
  // The function is handed to page.evaluate, which sends only its source, so it can't use anything
  // from outside its own body. It first collects the rectangles of each visible text and then
  // compares every pair once.
  const seen: { text: string; places: DOMRect[] }[] = [];
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    const text = data.trim(); // without the spaces that keep room for the time
    if (!text || !parentElement?.checkVisibility({ visibilityProperty: true })) continue;
    const range = document.createRange();
    // Only the trimmed part is measured: in '  ok ' the text begins at 2, so the range goes from 2
    // to 4.
    range.setStart(texts.currentNode, data.indexOf(text));
    range.setEnd(texts.currentNode, data.indexOf(text) + text.length);
    // A wrapped text gives separate rectangles for its lines. One box around them all would also
    // cover the free space beside a short last line, where the time may stand.
    seen.push({ text, places: [...range.getClientRects()] });
  }
  // The smaller right edge minus the larger left edge is the shared width, and it is negative if
  // the two lie apart. Up to 1 pixel across and 4 pixels down are tolerated, since line boxes are
  // taller than their glyphs.
  const meet = (a: DOMRect, b: DOMRect) =>
    Math.min(a.right, b.right) - Math.max(a.left, b.left) > 1 &&
    Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 4;
  // Starting after the own index avoids comparing a text with itself and reporting a pair twice.
  // The joined words make a failed expectation readable.
  return seen.flatMap((one, index) =>
    seen
      .slice(index + 1)
      .filter((other) => one.places.some((a) => other.places.some((b) => meet(a, b))))
      .map((other) => `${one.text} / ${other.text}`),
  );
}

for (const locale of ['ar', 'en']) {
  test.describe(`in ${locale}`, () => {
    test.use({ locale, user: 'ann' });

    test('the time doesn’t overlap a message without letters', async ({ page, server, open }) => {
      // Digits, signs and emoji have no strong writing direction, so the direction of the line has
      // to come from elsewhere. The last text does have letters, but its final line is only
      // digits.
      const texts = [
        '2417.50',
        '+966 50 123 4567',
        '100%',
        '👍😂',
        '1\n2\n3',
        '؟؟',
        'السعر:\n2417',
      ];
      server.join('lobby', 'ann');
      for (const text of texts) server.write('lobby', 'bob', text);
      await open('/chat/lobby');
      // Without this wait an empty page would pass, because it has no words that could overlap.
      await expect(page.getByText('4567').last()).toBeVisible();
      await expect.poll(() => page.evaluate(covered)).toEqual([]);
    });
  });
}

// The sign turns the distances below around: 100 * reading is a swipe to the right in English and
// to the left in Arabic.
for (const { locale, words, reading } of [
  { locale: 'en', words: /People you mute/, reading: 1 },
  { locale: 'ar', words: /من تكتم/, reading: -1 },
]) {
  test.describe(`in ${locale}`, () => {
    test.use({ locale, hasTouch: true });

    test('a swipe in the reading direction replies to a message', async ({ page, open }) => {
      // An init script runs before the page's own scripts, so the stored direction is there when
      // the app starts. It is forced for Arabic only.
      await page.addInitScript((force) => {
        localStorage.setItem('layout-direction', JSON.stringify({ force }));
      }, locale === 'ar');
      await open('/showroom?part=bubbles');
      const message = timeline(page).getByText(words).first();
      // Neither a long swipe against the reading direction nor a short one of 50 along it may
      // reply; 100 along it must.
      await pull(page, message, -100 * reading);
      await pull(page, message, 50 * reading);
      // An absent text is found absent at once, so a late reply gets time to show up first.
      await page.waitForTimeout(300);
      await expect(page.getByText(/reply to/)).toHaveCount(0);
      await pull(page, message, 100 * reading);
      await notice(page, /reply to/);
    });

    test('the user’s own messages are on the right', async ({ page, open }) => {
      await open('/showroom?part=bubbles');
      const own = page.getByTestId('bubbles states').getByText(words).first();
      const { x, width } = (await own.boundingBox())!;
      // This holds for both languages: the right edge has to be within 40 pixels of the window's
      // edge even where the text runs from right to left.
      expect(x + width).toBeGreaterThan(page.viewportSize()!.width - 40);
    });
  });
}

test.describe('signed in', () => {
  test.use({ user: 'bob' });

  test.describe('with a finger', () => {
    test.use({ hasTouch: true, isMobile: true });

    test('a short message shows its sender’s role in full, and a tap on its text isn’t one on the name', async ({
      page,
      server,
      open,
    }) => {
      server.join('lobby', 'ann', { role: 'owner' });
      server.join('lobby', 'bob');
      server.write('lobby', 'ann', 'ok');
      await open('/chat/lobby');
      const role = page.getByText('Owner', { exact: true }).last();
      await expect(role).toBeVisible();
      // Text that is cut off makes the scroll width larger than the client width; a difference of
      // 1 can come from rounding.
      expect(await role.evaluate((one) => one.scrollWidth - one.clientWidth)).toBeLessThan(2);

      const { x, y } = (await page.getByText('ok', { exact: true }).last().boundingBox())!;
      // The tap lands just inside the upper left corner of the text, where it is closest to the
      // name above.
      await page.touchscreen.tap(x + 5, y + 4);
      await expect(page.getByRole('button', { name: '🔥' })).toBeVisible();
      // The reactions are awaited first, so the tap has already been answered when the menu of the
      // name is ruled out.
      await expect(page.getByText('Hide their messages for me here')).toHaveCount(0);
    });
  });

  test('a very long name above a sticker ends within the message', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    server.user('ann').name = 'Ann '.repeat(20);
    const media = { url: `${server.url}/sticker.gif`, w: 200, h: 200 };
    server.write('lobby', 'ann', '', { kind: 'sticker', media });
    await open('/chat/lobby');
    // Positive if the name sticks out beyond the right edge of its own bubble. The name has 80
    // characters, far more than fit above a sticker 200 wide.
    const overhang = (name: HTMLElement) =>
      name.getBoundingClientRect().right -
      name.closest('[data-bubble]')!.getBoundingClientRect().right;
    const name = page.getByText(/^Ann Ann/).last();
    await expect(name).toBeVisible();
    expect(await name.evaluate(overhang)).toBeLessThanOrEqual(0);
  });

  test('a private picture is loaded once, with the session, and can be opened', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'ann', { role: 'owner' });
    server.join('lobby', 'bob');
    server.chat('lobby', { privateMsg: true });
    const { key } = storeFile(server.world, {
      type: 'image/png',
      bytes: landscape(3, 90, 60),
      chat: 'lobby',
      owner: 'u_ann',
      secret: true,
    });
    const media = { key, w: 90, h: 60 };
    server.write('lobby', 'ann', '', { kind: 'image', media, thread: 'u_bob' });
    // Has one entry for each request of the file, true if it carried the session. The single
    // comparison with [true] therefore checks both the number of loads and the header. The
    // listener has to be set before the chat opens.
    const asked: boolean[] = [];
    page.on('request', (request) => {
      if (request.url().endsWith(key)) asked.push(!!request.headers().authorization);
    });

    await open('/chat/lobby');
    const picture = page.getByRole('button', { name: /^Photo/ });
    // The natural width is 0 until the picture has been decoded, so 90 proves that the bytes
    // arrived and not just that an element exists.
    const isDrawn = () =>
      picture.locator('img').evaluate((img: HTMLImageElement) => img.naturalWidth);
    await expect.poll(isDrawn).toBe(90);
    server.write('lobby', 'ann', 'and a word'); // renders the timeline again
    await expect(page.getByText('and a word').first()).toBeVisible();
    expect(asked).toEqual([true]);

    await picture.click();
    await expect(page).toHaveURL(/\/viewer\?/);
    await expect(page.getByRole('img', { name: 'Photo' })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(page).toHaveURL(/\/chat\/lobby$/);
  });
});

test.describe('with autoplay off', () => {
  test.use({ user: 'sam', world: 'lively' });

  test('a GIF doesn’t move until it is pressed', async ({ page, open }) => {
    // The setting comes in through the address and has to outlast the move to the chats, so this
    // page must be opened first.
    await open(`/showroom?part=none&prefs=${encodeURIComponent('{"autoplayGif":false}')}`);
    await expect(page.locator('[data-kept-size]')).toBeAttached();
    await open('/chats');
    // A request has its name too.
    await page.getByRole('button', { name: /^Weekend Photographers, Jonas/ }).click();
    const gif = page.getByRole('button', { name: en['media.animatedGif'] });
    const tag = gif.getByText(en['Bubble.gifBubble']);
    await expect(tag).toBeAttached();
    await gif.scrollIntoViewIfNeeded();
    await page.waitForTimeout(500); // until it has settled
    // Two screenshots are compared byte by byte, so any movement counts, even that of scrolling.
    // That is why the chat has to settle before the first call.
    const isStill = async () => {
      const before = await gif.screenshot();
      await page.waitForTimeout(300);
      return before.equals(await gif.screenshot());
    };
    expect(await isStill()).toBe(true);
    await gif.click();
    await expect(tag).toBeHidden();
    expect(await isStill()).toBe(false);
  });
});

test.describe('in an Arabic line', () => {
  test.use({ user: 'ann', locale: 'ar' });

  test('a quoted link is cut off at its end', async ({ page, server, open }) => {
    server.join('lobby', 'ann');
    server.write('lobby', 'bob', 'كل شيء هنا: https://kelvor.example/weekend/photography/lessons');
    server.write('lobby', 'bob', 'شكرا', { replyTo: 1 });
    await open('/chat/lobby');
    // The ellipsis must come after the start of the link, so the cut is at its end. An invisible
    // direction mark is allowed in front.
    await expect(page.getByText(/^كل شيء هنا: \u2066?https:.*…/).last()).toBeVisible();
  });

  test('a forwarded message’s origin is cut off at its end', async ({ page, server, open }) => {
    server.join('lobby', 'ann');
    await page.setViewportSize({ width: 360, height: 740 });
    const fwd = { name: 'Maximiliana von Hohenlohe-Langenburg, Harbour District' };
    server.write('lobby', 'bob', 'شكرا', { fwd });
    await open('/chat/lobby');
    await expect(page.getByText(/^إعادة توجيه من .*Maximiliana.*…/).last()).toBeVisible();
  });

  test('all texts of an English page’s preview start on the left', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'ann');
    server.write('lobby', 'bob', 'https://example.com/harbour-lights');
    await open('/chat/lobby');
    const preview = page.getByRole('link', { name: /Harbour lights/ });
    // The surrounding \W* lets invisible direction marks through.
    const texts = [/^\W*example\.com\W*$/, /^\W*Harbour lights\W*$/, /^\W*What example\.com/];
    const starts = await Promise.all(
      texts.map(async (text) => {
        const words = preview.getByText(text);
        return words.evaluate((element) => {
          const range = document.createRange();
          // The range measures the words themselves. The element could be as wide as the preview
          // and would then start at the same place however its text is aligned.
          range.selectNodeContents(element);
          return Math.round(range.getBoundingClientRect().left);
        });
      }),
    );
    expect(new Set(starts).size).toBe(1);
  });
});
