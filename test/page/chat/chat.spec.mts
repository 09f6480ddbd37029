/*
 * These tests check what a chat shows and where it stands while messages, pictures, bars and
 * accounts arrive late, fail or come from other people. Each one prepares the server, opens the
 * page as a user and compares what is visible with what the server holds. To produce bad timing,
 * requests are lost, refused, delayed or held, often until the test calls a function it got back.
 * A jump can be over before an assertion looks, so the tests about movement start a watcher inside
 * the page first and read its notes at the end.
 */
import type { Browser, Page } from '@playwright/test';
import { expect, stored, test } from '../app.mts';
import {
  button,
  en,
  field,
  isLive,
  message,
  PAGE,
  toLatest,
  toReturn,
  write,
} from '../conversation.mts';

/** Signs another person in at their own computer. */
async function signInElsewhere(browser: Browser, address: string, email: string): Promise<Page> {
  // A new context has its own cookies and storage, so this person's session doesn't mix with that
  // of the test's own page.
  const page = await (await browser.newContext()).newPage();
  await page.goto(address);
  await button(page, en['welcome.continueWithEmailWelcome']).click();
  await page.getByLabel(en['email.whatsYourEmailAddressEmail']).fill(email);
  await page.keyboard.press('Enter');
  await page.getByLabel(en['emailAccounts.codeLabel']).fill('123456');
  await page.waitForURL('**/chats');
  return page;
}

/** Notes a text's place in each frame that shows it. The returned function gives the heights. */
async function watchPlaces(page: Page, text: string): Promise<() => Promise<number[]>> {
  await page.evaluate((wanted) => {
    const places = new Set<number>();
    // This box exists only to be resized, which makes the observer below run. Its fixed position
    // keeps it from pushing the page's content about.
    const box = document.body.appendChild(document.createElement('div'));
    box.style.position = 'fixed';
    const look = () => {
      const words = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      while (words.nextNode()) {
        const around = words.currentNode.parentElement!;
        // The trimmed text must match as a whole, and copies of it inside a button are passed
        // over, so that their places don't mix with the message's.
        if (words.currentNode.nodeValue?.trim() !== wanted || around.closest('button')) continue;
        // Text that is laid out but still fully transparent doesn't count, so movement before the
        // chat is shown is allowed.
        if (!around.checkVisibility({ opacityProperty: true })) continue;
        // Rounding folds tiny differences together: tops of 300.2 and 300.4 both give 300. Text
        // that stays still leaves one entry in the set, however many frames show it.
        places.add(Math.round(around.getBoundingClientRect().top));
      }
    };
    // Runs when a frame has been laid out, just before it is painted.
    new ResizeObserver(look).observe(box);
    const frame = (time: number) => {
      // The width runs from 1 to 7 pixels. At a time of 1000 it is 7, and at 1016 it is 2, so the
      // size changes from one frame to the next and the observer is called again.
      box.style.width = `${1 + (Math.round(time) % 7)}px`;
      requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
    // The set is kept on the window so that a later call can read it. A full page load would drop
    // it, so the steps that are watched must stay within the page.
    Object.assign(window, { places });
  }, text);
  // The set is turned into an array before it leaves the page. The heights come in the order in
  // which they were first seen.
  return () => page.evaluate(() => [...(window as unknown as { places: Set<number> }).places]);
}

test.use({ user: 'bob' });

test('two people can chat, and see each other typing', async ({ page, browser, server, open }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  await open('/chat/lobby');
  const ann = await signInElsewhere(browser, server.url, 'ann@kelvor.test');
  await ann.goto(`${server.url}/chat/lobby`);
  // Both people have to be live before the first key is typed, or the typing notice could pass
  // before Ann is there to see it.
  for (const name of ['ann', 'bob']) await isLive(server, name, 'lobby');

  // The text is typed key by key and not filled in at once, as a user would do it, and the notice
  // is checked before anything is sent.
  await field(page).pressSequentially('hello');
  await expect(ann.getByText(/is typing/)).toBeVisible();
  await button(page, en['privateRequests.sendMessage']).click();
  await expect(message(ann, 'hello')).toBeVisible();
  await expect(ann.getByText(/is typing/)).toBeHidden();

  await message(ann, 'hello').click({ button: 'right' });
  await ann.getByRole('menuitem', { name: en['chat.touch.reply'] }).click({ timeout: 5000 });
  await write(ann, 'hello yourself');
  await expect(message(page, 'hello yourself')).toBeVisible();
  // Comparing the whole list also shows that nothing was sent twice and that the reply went out
  // without the quoted text.
  expect(server.textsIn('lobby')).toEqual(['hello', 'hello yourself']);
});

test('a chat opens at the first unread message, and reading it is reported to the server', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 300);
  // With 250 of 300 read, the chat must open at 251, and the divider belongs just above it.
  server.readBy('lobby', 'bob', 250);
  await open('/chat/lobby');

  const divider = message(page, en['chat.unreadDivider']);
  await expect(divider).toBeInViewport();
  await expect(message(page, '251')).toBeInViewport();
  // Being in view is not enough: the divider has to be near the top, so that the unread messages
  // fill the space below it.
  expect((await divider.boundingBox())!.y).toBeLessThan(200);
  await expect.poll(() => server.seen('POST /chats/:id/read').length).toBeGreaterThan(0);

  await toLatest(page).click();
  await expect(message(page, '300')).toBeInViewport();
  await expect(toLatest(page)).toBeHidden();
  // Reports for messages passed on the way may come first, so the last one is polled until it
  // names 300.
  await expect.poll(() => server.seen('POST /chats/:id/read').at(-1)?.body).toEqual({ seq: 300 });
});

// Here shown is the message whose place is watched after the chat is opened again. With 60 read
// and 30 new ones, 61 is the first unread message and 62 the one below it. With 2 read and 30 new
// ones, 3 is itself the first unread message.
for (const { read, unread, shown } of [
  { read: 60, unread: 0, shown: '60' },
  { read: 3, unread: 0, shown: '2' },
  { read: 60, unread: 1, shown: '61' },
  { read: 60, unread: 30, shown: '62' },
  { read: 2, unread: 30, shown: '3' },
]) {
  test(`a known chat with ${read} read and ${unread} new messages opens without moving afterwards`, async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    server.fill('lobby', ['ann'], read);
    server.readBy('lobby', 'bob', read);
    await open('/chats');
    // The first visit makes the chat known to the device, so the second can start from what it has
    // kept.
    await message(page, 'lobby').click();
    await expect(message(page, `${read}`)).toBeInViewport();
    await button(page, en['common.back']).click();
    // The texts carry on the numbering: after 60 read messages, 30 new ones are called 61 to 90.
    for (let more = 1; more <= unread; more += 1) server.write('lobby', 'ann', `${read + more}`);
    // The list has to show the newest message before the chat is opened, or that message would
    // still be arriving while places are noted.
    await expect(page.getByText(`Ann: ${read + unread}`).first()).toBeVisible();
    await page.waitForTimeout(500);

    // The watcher starts before the click so that the first frame of the chat is noted too.
    const places = await watchPlaces(page, shown);
    await message(page, 'lobby').click();
    await expect(message(page, shown)).toBeInViewport();
    await page.waitForTimeout(1_000);
    const seen = await places();
    // Rounding may shift a height by one pixel: 412 and 413 pass, 412 and 414 don't.
    expect(Math.max(...seen) - Math.min(...seen)).toBeLessThan(2);
  });
}

test('the chat jumps to an old message and back to the latest', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 1_000);
  server.readBy('lobby', 'bob', 1_000);
  await open('/chat/lobby?seq=40');
  await expect(message(page, '40')).toBeInViewport();
  // Being hidden includes not being in the page at all. After the jump the latest message isn't
  // shown, and after the way back the old one isn't.
  await expect(message(page, '1000')).toBeHidden();

  await toLatest(page).click();
  await expect(message(page, '1000')).toBeInViewport();
  await expect(message(page, '40')).toBeHidden();
});

test('a message written offline survives a restart and is then sent', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'are you there?');
  await open('/chat/lobby');
  await expect(message(page, 'are you there?')).toBeVisible();
  const lift = server.loseRequest('POST /chats/:id/messages', Infinity);
  await write(page, 'on my way');
  await expect(message(page, 'on my way')).toBeVisible();
  // The message must have reached the device's storage as pending before the page is opened again,
  // otherwise there would be nothing to survive the restart.
  await stored(page, '"status":"pending"');

  await open('/chat/lobby');
  await expect(message(page, 'on my way')).toBeVisible();
  // Sending works again only from here on, so the message shown above came from the device and not
  // from the server.
  lift();
  await page.reload();
  await expect.poll(() => server.textsIn('lobby')).toEqual(['are you there?', 'on my way']);
  // The pending copy and the sent one must become a single message.
  await expect(page.getByText('on my way', { exact: true })).toHaveCount(1);
});

test('scrolling up loads older messages once and in order, and a failed page later', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 200);
  server.readBy('lobby', 'bob', 200);
  await open('/chat/lobby');
  await expect(message(page, '200')).toBeInViewport();
  await isLive(server, 'bob', 'lobby');
  // While pages are lost, scrolling can get no further than the messages that came on opening, of
  // which 161 is the oldest.
  const lift = server.loseRequest(PAGE, Infinity);

  const seen: number[] = [];
  // Adds the numbers not seen before in front of the others. If 181 to 200 are known and 176 to
  // 185 are shown, 176 to 180 go in front. A message that turns up late, out of its place, breaks
  // the order, and one that is shown twice when first seen is added twice.
  const collect = async () => {
    const shown = await page.getByText(/^\d+\s*$/).allInnerTexts();
    const fresh = shown.map(Number).filter((seq) => !seen.includes(seq));
    seen.unshift(...fresh.sort((a, b) => a - b));
  };
  await page.mouse.move(200, 400);
  // Reads the messages before each turn of the wheel, as those in view now may be gone afterwards.
  // The tiny timeout and interval keep the steps close together.
  const scrollUp = async (to: string) => {
    await expect(async () => {
      await collect();
      await page.mouse.wheel(0, -400);
      await expect(message(page, to)).toBeInViewport({ timeout: 1 });
    }).toPass({ intervals: [50] });
  };
  await scrollUp('161');
  lift();
  // No wheel is turned after the requests work again, so the page has to try the failed load again
  // by itself. The message is above the view, so it only has to be attached.
  await expect(message(page, '160')).toBeAttached();
  await scrollUp('1');
  expect(seen).toEqual(Array.from({ length: 200 }, (_, index) => index + 1));
});

test('the visible messages don’t move while older ones load above them', async ({
  page,
  server,
  open,
}) => {
  // The lengths vary so that messages differ in height and a wrong guess would show as a jump.
  // Message 162 repeats the words 14 times, as 162 × 7 = 1134 leaves 14 when divided by 40.
  // Message 160 has none, and trim removes the space left over.
  const text = (seq: number) => `${seq} ${'and so on '.repeat((seq * 7) % 40)}`.trim();
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 200, (seq) => ({ text: text(seq) }));
  server.readBy('lobby', 'bob', 200);
  await open('/chat/lobby');
  await expect(message(page, text(200))).toBeInViewport();
  await isLive(server, 'bob', 'lobby');
  const lift = server.loseRequest(PAGE, Infinity);
  await page.mouse.move(200, 400);
  await expect(async () => {
    await page.mouse.wheel(0, -500);
    await expect(message(page, text(161))).toBeInViewport({ timeout: 1 });
  }).toPass({ intervals: [50] });
  await page.waitForTimeout(300); // the wheel has come to rest

  // The older messages are inserted above 161, so any height not made up for would push 162 away
  // from its place.
  const places = await watchPlaces(page, text(162));
  lift();
  await expect(message(page, text(160))).toBeAttached();
  await page.waitForTimeout(500);
  const seen = await places();
  expect(Math.max(...seen) - Math.min(...seen)).toBeLessThan(2);
});

// Each row has words for the title, the number of messages read and the number missed. The user's
// own message comes right after the missed ones: after 60 read and 3 missed it is the 64th.
for (const [what, read, missed] of [
  ['a few', 60, 3],
  ['many', 60, 30],
  ['more than a page', 60, 90],
  ['a screenful, in a new chat,', 2, 12],
] as const) {
  test(`a message written before ${what} missed ones arrive stays visible at the end`, async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    server.fill('lobby', ['ann'], read);
    server.readBy('lobby', 'bob', read);
    await open('/chat/lobby');
    await expect(message(page, `${read}`)).toBeInViewport();
    await isLive(server, 'bob', 'lobby');
    // Pages are lost before the missed messages are written, so the user's own message stands
    // alone after a gap until lift is called.
    const lift = server.loseRequest(PAGE, Infinity);
    server.fill('lobby', ['ann'], missed, () => ({ text: 'missed' }));
    await write(page, 'mine');
    await expect.poll(() => server.textsIn('lobby').at(-1)).toBe('mine');
    await page.waitForTimeout(500);
    // This is checked twice: here while the missed messages are absent, and again after they have
    // been put in above.
    await expect(message(page, 'mine')).toBeInViewport({ ratio: 1 });
    lift();
    // The failed request has to be repeated first, so this waits longer.
    await expect(message(page, 'missed')).toBeInViewport({ timeout: 10_000 });
    await page.waitForTimeout(1_000);
    await expect(message(page, 'mine')).toBeInViewport({ ratio: 1 });
    await expect(page.getByText('mine', { exact: true })).toHaveCount(1);
    await expect(toLatest(page)).toBeHidden();
  });
}

test('pictures that a text overtakes are visible when they are sent', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 2);
  server.readBy('lobby', 'bob', 2);
  await open('/chat/lobby');
  await expect(message(page, '2')).toBeInViewport();
  // The picture is drawn in the page, so no image file is needed. The part of the data URL after
  // the comma is the image in base64. It is as tall as a phone's screen, so two of them move the
  // end of the chat a long way.
  const picture = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 390, height: 844 });
    canvas.getContext('2d')!.fillRect(0, 0, 390, 400);
    return canvas.toDataURL().split(',')[1]!;
  });
  const files = ['1.png', '2.png'].map((name) => ({
    name,
    mimeType: 'image/png',
    buffer: Buffer.from(picture, 'base64'),
  }));
  await button(page, en['chatErgonomics.sendMedia']).click();
  // The wait must begin before the click that opens the chooser, so the promise is only awaited
  // afterwards.
  const chooser = page.waitForEvent('filechooser');
  await message(page, en['chat.photoFromGalleryId']).click();
  await (await chooser).setFiles(files);
  // The pictures get a short start, and then the text is sent while they are still on their way.
  await page.waitForTimeout(100);
  await write(page, 'look');
  // Two old messages, two pictures and the text make five.
  await expect.poll(() => server.textsIn('lobby')).toHaveLength(5);
  await page.waitForTimeout(1_500);
  await expect(toLatest(page)).toBeHidden();
  await page.mouse.move(200, 400);
  const place = async () => (await message(page, 'look').boundingBox())!.y;
  const before = await place();
  await page.mouse.wheel(0, 1_000);
  await page.waitForTimeout(300);
  // Only a list that can still scroll down would move the text by much, so a small shift means
  // that the pictures were already in view at the end.
  expect(Math.abs((await place()) - before)).toBeLessThan(33); // it was already at the end
});

test('when the history is cleared elsewhere, the button back disappears', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 60);
  // The reply is message 61, so reading up to 61 makes the chat open at it, with its quote of
  // message 5.
  server.write('lobby', 'ann', 'remember?', { replyTo: 5 });
  server.readBy('lobby', 'bob', 61);
  await open('/chat/lobby');
  await expect(message(page, 'remember?')).toBeInViewport();
  // The chat stands at its end, so the “5” that is clicked is the quote inside the reply, and it
  // leads to the old message.
  await message(page, '5').click();
  await expect(toReturn(page)).toBeVisible();
  // After this the place to return to no longer exists, nor does a latest message to go to.
  server.clearedBy('lobby', 'bob');
  await expect(message(page, 'remember?')).toBeHidden();
  await expect(toReturn(page)).toBeHidden();
  await expect(toLatest(page)).toBeHidden();
});

test('one person’s messages can be shown alone, and everybody’s again', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  for (const [name, text] of Object.entries({ ann: 'from Ann', eve: 'from Eve' })) {
    server.write('lobby', name, text);
  }
  await open('/chat/lobby');
  // The name must match exactly, because the buttons of Ann's messages have names that contain
  // hers too.
  await page.getByRole('button', { name: 'Ann', exact: true }).click();
  await button(page, en['chat.showOnlyTheirMessagesInThisCommunityId']).click();
  await expect(message(page, 'from Eve')).toBeHidden();
  await expect(message(page, 'from Ann')).toBeVisible();
  await button(page, en['chat.showAllId']).click();
  await expect(message(page, 'from Eve')).toBeVisible();
});

test('a chat whose messages can’t be loaded shows why, and offers a retry', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'hello');
  const lift = server.refuse(PAGE, 500, 'server_error', { times: Infinity });
  await open('/chat/lobby');
  await expect(message(page, en['common.error'])).toBeVisible();
  const detail = 'Not on this device.';
  // The second refusal is in place before the first is lifted, so no request for messages can get
  // through in between.
  const admit = server.refuse(PAGE, 403, 'group_device_revoked', { times: Infinity, detail });
  lift();
  await page.reload();
  // This time the server's own words are shown instead of the general error.
  await expect(message(page, detail)).toBeVisible();
  admit();
  await button(page, en['common.tryAgain']).click();
  await expect(message(page, 'hello')).toBeVisible();
});

test('a quoted message jumps to the original, and the button leads back', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 300);
  server.write('lobby', 'ann', 'remember?', { replyTo: 20 });
  server.readBy('lobby', 'bob', 301);
  await open('/chat/lobby');
  await expect(message(page, 'remember?')).toBeInViewport();
  await message(page, '20').click();
  // Message 21 is looked for because “20” also stands in the quote, while 21 shows that the chat
  // has really reached the original's surroundings.
  await expect(message(page, '21')).toBeInViewport();
  await toReturn(page).click();
  await expect(message(page, 'remember?')).toBeInViewport();
});

test('a chat stays at its newest message when a link preview loads late', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 60);
  server.write('lobby', 'ann', 'all of it is on https://example.com/story');
  server.write('lobby', 'ann', 'have a look');
  server.readBy('lobby', 'bob');
  await open('/chats');
  // The messages have to be on the device before the chat is opened, so that they appear at once
  // and the preview comes after them.
  await stored(page, 'have a look');
  await page.getByText('Lobby').first().click();
  await expect(message(page, 'have a look')).toBeInViewport();
  // Leaves time for the preview. It belongs to the message above the last one, so its height would
  // push the last one out of view if the chat didn't follow.
  await page.waitForTimeout(1_000);
  await expect(message(page, 'have a look')).toBeInViewport({ ratio: 1 });
  await expect(toLatest(page)).toBeHidden();
});

/** Notes whether a button appears at any time, however briefly. */
async function watchFor(page: Page, label: string): Promise<() => Promise<boolean>> {
  await page.evaluate((start) => {
    // Runs on every change to the tree, so a button that is added and soon removed again isn't
    // missed as it might be by polling. Only the start of the label is compared, as more may
    // follow it.
    const look = () => {
      if (document.querySelector(`button[aria-label^="${start}"]`))
        Object.assign(window, { came: true });
    };
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true });
  }, label);
  // The mark is never taken back, so the answer stays true once the button has been seen, until
  // the page is loaded anew.
  return () => page.evaluate(() => 'came' in window);
}

test('the button to the latest message doesn’t appear while the chat opens there and follows it', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 60);
  // Only 59 and 60 are unread, so the first unread message and the end fit on one screen.
  server.readBy('lobby', 'bob', 58);
  await open('/chats');
  const wasOffered = await watchFor(page, en['chat.jumpLatest']);
  await page.getByText('Lobby').first().click();
  await expect(message(page, '60')).toBeInViewport();
  for (const text of ['one', 'two', 'three']) {
    await write(page, text);
    // Ann's three lines after each text make the list grow by more than one row at a time.
    server.write('lobby', 'ann', `${text}, indeed.\nAnd more.\nAnd yet more.`);
    await expect(message(page, text)).toBeInViewport();
  }
  // A message after a gap is loaded with those before it.
  await isLive(server, 'bob', 'lobby');
  const missing = server.hold(PAGE);
  server.fill('lobby', ['ann'], 1, () => ({ text: 'unheard' }));
  server.write('lobby', 'ann', 'heard');
  // Once the request for the gap has come in, its answer is held for another half second, in which
  // the button would have time to appear.
  await missing.arrived;
  await page.waitForTimeout(500);
  missing.release();
  await expect(message(page, 'heard')).toBeInViewport();
  expect(await wasOffered()).toBe(false);
  await page.mouse.move(200, 400);
  await expect(async () => {
    // On a busy machine the list may still follow its end at the first try.
    await page.mouse.wheel(0, -400);
    await expect(toLatest(page)).toBeVisible({ timeout: 1_000 });
  }).toPass();
  // This shows that the watcher does notice the button, without which the false above would prove
  // nothing.
  expect(await wasOffered()).toBe(true);
});

test.describe('with large text, above a keyboard', () => {
  // The low viewport is what a phone has left above its keyboard, and the large text makes the
  // room scarcer still.
  test.use({ textSize: 135, viewport: { width: 390, height: 508 } });

  test('the pinned message hides while the user writes, to make room', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    server.fill('lobby', ['ann'], 60);
    server.chat('lobby').pins.push(59);
    await open('/chat/lobby');
    const pinned = page.getByText(en['chat.pinnedMessageId']);
    await expect(pinned).toBeVisible();
    await field(page).focus();
    await expect(pinned).toBeHidden();
    await field(page).blur();
    await expect(pinned).toBeVisible();
  });
});

test.describe('among pictures', () => {
  test.use({ user: 'sam', world: 'lively' });

  test('a chat opens without moving afterwards, whatever is measured or arrives late', async ({
    page,
    open,
  }) => {
    await open('/chats');
    const last = message(page, 'And the cinnamon buns, please 🙏');
    const places = await watchPlaces(page, 'And the cinnamon buns, please 🙏');
    // A request has its name too.
    await page.getByRole('button', { name: /^Weekend Photographers, Jonas/ }).click();
    await expect(last).toBeInViewport();
    // The pinned bar must have arrived before the wait, so that its effect on the messages is
    // among the places noted.
    await expect(page.getByText(en['chat.pinnedMessageId'])).toBeVisible();
    await page.waitForTimeout(1_000);
    const seen = await places();
    expect(Math.max(...seen) - Math.min(...seen)).toBeLessThan(3);
  });
});

test('the oldest message can be scrolled out from under an ad that came late', async ({
  page,
  server,
  open,
}) => {
  server.world.features.ads = true;
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 15);
  server.readBy('lobby', 'bob');
  server.chat('lobby', { adsOn: true });
  server.chat('radios', { title: 'Old radios', visibility: 'public', kind: 'community' });
  // The ad comes a second and a half late, when the messages have already been laid out without
  // it.
  server.delay('GET /chats/:id/ad', 1_500);
  await open('/chat/lobby');
  const card = page.getByRole('button', { name: /Old radios/ });
  await expect(card).toBeVisible();
  await expect.poll(() => server.seen('POST /ads/:id/view')).toHaveLength(1);
  await page.mouse.move(195, 400);
  await page.mouse.wheel(0, -3_000);
  const { y, height } = (await card.boundingBox())!;
  const oldest = async () => (await message(page, '1').boundingBox())?.y ?? 0;
  // The oldest message must start below the card's lower edge: for a card at 100 that is 80 high,
  // below 180. While the message can't be found its place counts as 0, and the poll goes on.
  await expect.poll(oldest).toBeGreaterThan(y + height);
});

test.describe('with an assistant and advertisements', () => {
  test.use({ world: 'lively', user: 'sam' });

  test('bars that load late don’t move the messages, and show at once the next time', async ({
    page,
    server,
    open,
  }) => {
    // Both answers are held from before the chat opens, so it has to be shown without either bar.
    const bars = [server.hold('GET /chats/:id/bot-info'), server.hold('GET /chats/:id/ad')];
    await open('/chats');
    const row = page.locator('#row-c_markets');
    const question = 'Not yet, but I can send you one tomorrow.';
    const places = await watchPlaces(page, question);
    await row.click();
    await expect(message(page, question)).toBeVisible();
    for (const bar of bars) {
      // Waiting for each request proves that the page has asked for the bar before its answer is
      // let go.
      await bar.arrived;
      bar.release();
    }
    await page.waitForTimeout(800);
    // Exactly one height is allowed here, without even the pixel of tolerance used elsewhere.
    expect(await places()).toHaveLength(1);
    // The first unread message is in its place.
    await expect(page.getByText('Ad', { exact: true })).toBeHidden();

    await field(page).focus();
    const chip = page.getByRole('button', { name: /Ask / });
    await expect(chip).toBeVisible();
    await button(page, en['common.back']).click();
    // This answer is never released, so an ad on the second visit can only come from what the page
    // kept from the first.
    server.hold('GET /chats/:id/ad');
    await row.click();
    await expect(page.getByText('Ad', { exact: true })).toBeVisible();
    await expect(chip).toBeVisible();
  });
});

test('a user who scrolls on a new device stays there when their account loads', async ({
  page,
  server,
  open,
}) => {
  server.fill('lobby', ['ann', 'bob'], 60);
  server.readBy('lobby', 'bob');
  server.delay('GET /me', 1_500);
  // The wait begins before the page is opened, or a quick answer could be missed.
  const known = page.waitForResponse('**/api/me');
  await open('/chat/lobby');
  await expect(message(page, '60')).toBeInViewport();
  await page.mouse.move(200, 400);
  await expect(async () => {
    await page.mouse.wheel(0, -2500);
    await expect(message(page, '60')).not.toBeInViewport({ timeout: 300 });
  }).toPass();
  // The account arrives only now, after the user has scrolled away, and the half second after it
  // gives a wrong jump time to happen.
  await known;
  await page.waitForTimeout(500);
  await expect(message(page, '60')).not.toBeInViewport();
});

test.describe('in Arabic', () => {
  test.use({ locale: 'ar' });

  test('the typing notice is cut off at its end', async ({ page, server, open }) => {
    server.join('lobby', 'ann');
    server.join('lobby', 'bob');
    // A long name on a narrow screen makes the notice too long for its line.
    server.user('ann', { name: 'Maximiliana von Hohenlohe' });
    await page.setViewportSize({ width: 360, height: 740 });
    await open('/chat/lobby');
    await isLive(server, 'bob', 'lobby');
    server.typing('lobby', 'ann');
    // The dots are looked for in the text itself, where order means reading order and not left or
    // right on the screen. The name must come before them, and the Arabic word after it must have
    // been cut off.
    await expect(page.getByText(/Maximiliana.*…/)).toBeVisible();
    await expect(page.getByText(/Maximiliana.*الكتابة/)).toHaveCount(0);
  });
});
