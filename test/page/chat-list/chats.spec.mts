/*
 * Exercises the chat list: long scrolling, muting, names and previews, search, touch gestures, and
 * starts from what an earlier visit has stored. A test fills the server with chats, calls open,
 * and then works on the page, sometimes changing the server while the list is showing. Functions
 * handed to evaluate, waitForFunction or addInitScript run inside the page, so they can use only
 * their arguments and the page's own objects, not the constants of this module. The tests sign in
 * as ann, except those with pictures, which use sam in a prepared world.
 */
import type { Page } from '@playwright/test';
import { expect, stored, test } from '../app.mts';
import { drag, holdUntil } from '../finger.mts';

test.use({ user: 'ann' });

/**
 * Finds rows by the sender in their preview, so a chat without a message from Bob isn't among
 * them.
 */
const rows = (page: Page) => page.getByRole('button', { name: /Bob: / });

/** Holds a row until its sheet opens. */
async function hold(page: Page, name: string) {
  // The button is released only when the sheet is there. No fixed time has to be guessed, and a
  // release that came too early would count as a click.
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).hover();
  await page.mouse.down();
  await expect(page.getByRole('dialog', { name })).toBeVisible();
  await page.mouse.up();
}

test('2,000 chats scroll without gaps, and each chip starts at the top', async ({
  page,
  server,
  open,
}) => {
  for (let i = 0; i < 2_000; i += 1) {
    server.join(`chat${i}`, 'ann');
    server.write(`chat${i}`, 'bob', `message ${i}`);
  }
  // Pinned and without messages, this chat marks the top of the list.
  server.join('first', 'ann', { pinned: true });
  await open('/chats');
  await expect(rows(page).first()).toBeVisible();
  // The wheel scrolls whatever lies under the pointer, so the pointer has to be over the list.
  await page.mouse.move(200, 400);
  const gaps: number[] = [];
  // Forty turns of 900 cover 36,000 points. Each sample is taken 30 ms after its turn, so rows
  // that are drawn late show up as gaps.
  for (let i = 0; i < 40; i += 1) {
    await page.mouse.wheel(0, 900);
    await page.waitForTimeout(30);
    gaps.push(await page.evaluate(uncovered));
  }
  // A sample looks at sixteen points, and one of them may miss a row, for example by falling
  // between two.
  expect(Math.max(...gaps)).toBeLessThan(2);
  // Of 2,000 rows fewer than 60 may exist in the document: the list has to drop those far from the
  // view.
  expect(await rows(page).count()).toBeLessThan(60);
  const first = page.getByRole('button', { name: /^first/ });
  // The top row is no longer in the document, so seeing it after the press on the chip proves that
  // the list went back to the top.
  await expect(first).toHaveCount(0);

  await page.getByRole('tab', { name: /^Groups/ }).click();
  await expect(first).toBeInViewport();
  // Chat 7 was among the first to be written to and so has one of the oldest messages. The new one
  // must bring it up into view.
  server.write('chat7', 'bob', 'news');
  await expect(page.getByRole('button', { name: /Bob: news/ })).toBeInViewport();
});

/** Counts the points down the middle of the list that show no row. */
function uncovered(): number {
  let count = 0;
  // Goes from 140 to 695 in steps of 37, which makes sixteen points.
  for (let y = 140; y < 700; y += 37) {
    const found = document.elementFromPoint(200, y)?.closest('[role=button]');
    if (!found?.getAttribute('aria-label')?.includes('Bob: ')) count += 1;
  }
  return count;
}

test('a chat can be muted from its row, and both the row and the sheet show it', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'ann');
  server.chat('lobby', { title: 'Lobby' });
  await open('/chats');
  await hold(page, 'Lobby');
  await page.getByRole('button', { name: 'Notifications' }).click();
  const sheet = page.getByRole('dialog', { name: 'Notifications' });
  await sheet.getByRole('radio', { name: 'Choose date and time' }).click();
  // A date in the past must be refused with the sheet left open, so that another choice can be
  // made in it.
  await sheet.getByRole('textbox', { name: 'Date' }).fill('2020-01-01');
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(sheet.getByText('Enter a future date and time within 365 days.')).toBeVisible();
  await sheet.getByRole('radio', { name: 'Until turned off' }).click();
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(sheet).toHaveCount(0);
  // The same as a long press.
  await page.getByRole('button', { name: /^Lobby, Muted/ }).press('ContextMenu');
  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(sheet.getByText('Muted until turned off')).toBeVisible();
});

test('a private chat has its person’s name, and isn’t shown as empty while its text loads', async ({
  page,
  server,
  open,
}) => {
  server.chat('lobby', { title: 'Lobby' });
  // Ann is the student here, so her row carries the name of the coach, Bob, and not the chat's own
  // title.
  const support = { closed: false, closesAt: Infinity, student: 'u_ann', coach: 'u_bob' };
  server.chat('sup_1', { kind: 'support', title: 'Lobby', parent: 'lobby', support });
  server.join('sup_1', 'ann');
  // The two line breaks must become a single space in the row's name.
  server.write('sup_1', 'bob', 'How can\n\nI help?');
  await open('/chats');
  await expect(
    page.getByRole('button', { name: /^Bob, Private chat · Lobby, How can I help/ }),
  ).toBeVisible();
  // The reload below starts from what the page has stored, so the chat must be in there first.
  await stored(page, '"id":"sup_1"');

  // Held before the reload, so the first rows can come only from storage.
  const news = server.hold('GET /sync');
  await page.reload();
  // A digit follows the place directly, where the text would stand: the row shows neither a
  // preview nor a remark that the chat is empty.
  await expect(page.getByRole('button', { name: /^Bob, Private chat · Lobby, \d/ })).toBeVisible();
  await news.arrived;
  news.release();
  await expect(page.getByRole('button', { name: /How can I help/ })).toBeVisible();

  await hold(page, 'Bob');
  await page.getByRole('button', { name: 'Notifications' }).click();
  const sheet = page.getByRole('dialog', { name: 'Notifications' });
  await expect(sheet.getByText('Bob', { exact: true })).toBeVisible();
});

test('a search can be typed at once, and closing it shows the whole list again', async ({
  page,
  server,
  open,
}) => {
  for (const title of ['Harbour', 'Hills']) {
    server.join(title, 'ann');
    server.chat(title, { title });
  }
  await open('/chats');
  await page.getByRole('button', { name: 'Search your communities' }).click();
  // No field is clicked first, so the letters arrive only if opening the search gives it the
  // focus.
  await page.keyboard.type('hill');
  await expect(page.getByRole('button', { name: /^Harbour/ })).toHaveCount(0);
  await expect(page.getByRole('button', { name: /^Hills/ })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page.getByRole('button', { name: /^Harbour/ })).toBeVisible();
});

test('Escape ends a search of the chats, but not from an open chat', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'ann');
  await open('/chats');
  const opener = page.getByRole('button', { name: 'Search your communities' });
  const field = page.getByRole('searchbox');
  await opener.click();
  await field.fill('lob');
  await page.getByRole('button', { name: /^lobby/ }).click();
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  // Makes sure that the chat is really open before Escape is pressed in it.
  await expect(page.getByLabel('Write a message')).toBeVisible();
  await page.keyboard.press('Escape');
  await page.goBack();
  // The Escape in the chat left the search alone; the next one, in the list, ends it and returns
  // the focus to the button.
  await expect(field).toHaveValue('lob');
  await page.keyboard.press('Escape');
  await expect(field).toHaveCount(0);
  await expect(opener).toBeFocused();
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('lifting it after a long press on a chat presses nothing in the sheet', async ({
    page,
    server,
    open,
  }) => {
    for (let i = 0; i < 12; i += 1) server.join(`chat${i}`, 'ann');
    await open('/chats');
    await expect(page.getByRole('button', { name: /^chat/ }).first()).toBeVisible();
    const mute = page.getByRole('dialog').getByRole('button', { name: 'Notifications' });
    // The finger stays at one spot low on the screen while the sheet opens, possibly right under
    // it. If lifting it pressed something, the button checked below could be gone.
    await holdUntil(page, { x: 195, y: 750 }, mute);
    await expect(mute).toBeVisible();
  });

  test('pulling the list down reloads it, scrolling doesn’t', async ({ page, server, open }) => {
    for (let i = 0; i < 30; i += 1) server.join(`chat${i}`, 'ann');
    await open('/chats');
    await expect(page.getByRole('button', { name: /^chat/ }).first()).toBeVisible();
    const asked = () => server.seen('GET /sync').length;
    // Repeated as a whole until no request falls between the two counts, since one from the start
    // would look like a reload.
    await expect(async () => {
      const before = asked(); // the start may still load
      await drag(page, { x: 195, y: 300 }, { y: -200 });
      // Goes back 150 of the 200 scrolled before, so the list stays short of its top and nothing
      // is pulled.
      await drag(page, { x: 195, y: 300 }, { y: 150 });
      expect(asked()).toBe(before);
    }).toPass();
    const before = asked();
    await drag(page, { x: 195, y: 300 }, { y: 200 });
    // The drag before this one brings the list back to its top; this one starts there and pulls.
    await drag(page, { x: 195, y: 300 }, { y: 200 });
    await expect.poll(asked).toBeGreaterThan(before);
    await expect(page).toHaveURL(/\/chats$/);
  });
});

test('a tap on the first rows counts even if the list becomes ready during it', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'ann');
  server.write('lobby', 'bob', 'hello');
  await open('/chats'); // the next start has the chat at once
  // Takes effect from the next page load on, so the first visit runs at normal speed. LATE_MS is
  // declared further down, which works because tests run after the whole module has been read.
  await page.addInitScript(delayFrames, LATE_MS);
  await page.goto('about:blank');
  // Returns as soon as the new page begins, not when it has loaded, so the tap can fall into the
  // start.
  await page.goto(`${server.url}/chats`, { waitUntil: 'commit' });
  const isRowAt = ({ x, y }: { x: number; y: number }) =>
    !!document.elementFromPoint(x, y)?.closest('#row-lobby');
  // Asks every 10 ms instead of once per frame, because frames are being delayed in this page.
  await page.waitForFunction(isRowAt, { x: 200, y: 130 }, { polling: 10 });
  await page.mouse.move(200, 130);
  await page.mouse.down();
  // Holds the button down for as long as the work is delayed, so the list becomes ready between
  // press and release. If the row were replaced then, the browser would send it no click.
  await page.waitForTimeout(LATE_MS);
  await page.mouse.up();
  await page.waitForURL('**/chat/lobby');
});

const LATE_MS = 300;

/** Runs in the page: delays the work after each frame, as on a cheap phone. */
function delayFrames(late: number) {
  // Keeps the browser's own function before it is replaced, bound to the window that it must be
  // called on.
  const soon = window.requestAnimationFrame.bind(window);
  // The time is read when the frame comes and handed on, so the late callback still gets the time
  // of its frame.
  window.requestAnimationFrame = (act) => soon(() => setTimeout(act, late, performance.now()));
}

test.describe('with pictures', () => {
  test.use({ world: 'lively', user: 'sam' });

  test('a start shows at once the pictures that the last one showed', async ({ page, open }) => {
    // Runs before the page's own scripts, so even texts that show for a moment are noted. A reload
    // starts with an empty set.
    await page.addInitScript(() => {
      const seen = new Set<string | null>();
      Object.assign(window, { seen });
      new MutationObserver((changes) => {
        for (const { addedNodes } of changes)
          for (const node of addedNodes)
            if (node instanceof Element)
              for (const text of node.querySelectorAll('[aria-hidden] > *'))
                seen.add(text.textContent);
      }).observe(document, { childList: true, subtree: true });
    });
    const hadInitials = () =>
      page.evaluate(() => (window as never as { seen: Set<string> }).seen.has('WP'));
    // A request has its name too.
    const chat = page.getByRole('button', { name: /^Weekend Photographers, Jonas/ });
    await open('/chats');
    await expect(chat).toBeVisible();
    // The first start has no pictures yet and must show initials. This also proves that the
    // observer notices them, without which the check after the reload would mean nothing.
    expect(await hadInitials()).toBe(true);
    await expect(async () => {
      await page.reload();
      await expect(chat.locator('img').first()).toBeVisible();
      expect(await hadInitials()).toBe(false);
    }).toPass({ intervals: [2_500] }); // pictures are noted a moment after they have loaded
  });
});
