/*
 * These tests drive the message field of a chat in a real browser: what its keys do, which unsent
 * texts, edits and pictures outlive going back, a reload or a message sent from another tab, and
 * how it behaves under a finger. A test acts on the page as Bob and then compares what the page
 * shows with what `server` holds, so a text that merely looks sent does not pass. Chats and
 * messages are prepared on `server` before `open` where the page should find them on loading.
 * Where a restart is played, `stored` is awaited first, because a reload drops whatever was only
 * in memory.
 */
import { landscape } from '../../../server/lively/drawing';
import { expect, stored, test } from '../app.mts';
import { field, message } from '../conversation.mts';
import { holdUntil } from '../finger.mts';

test.use({ user: 'bob' });

// Runs before the test bodies, which call `open` themselves, so both memberships exist when the
// page first loads. Further members or chats are added inside the tests that need them.
test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

test('with a keyboard, Return sends and the field stays ready', async ({ page, server, open }) => {
  await open('/chat/lobby');
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.click();
  // The height of the empty field serves twice: the second line must raise it, and after sending
  // the field must come back to exactly this value.
  const { height: empty } = (await field.boundingBox())!;
  await page.keyboard.type('two');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('lines');
  const { height: full } = (await field.boundingBox())!;
  // Shift+Enter has to add a whole line. The margin of 15 pixels keeps a rounding difference from
  // passing as growth.
  expect(full).toBeGreaterThan(empty + 15);
  await page.keyboard.press('Enter');
  // Typed straight after Return, with no click and no wait. If the field lost the focus, or were
  // emptied late, letters would be missing from 'and more'.
  await page.keyboard.type('and more');
  await expect(field).toHaveValue('and more');
  await page.getByRole('button', { name: 'Send message' }).click();
  // A click normally moves the focus to the button, so the full stop reaches the field only if the
  // focus stayed there or was given back.
  await page.keyboard.type('.');
  await expect(field).toHaveValue('.');
  expect((await field.boundingBox())!.height).toBe(empty);
  // Polled, since sending goes on after the field is emptied. The array also fixes the order of
  // the two messages and the line break typed with Shift+Enter.
  await expect.poll(() => server.textsIn('lobby')).toEqual(['two\nlines', 'and more']);
});

test('an unsent text is still there after going back', async ({ page, open }) => {
  await open('/chats');
  await page.getByText('lobby').first().click();
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.fill('half a thou');
  await page.goBack();
  // Without this wait, the next click could come while the chat is still showing, and the last
  // check could then read the old field instead of a newly opened one.
  await expect(field).toBeHidden();
  await page.getByText('lobby').first().click();
  await expect(field).toHaveValue('half a thou');
});

test('an unsent text is still there after the app was closed, until it is sent', async ({
  page,
  context,
  server,
  open,
}) => {
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await open('/chat/lobby');
  await field.fill('half a thou');
  // The reload must not overtake the saving of the text, or there would be nothing to restore.
  await stored(page, 'half a thou');
  await page.reload();
  await expect(field).toHaveValue('half a thou');
  // Pages of one browser context share their storage, so the second tab can show the draft
  // although it was never sent to the server.
  const beside = await context.newPage();
  await beside.goto(`${server.url}/chat/lobby`);
  const fieldBeside = beside.getByRole('textbox', { name: 'Write a message' });
  await expect(fieldBeside).toHaveValue('half a thou');
  // This third tab has loaded the list of chats while the draft still existed, but opens the chat
  // only after the sending. It must not bring back the text it could have read at its start.
  const other = await context.newPage();
  await other.goto(`${server.url}/chats`);
  await expect(other.getByText('lobby').first()).toBeVisible();
  await field.press('Enter');
  // The tab beside gets no input of its own: its field has to empty because the same draft was
  // sent elsewhere.
  await expect(fieldBeside).toHaveValue('');
  await expect.poll(() => server.textsIn('lobby')).toEqual(['half a thou']);
  await other.getByText('lobby').first().click();
  for (const tab of [other, page]) {
    await expect(tab.getByText('half a thou', { exact: true }).last()).toBeVisible();
    await expect(tab.getByRole('textbox', { name: 'Write a message' })).toHaveValue('');
  }
  // Starts once more from storage: the draft must be gone there too, not just from the fields that
  // were open.
  await page.reload();
  await expect(page.getByText('half a thou', { exact: true }).last()).toBeVisible();
  await expect(field).toHaveValue('');
});

test('an unsent text stays while the same chat is used for replies and edits in another tab', async ({
  page,
  context,
  server,
  open,
}) => {
  server.write('lobby', 'bob', 'my first words');
  await open('/chat/lobby');
  const beside = await context.newPage();
  await beside.goto(`${server.url}/chat/lobby`);
  const own = message(beside, 'my first words');
  await expect(own).toBeVisible();
  await field(page).fill('half');
  await stored(page, 'half');
  // Each row holds the action in the second tab, the words sent there, and what the first tab's
  // field contains meanwhile. The first round refills the same 'half', the second changes it to
  // 'half a thou' while a reply is being written, and the third leaves it alone during an edit.
  // The edit comes last because it replaces the words by which `own` finds the message.
  for (const [action, words, meanwhile] of [
    ['Reply', 'an answer', 'half'],
    ['Reply', 'another one', 'half a thou'],
    ['Edit', 'my better words', 'half a thou'],
  ] as const) {
    await own.click({ button: 'right' });
    await beside.getByRole('menuitem', { name: action, exact: true }).click();
    // The menu item has done its work once the field has the focus. Words filled in earlier could
    // be overwritten when an edit puts the message's text there.
    await expect(field(beside)).toBeFocused();
    await field(beside).fill(words);
    await field(page).fill(meanwhile);
    await field(beside).press('Enter');
    await expect(field(beside)).toHaveValue('');
    // Waits until the first tab has received the message. Only then does the next check tell
    // whether its draft survived the news of the sending.
    await expect(message(page, words)).toBeVisible();
    await expect(field(page)).toHaveValue(meanwhile);
  }
  // The sent replies and the edit must not have cleared the stored draft either, which a look at
  // the open field cannot show.
  await page.reload();
  await expect(field(page)).toHaveValue('half a thou');
});

test('when one of three tabs sends its text, an unsent text of another is kept', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/lobby');
  const [second, third] = [await context.newPage(), await context.newPage()];
  for (const tab of [second, third]) await tab.goto(`${server.url}/chat/lobby`);
  for (const [tab, text] of [
    [page, 'half a thought'],
    [second, 'half a thought too'],
    [third, 'a whole one'],
  ] as const) {
    // One tab after the other, each waiting for its text to be stored, so that the writes cannot
    // overtake each other and the third tab's text is the latest. Looking through `page` is enough
    // for all three, as they share the storage.
    await field(tab).fill(text);
    await stored(page, text);
  }
  await field(third).press('Enter');
  await expect.poll(() => server.textsIn('lobby')).toEqual(['a whole one']);
  // Sending 'a whole one' may remove that text alone. The storage must still hold a draft of the
  // tabs that sent nothing.
  await stored(page, 'half a thought');
  await third.reload();
  // Which of the two remaining drafts comes up is left open: the pattern matches both 'half a
  // thought' and 'half a thought too'.
  await expect(field(third)).toHaveValue(/^half a thought/);
});

test('an edited text is still there after the app was closed, even if its message was deleted', async ({
  page,
  server,
  open,
}) => {
  const field = page.getByRole('textbox', { name: 'Write a message' });
  const { seq } = server.write('lobby', 'bob', 'my first words');
  await open('/chat/lobby');
  await page.getByText('my first words', { exact: true }).last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Edit', exact: true }).click();
  // The old text appears in the field once editing has begun; filling in the new one before that
  // could be undone by it.
  await expect(field).toHaveValue('my first words');
  await field.fill('my words, but better');
  await stored(page, 'my words, but better');
  await page.reload();
  await expect(field).toHaveValue('my words, but better');
  // The text alone would also come back as a plain draft. The heading shows that the restored text
  // still belongs to an edit.
  await expect(page.getByText('Edit message')).toBeVisible();
  // With its message gone there is nothing left to edit, so the heading has to go, but the words
  // someone wrote stay in the field as an ordinary text.
  server.delete('lobby', seq);
  await expect(page.getByText('Edit message')).toBeHidden();
  await expect(field).toHaveValue('my words, but better');
});

test('a saved edit is sent after a restart if the page was closed before the answer', async ({
  page,
  server,
  open,
}) => {
  const field = page.getByRole('textbox', { name: 'Write a message' });
  server.write('lobby', 'bob', 'my first words');
  await open('/chat/lobby');
  await page.getByText('my first words', { exact: true }).last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Edit', exact: true }).click();
  await expect(field).toHaveValue('my first words');
  await field.fill('my words, but better');
  let isClosed = false;
  // Until `isClosed` is set, a PATCH is neither passed on nor answered, so it hangs as if the page
  // were closed before the answer. Other requests go through `fallback`, and so does a PATCH after
  // the flag has changed.
  await page.route('**/messages/*', (route) =>
    isClosed || route.request().method() !== 'PATCH' ? route.fallback() : undefined,
  );
  await field.press('Enter');
  const waiting = page.getByRole('button', { name: /my words, but better.*Waiting to send/ });
  await expect(waiting).toBeVisible();
  await expect(field).toHaveValue('');
  // The reload has to wait until the edit to be sent is in storage. The new words would not prove
  // that, since they may already be there as a draft; the old text in the `known` list is looked
  // for instead.
  await stored(page, '"known":["my first words"]');
  isClosed = true;
  // Set up before the reload so that the first attempt of the restarted page is caught. `arrived`
  // then proves that the page sends the edit again without being asked.
  const call = server.hold('PATCH /chats/:id/messages/:seq');
  await page.reload();
  await call.arrived;
  await expect(waiting).toBeVisible();
  // While the call is held, the new words are shown as waiting and the server still has the old
  // ones, so the page does not report success too early.
  expect(server.textsIn('lobby')).toEqual(['my first words']);
  call.release();
  await expect(page.getByRole('button', { name: /my words, but better.*Sent/ })).toBeVisible();
  await expect(field).toHaveValue('');
  expect(server.textsIn('lobby')).toEqual(['my words, but better']);
});

test('pasting more than a message can hold shows that the end is missing', async ({
  page,
  open,
}) => {
  await open('/chat/lobby');
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.focus();
  // `insertText` puts everything in at once without key presses, much as pasting does, and goes to
  // the focused element. Of 5,000 letters the first 4,000 stay and 1,000 are cut off, which the
  // notice has to say.
  await page.keyboard.insertText('a'.repeat(5_000));
  await expect(page.getByText('A message can be up to 4,000 characters.')).toBeVisible();
  await expect(field).toHaveValue('a'.repeat(4_000));
});

test('Arabic digits are typed at the caret', async ({ page, open }) => {
  await open('/chat/lobby');
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.fill('at  sharp');
  // 'at  sharp' has two spaces, at positions 2 and 3, so a caret at 3 stands between them.
  await field.evaluate((area: HTMLTextAreaElement) => area.setSelectionRange(3, 3));
  // The escapes are the Arabic-Indic digits for 12:30, which the field turns into 12:30. Each
  // replacement must leave the caret behind the new digit; if it jumped to the end, the rest would
  // land after 'sharp'.
  await page.keyboard.type('\u0661\u0662:\u0663\u0660');
  await expect(field).toHaveValue('at 12:30 sharp');
});

test('a picture picked offline is still visible to its sender after a restart', async ({
  page,
  server,
  open,
}) => {
  server.write('lobby', 'ann', 'hello');
  await open('/chat/lobby');
  await expect(page.getByText('hello').last()).toBeVisible();
  // Disconnected before the picture is picked, so nothing can be uploaded and the page has to show
  // it from the device itself.
  server.disconnect();
  await page.getByRole('button', { name: 'Send media' }).click();
  // Waiting for the file chooser has to begin before the click, or its event could be missed;
  // hence both start together.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('Photo from gallery').click(),
  ]);
  const buffer = Buffer.from(landscape(3, 90, 60));
  await chooser.setFiles({ name: 'a.png', mimeType: 'image/png', buffer });
  const picture = page.getByRole('button', { name: /^Photo/ }).locator('img');
  // `naturalWidth` is 0 as long as an image has not loaded or cannot be read. The value 90, the
  // width asked of `landscape`, therefore proves that the picture itself is displayed and not an
  // empty frame.
  const width = () => picture.evaluate((img: HTMLImageElement) => img.naturalWidth);
  await expect.poll(width).toBe(90);
  // The page may be left only when the stored message points to a file in the browser's private
  // file system; a reference held in memory would end with the page.
  await stored(page, '"local_uri":"opfs:/');

  // Leaves the app while it is still offline, so that only the newly started one can send the
  // picture after the connection is back.
  await page.goto('about:blank');
  server.reconnect();
  await open('/chat/lobby');
  // Ann's 'hello' and the picture make two.
  await expect.poll(() => server.chat('lobby').messages.length).toBe(2);
  await expect.poll(width).toBe(90);
  await picture.click();
  const large = page.getByRole('dialog').locator('img').last();
  await expect.poll(() => large.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(90);
});

test('of seven picked photos six are sent, and a notice says so', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await page.getByRole('button', { name: 'Send media' }).click();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('Photo from gallery').click(),
  ]);
  const buffer = Buffer.from(landscape(3, 90, 60));
  const names = ['1', '2', '3', '4', '5', '6', '7'];
  // Seven files are handed over in one choice. Each accepted photo becomes a message of its own,
  // so the server ends up with six.
  await chooser.setFiles(names.map((name) => ({ name, mimeType: 'image/png', buffer })));
  await expect(page.getByText('You can send up to 6 photos at a time.')).toBeVisible();
  await expect.poll(() => server.chat('lobby').messages.length).toBe(6);
});

test('a button held while the page is busy counts as held, not as pressed', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await page.getByRole('textbox', { name: 'Write a message' }).fill('later');
  const send = page.getByRole('button', { name: 'Send message' });
  await send.hover();
  // Blocks the page for a second from the first press on. The button is released after about 700
  // ms, but the page can handle neither the release nor its own timers before the second is over,
  // and both are then due together. The press must still count as held.
  await page.evaluate(() => {
    const work = () => {
      const end = performance.now() + 1_000;
      while (performance.now() < end);
    };
    addEventListener('mousedown', work, { once: true });
  });
  // Not awaited, because this call may return only when the page has handled the press, and by
  // then the release would no longer fall into the busy time.
  const down = page.mouse.down();
  await page.waitForTimeout(700);
  await Promise.all([down, page.mouse.up()]);
  await expect(page.getByRole('dialog', { name: 'Schedule message' })).toBeVisible();
  // Holding opens the schedule sheet instead of sending, so the text must not have gone out as
  // well.
  expect(server.textsIn('lobby')).toEqual([]);
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 360, height: 740 } });

  test('on a touch screen Return breaks the line, and sending keeps the keyboard open', async ({
    page,
    server,
    open,
  }) => {
    await open('/chat/lobby');
    const field = page.getByRole('textbox', { name: 'Write a message' });
    await field.tap();
    await page.keyboard.type('one');
    await page.keyboard.press('Enter');
    await page.keyboard.type('two');
    await expect(field).toHaveValue('one\ntwo');
    // Losing the focus for even a moment would close the keyboard on a phone, but a check
    // afterwards could not see it if the focus came back. Here a blur removes the field for good,
    // and the checks below then fail.
    await field.evaluate((area) => area.addEventListener('blur', () => area.remove()));
    await page.getByRole('button', { name: 'Send message' }).tap();
    await expect(field).toHaveValue('');
    await expect(field).toBeFocused();
    await expect.poll(() => server.textsIn('lobby')).toEqual(['one\ntwo']);
  });

  test('picking a name to mention continues the text behind it', async ({ page, server, open }) => {
    server.join('lobby', 'carla');
    await open('/chat/lobby');
    const field = page.getByRole('textbox', { name: 'Write a message' });
    await field.tap();
    await page.keyboard.type('hi @ca');
    await page.getByRole('button', { name: 'Carla, @carla_user' }).tap();
    await expect(field).toHaveValue('hi @carla_user ');
    await expect(field).toBeFocused();
    await page.keyboard.type('!');
    await expect(field).toHaveValue('hi @carla_user !');
  });

  test('the list of names to mention leaves the field visible above a keyboard', async ({
    page,
    server,
    open,
  }) => {
    for (const name of ['carla', 'dan', 'eve', 'finn', 'gus']) server.join('lobby', name);
    await open('/chat/lobby');
    const field = page.getByRole('textbox', { name: 'Write a message' });
    await field.tap();
    // Shrinks the window after the tap, as a keyboard would: 320 of 740 pixels remain for the list
    // of names and the field together.
    await page.setViewportSize({ width: 360, height: 320 });
    await page.keyboard.type('hi @');
    await expect(page.getByRole('button', { name: 'Carla, @carla_user' })).toBeVisible();
    // A ratio of 1 demands the whole field; one partly covered by the list would not do.
    await expect(field).toBeInViewport({ ratio: 1 });
  });

  test('a finger lifted from the held send button presses nothing in the sheet', async ({
    page,
    server,
    open,
  }) => {
    await open('/chat/lobby');
    await page.getByRole('textbox', { name: 'Write a message' }).fill('later');
    // Measured before the hold, since the sheet may cover the button afterwards. The finger stays
    // at this point, 24 pixels inside the button's corner, and is lifted over whatever the sheet
    // has there.
    const { x, y } = (await page.getByRole('button', { name: 'Send message' }).boundingBox())!;
    const sheet = page.getByRole('dialog', { name: 'Schedule message' });
    await holdUntil(page, { x: x + 24, y: y + 24 }, sheet);
    await expect(sheet).toBeVisible();
    // The sheet being open is not enough: a lift taken for a tap could have scheduled the message
    // already.
    expect(server.seen('POST /chats/:id/scheduled')).toEqual([]);
  });
});

test('the mute sheet, first opened offline, says what is missing', async ({
  page,
  server,
  open,
}) => {
  server.join('news', 'ann', { role: 'owner' });
  server.join('news', 'bob');
  server.chat('news', { format: 'channel' });
  await open('/chat/news');
  const settings = page.getByRole('button', { name: 'Notifications' }).last();
  await expect(settings).toBeVisible();
  server.disconnect();
  await page.waitForTimeout(500); // until the app has noticed
  // Scripts are refused as well, so code that the page loads only when the sheet is first opened
  // cannot arrive. It has to be let through again before the second click.
  await page.route('**/*.js', (route) => route.abort());
  await settings.click();
  await expect(page.getByText('No internet connection').last()).toBeVisible();
  server.reconnect();
  await page.unroute('**/*.js');
  await settings.click();
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('the field grows with its text also in browsers without field-sizing', async ({
  page,
  open,
  server,
}) => {
  // Runs before the app's own scripts, so their first question about 'field-sizing' is already
  // answered with no. The bound original answers other questions; calling `CSS.supports` in the
  // replacement would call itself without end.
  await page.addInitScript(() => {
    const supports = CSS.supports.bind(CSS) as (...rule: string[]) => boolean;
    CSS.supports = (...rule: string[]) => rule[0] !== 'field-sizing' && supports(...rule);
  });
  server.fill('lobby', ['ann', 'bob'], 30);
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  // The changed answer does not stop the browser from sizing the field by itself. This rule does,
  // so any growth must come from the app.
  await page.addStyleTag({ content: 'textarea { field-sizing: fixed !important }' });
  const height = async () => (await field(page).boundingBox())!.height;
  const line = await height();
  await field(page).fill('1\n2\n3');
  // Two more lines have to add over 40 pixels. The newest message must stay fully visible above
  // the taller field, and emptying it must restore the exact first height.
  await expect.poll(height).toBeGreaterThan(line + 40);
  await expect(message(page, '30')).toBeInViewport({ ratio: 1 });
  await field(page).fill('');
  await expect.poll(height).toBe(line);
});

test.describe('in the largest text', () => {
  test.use({ textSize: 135, viewport: { width: 360, height: 740 } });

  test('an empty field is one line high', async ({ page, open, server }) => {
    server.chat('lobby', { privateMsg: true });
    await open('/chat/lobby');
    // Waits for the additional button before measuring, since it could change the room left for
    // the field.
    await expect(page.getByRole('button', { name: 'Send privately' })).toBeVisible();
    const empty = await field(page).boundingBox();
    await field(page).fill('a');
    // Compares position and size, so the first letter may neither shrink nor move the field.
    expect(await field(page).boundingBox()).toEqual(empty);
  });
});
