/*
 * These tests change a chat while someone is in the middle of something: a menu or reply is open,
 * the list is being scrolled, or a finger is on a message. Messages are written or deleted on
 * `server` during the gesture, and the page must then keep the right row in place or follow the
 * newest one. Several gestures are therefore started without waiting for them and awaited only
 * after the change. The page is already open in the lobby when a test begins; those that need a
 * longer list open 'hall' instead.
 */
import { expect, test } from '../app.mts';
import {
  en,
  field,
  isLive,
  message,
  restingPlace,
  scrollUp,
  toLatest,
  write,
} from '../conversation.mts';
import { doubleTap, drag, holdUntil } from '../finger.mts';

test.use({ user: 'bob' });

// Ann's message is the first in the lobby and so has the number 1, by which tests below delete it
// or look up its reactions.
test.beforeEach(async ({ server, open }) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'my secret');
  await open('/chat/lobby');
});

test('the text of a deleted message leaves the open menu and the reply above the field', async ({
  page,
  server,
}) => {
  await message(page, 'my secret').click({ button: 'right' });
  await page.getByRole('menuitem', { name: en['chat.touch.reply'] }).click();
  await expect(page.getByText('Reply to Ann')).toBeVisible();
  // By now the text is there twice, in the message and in the reply above the field, so the first
  // match is taken.
  await page.getByText('my secret').first().click({ button: 'right' });
  await expect(page.getByRole('menu')).toBeVisible();
  server.delete('lobby', 1);
  await expect(page.getByRole('menu')).toBeHidden();
  await expect(page.getByText('my secret')).toHaveCount(0);
  // Both places must show the notice instead of the text: the message itself and the quote in the
  // reply. The reply as such stays open.
  await expect(page.getByText(en['Bubble.thisMessageWasDeletedBubble'])).toHaveCount(2);
  await expect(page.getByText('Reply to Ann')).toBeVisible();
});

test.describe('scrolling to the end while others write follows them from there', () => {
  test.beforeEach(async ({ page, server, open }) => {
    // The number of words runs from 0 to 39, for example none in message 40 and 20 in message 60,
    // so the rows differ in height and a position cannot be worked out from their count.
    server.fill('hall', ['ann', 'bob'], 60, (seq) => ({
      text: `${seq} ${'word '.repeat(seq % 40)}`,
    }));
    server.readBy('hall', 'bob');
    await open('/chat/hall');
    await expect(page.getByText(/^60 word/).last()).toBeInViewport();
    // The wheel acts where the pointer is, so it has to rest over the list.
    await page.mouse.move(200, 400);
  });

  test('in steps', async ({ page, server }) => {
    for (let round = 0; round < 6; round += 1) {
      await scrollUp(page);
      for (let turn = 0; turn < 8; turn += 1) {
        await page.mouse.wheel(0, 1_400);
        // The first three turns only scroll; from turn 3 on a message arrives with each, so the
        // end moves away while the list is heading for it. In each round `.7` is the last one.
        if (turn > 2) server.write('hall', 'ann', `new ${round}.${turn}`);
        await page.waitForTimeout(60);
      }
      await expect(message(page, `new ${round}.7`)).toBeInViewport({ ratio: 1 });
      // The button to the latest messages must be gone too: the list has to count itself as being
      // at the end, not just happen to show the last row.
      await expect(toLatest(page)).toHaveCount(0);
    }
  });

  test('while the phone is too busy to track the list', async ({ page, server }) => {
    for (let round = 0; round < 4; round += 1) {
      await scrollUp(page);
      await page.waitForTimeout(300); // so that the next scroll is a gesture of its own
      await page.mouse.wheel(0, 600);
      // Keeps the page busy for 400 ms and is not awaited, so that the scroll and the four
      // messages arrive while it can handle neither. Afterwards it has to see that the scroll
      // reached the old end before it deals with the new rows.
      const isBusy = page.evaluate(() => {
        const end = performance.now() + 400;
        while (performance.now() < end);
      });
      const isScrolled = page.mouse.wheel(0, 9_000);
      await page.waitForTimeout(100);
      for (let more = 0; more < 4; more += 1) server.write('hall', 'ann', `late ${round}.${more}`);
      await Promise.all([isBusy, isScrolled]);
      await expect(message(page, `late ${round}.3`)).toBeInViewport({ ratio: 1 });
    }
  });
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('a tap on a message keeps the keyboard open, two taps react, and neither opens the menu', async ({
    page,
    server,
  }) => {
    await write(page, 'mine');
    await expect(field(page)).toBeFocused();
    await expect.poll(() => server.textsIn('lobby')).toContain('mine');
    const words = await restingPlace(message(page, 'my secret'));
    // Just under the words, so the tap meets the message without hitting its text.
    await page.touchscreen.tap(words.x + 5, words.y + words.height + 4);
    await expect(page.getByRole('toolbar')).toBeVisible();
    await expect(field(page)).toBeFocused();
    server.write('lobby', 'ann', 'and another'); // moves the message up
    await expect(page.getByRole('toolbar')).toBeHidden();

    // The new message has moved this one, so the old coordinates would miss it.
    const now = await restingPlace(message(page, 'my secret'));
    await doubleTap(page, { x: now.x + 5, y: now.y + now.height + 4 });
    // Read as Ann sees it, which proves that the reaction reached the server and not just Bob's
    // page.
    await expect
      .poll(() => Object.keys(server.asSeenBy('ann', 'lobby', 1)?.reactions ?? {}))
      .toHaveLength(1);
    await expect(page.getByRole('menu')).toBeHidden();
    await expect(field(page)).toBeFocused();
  });

  test('the last message stays visible when a swipe replies to it, with another that arrives meanwhile', async ({
    page,
    server,
  }) => {
    for (let more = 0; more < 15; more += 1) server.write('lobby', 'ann', `and ${more}`);
    const last = message(page, 'and 14');
    await expect(last).toBeInViewport({ ratio: 1 });
    const { x, y } = await restingPlace(last);
    const pull = drag(page, { x: x + 5, y: y + 5 }, { x: 100, y: 4 });
    // Puts the new message in the middle of the swipe, which is still running. Both the answered
    // message and the new one have to stay in view although the reply takes room above the field.
    await page.waitForTimeout(80);
    server.write('lobby', 'ann', 'meanwhile');
    await pull;
    await expect(page.getByText('Reply to Ann')).toBeVisible();
    await expect(message(page, 'meanwhile')).toBeInViewport({ ratio: 1 });
    await expect(page.getByText('and 14').first()).toBeInViewport({ ratio: 1 });
  });

  test('the messages follow a finger that leaves the end of the chat', async ({
    page,
    server,
    open,
  }) => {
    server.fill('hall', ['ann', 'bob'], 60);
    server.readBy('hall', 'bob');
    await open('/chat/hall');
    await expect(message(page, '60')).toBeInViewport({ ratio: 1 });
    await restingPlace(message(page, '59'));
    // The handle refers to the living array in the page, to which each frame adds the row's
    // position. It is therefore read only after the drag. Rounding keeps shifts of a fraction of a
    // pixel out of the comparison.
    const places = await message(page, '59').evaluateHandle((row) => {
      const seen: number[] = [];
      const look = () => {
        seen.push(Math.round(row.getBoundingClientRect().y));
        requestAnimationFrame(look);
      };
      look();
      return seen;
    });
    await drag(page, { x: 195, y: 300 }, { y: 150 }, true);
    const seen = await places.jsonValue();
    // While the finger moves down, the row may only go down or rest. A single jump back, even for
    // one frame, breaks the sorted order. It also has to cover over 100 of the 150 pixels.
    expect(seen).toEqual(seen.toSorted((one, other) => one - other));
    expect(seen.at(-1)! - seen[0]!).toBeGreaterThan(100);
  });

  test('a list released above its old end stays there, whatever messages arrive meanwhile', async ({
    page,
    server,
    open,
  }) => {
    server.fill('hall', ['ann', 'bob'], 60);
    server.readBy('hall', 'bob');
    await open('/chat/hall');
    await expect(message(page, '60')).toBeInViewport({ ratio: 1 });
    await isLive(server, 'bob', 'hall');
    // Runs on while three messages arrive 50 ms apart. The finger pulls the list 250 pixels away
    // from its end, so none of them may draw it back.
    const drawn = drag(page, { x: 195, y: 300 }, { y: 250 }, true);
    for (let more = 0; more < 3; more += 1) {
      await page.waitForTimeout(50);
      server.write('hall', 'ann', `new ${more}`);
    }
    await drawn;
    await expect(toLatest(page)).toBeVisible();
    await page.waitForTimeout(600); // it would have followed them by now
    await expect(message(page, '60')).not.toBeInViewport();
  });

  test('a held message keeps its copy in place when the keyboard closes', async ({
    page,
    server,
  }) => {
    await expect(message(page, 'my secret')).toBeVisible();
    await isLive(server, 'bob', 'lobby');
    for (let more = 0; more < 12; more += 1) server.write('lobby', 'ann', `and ${more}`);
    await expect(message(page, 'and 11')).toBeInViewport();
    const words = message(page, 'and 10');
    await restingPlace(words);
    // A height of 510 stands for the space above an open keyboard; going back to 844 during the
    // hold plays its closing.
    await page.setViewportSize({ width: 390, height: 510 }); // above the keyboard
    const { x, y } = await restingPlace(words);
    await holdUntil(page, { x: x + 5, y: y + 5 }, page.getByRole('menu'));
    await page.setViewportSize({ width: 390, height: 844 });
    const copy = page.getByRole('dialog').getByText('and 10');
    // The distance between the copy in the menu's dialog and the message in the list, which must
    // come down to under 2 pixels.
    const apart = async () =>
      (await copy.boundingBox())!.y - (await page.getByText('and 10').first().boundingBox())!.y;
    await expect.poll(async () => Math.abs(await apart())).toBeLessThan(2);
    // Below 510 lies the part the keyboard had covered. Without this check the test would also
    // pass if copy and message had both stayed where they were.
    expect((await copy.boundingBox())!.y).toBeGreaterThan(510);
  });
});
