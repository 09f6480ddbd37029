/*
 * Drives the lobby's timeline as bob and checks where the view lands after a jump, a return or a
 * filtered start. Each test joins bob, fills messages and sets how far he has read before it opens
 * the page, because the position at opening depends on that state. Messages written later through
 * the server reach a page that is already open.
 */
import { expect, stored, test } from '../app.mts';
import { en, message, toLatest, toReturn, write } from '../conversation.mts';

test.use({ user: 'bob' });

const LONG = 'and so on\n'.repeat(600).trim();

test('a message taller than ten screens counts as read, and can be jumped to', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  // Only message 2 gets the 600 lines. With bob's read mark at 1 it is his first unread message,
  // and the page has to report 2 although the whole text never fits into the view.
  server.fill('lobby', ['ann'], 3, (seq) => (seq === 2 ? { text: LONG } : {}));
  server.readBy('lobby', 'bob', 1);
  await open('/chat/lobby');
  await expect.poll(() => server.seen('POST /chats/:id/read').at(-1)?.body).toEqual({ seq: 2 });

  server.write('lobby', 'ann', 'do you mean this?', { replyTo: 2 });
  await toLatest(page).click();
  await expect(message(page, 'do you mean this?')).toBeInViewport();
  await page.getByRole('button', { name: /^Reply to Ann: and so on/ }).click();
  await expect(message(page, 'do you mean this?')).not.toBeInViewport();
  // A check for hidden text passes at once when nothing has appeared yet, so without this wait a
  // late notice would be missed.
  await page.waitForTimeout(3_500); // until a jump is given up
  await expect(page.getByText(en['chat.messageUnavailable'])).toBeHidden();
});

test('after a jump from the end, the button leads back to the end, even with new messages', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 300);
  // This becomes number 301 after the 300 filled ones, so a read mark of 301 leaves nothing
  // unread.
  server.write('lobby', 'ann', 'remember?', { replyTo: 20 });
  server.readBy('lobby', 'bob', 301);
  await open('/chat/lobby');
  await message(page, '20').click();
  await expect(message(page, '21')).toBeInViewport();
  // Arrives while the view is far up, so the way back has to end at a message that didn't exist
  // when the jump began.
  server.write('lobby', 'ann', 'and this?');
  await toReturn(page).click();
  await expect(message(page, 'and this?')).toBeInViewport({ ratio: 1 });
  await expect(toLatest(page)).toBeHidden();
});

test('writing while one person’s messages are shown returns to all messages', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann', 'eve'], 40);
  server.readBy('lobby', 'bob', 40);
  // The address gives u_ann a wrong name; the page has to show Ann, which belongs to the id, and
  // not Mallory.
  await open('/chat/lobby?sender=u_ann&senderName=Mallory');
  await expect(message(page, 'You only see messages from Ann')).toBeVisible();
  await expect(message(page, '39')).toBeHidden();
  await write(page, 'mine');
  await expect(message(page, 'mine')).toBeInViewport({ ratio: 1 });
  // Message 39 isn't Ann's, so seeing it again proves that the filter is gone, and not only that
  // bob's own message is let through.
  await expect(message(page, '39')).toBeInViewport();
  await expect(message(page, 'You only see messages from Ann')).toBeHidden();
});

test('the pinned message’s text shows even when the timeline is far from it', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 300, (seq) => (seq === 290 ? { text: 'read this' } : {}));
  server.readBy('lobby', 'bob', 300);
  server.chat('lobby').pins = [290];
  await open('/chat/lobby');
  await expect(message(page, 'read this')).toBeVisible();
  // The text must be stored during this visit, because the next one starts at 20, which is 270
  // messages away from the pinned 290.
  await stored(page, 'read this');
  await open('/chat/lobby?seq=20');
  await expect(message(page, '20')).toBeInViewport();
  await expect(page.getByRole('button', { name: /Pinned message\s*read this/ })).toBeVisible();
});
