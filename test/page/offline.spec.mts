/*
 * Takes the network or single answers away from a conversation and checks that written texts are
 * neither lost, doubled nor hidden. The browser context cuts the page off, while the local server
 * drops, refuses or falsifies chosen calls until these faults are lifted. The results are then
 * read from both sides: from the page and from the texts that the server holds.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app.mts';
import { en, field, message, PAGE, POST, write } from './conversation.mts';

/** Counts the frames from now on in which a text is missing from the page. */
async function countMisses(page: Page, text: string): Promise<() => Promise<number>> {
  await page.evaluate((wanted) => {
    const count = { misses: 0 };
    // Looking in every frame also catches a text that vanishes for an instant, which repeated
    // assertions would miss. The count lives on window so that the returned function can read it
    // in a later call.
    const look = () => {
      if (!document.body.innerText.includes(wanted)) count.misses += 1;
      requestAnimationFrame(look);
    };
    look();
    Object.assign(window, { count });
  }, text);
  return () =>
    page.evaluate(() => (window as unknown as { count: { misses: number } }).count.misses);
}

test.use({ user: 'bob' });

for (const unread of [0, 90]) {
  test(`texts written in a chat first opened offline, with ${unread} unread messages, stay visible`, async ({
    page,
    context,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    server.fill('lobby', ['ann'], 100);
    server.readBy('lobby', 'bob', 100 - unread);
    // The wait is set up before the page opens, as the request could otherwise pass unnoticed.
    // Going offline before it would leave the conversation without its code.
    const isLoaded = page.waitForRequest(/\/ChatInfo-/); // the last code that a conversation needs
    await open('/chats');
    await isLoaded;
    await context.setOffline(true);
    await message(page, 'lobby').click();
    await expect(message(page, en['api.offline'])).toBeVisible();

    await write(page, 'mine');
    await expect(message(page, 'mine')).toBeInViewport({ ratio: 1 });
    await expect(message(page, en['api.offline'])).toBeHidden();
    const misses = await countMisses(page, 'mine');
    await write(page, 'mine too');
    await expect(message(page, 'mine too')).toBeInViewport({ ratio: 1 });

    await context.setOffline(false);
    await expect(message(page, '100')).toBeInViewport({ timeout: 20_000 });
    await expect.poll(() => server.textsIn('lobby').slice(-2)).toEqual(['mine', 'mine too']);
    await page.waitForTimeout(1_000);
    const places: number[] = [];
    for (const text of ['100', 'mine', 'mine too']) {
      await expect(message(page, text)).toBeInViewport({ ratio: 1 });
      // A second match would mean that the local copy stayed beside the one from the server.
      await expect(page.getByText(text, { exact: true })).toHaveCount(1);
      places.push((await message(page, text).boundingBox())!.y);
    }
    // The tops were collected in the expected order, so they must already be sorted from top to
    // bottom.
    expect(places).toEqual(places.toSorted((a, b) => a - b));
    expect(await misses()).toBe(0);
  });
}

test('a refused text returns to the field, or stays in the chat if the field is in use', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 3);
  server.readBy('lobby', 'bob', 3);
  const lift = server.loseRequest(PAGE, Infinity);
  // Two refusals are needed: the first brings the text back into the empty field, the second meets
  // a field that is in use.
  server.refuse(POST, 403, 'links_not_allowed', { times: 2 });
  await open('/chat/lobby');
  await write(page, 'mine');
  await expect(field(page)).toHaveValue('mine');
  let begin = () => {};
  // Holds the second sending back until the next text has been typed. Otherwise the refusal could
  // arrive while the field is still empty, and the text would return to it as before.
  const isNextBegun = new Promise<void>((begun) => (begin = begun));
  await page.route(/\/messages$/, async (route) => {
    await isNextBegun;
    await route.continue();
  });
  await field(page).press('Enter');
  await expect(field(page)).toHaveValue('');
  await field(page).fill('the next');
  begin();
  await expect(page.getByText(en['Bubble.couldntSendTapToRetryBubble'])).toBeVisible();
  await expect(field(page)).toHaveValue('the next');
  lift();
  server.cutSockets();
  await expect(message(page, '3')).toBeInViewport();
  await expect(message(page, 'mine')).toBeInViewport();
});

test('a false answer that everything is gone doesn’t outlast the next start', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.answerPage('*', { status: 410, times: Infinity }); // browsers cache this answer for good
  await open('/chats');
  // The first start must really have met the false answer before the faults are lifted, or the
  // second start would prove nothing.
  await expect.poll(() => server.seen('GET /sync').length).toBeGreaterThan(0);
  server.liftFaults();
  await open('/chats');
  await expect(message(page, 'lobby')).toBeVisible();
});

test('an unsent text is sent as soon as the browser has a network again', async ({
  page,
  context,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  await open('/chat/lobby');
  await expect(field(page)).toBeVisible();
  await context.setOffline(true);
  server.disconnect();
  await write(page, 'from the tunnel');
  await page.waitForTimeout(10_000); // by now the app itself waits 9.6 seconds between two tries
  server.reconnect();
  await context.setOffline(false);
  // Two seconds are well below the app's own waiting time, so the sending has to be prompted by
  // the returning network.
  await expect.poll(() => server.textsIn('lobby'), { timeout: 2_000 }).toEqual(['from the tunnel']);
});
