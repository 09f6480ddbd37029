/*
 * These tests check that people find their way in a long chat: by searching, by jumping between
 * mentions, and after hiding a person's messages or showing only one person's. Long chats are
 * filled on `server` before the page opens, and the point up to which Bob has read decides where
 * the page starts. As messages mostly have their number as text, a visible number tells the
 * reading position. One test deals with a private chat that closes at a set time.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';
import { button, en, field, message, toReturn, write } from '../conversation.mts';

test.use({ user: 'bob' });

const SEARCH = 'GET /chats/:id/search';

/**
 * The menu has to be opened anew for each choice, and `title` must be the wording shown in it.
 */
async function choose(page: Page, title: string): Promise<void> {
  await button(page, en['common.moreOptions']).click();
  await page.getByRole('menuitem', { name: title }).click();
}
/** The name above a message. */
const nameOf = (page: Page, text: string, name: string) =>
  page.locator('[data-bubble]', { hasText: text }).getByText(name, { exact: true }).last();
const searchField = (page: Page) => page.getByRole('searchbox');

test('a word from 3,000 messages ago is found and shown in its place, and the button leads back', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  // Only message 60 of 3,100 contains the word, 3,040 messages before the end, so the page cannot
  // have it loaded when the chat opens at its latest messages.
  server.fill('lobby', ['ann', 'eve'], 3_100, (seq) => (seq === 60 ? { text: 'a walrus' } : {}));
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  await expect(message(page, '3100')).toBeInViewport();
  await choose(page, en['chat.searchMessagesId']);
  await searchField(page).fill('walrus');
  await page.getByRole('button', { name: /a walrus/ }).click();
  await expect(message(page, 'a walrus')).toBeInViewport();
  // The neighbour has to be visible too: the result is shown within the chat and not on its own.
  await expect(message(page, '61')).toBeInViewport();
  await expect(page.getByRole('button', { name: /^Ann, a walrus/ })).toBeFocused();
  await toReturn(page).click();
  await expect(message(page, '3100')).toBeInViewport();

  // Opening the search again brings back the word and its results, so one can go on to another
  // result without typing.
  await choose(page, en['chat.searchMessagesId']);
  await expect(searchField(page)).toHaveValue('walrus');
  await expect(page.getByRole('button', { name: /a walrus/ })).toBeVisible();
});

test('“No results” shows only after an answer, and only the newest search counts', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'first things');
  server.write('lobby', 'ann', 'a firm word');
  await open('/chat/lobby');
  await choose(page, en['chat.searchMessagesId']);
  const found = (name: RegExp) => page.getByRole('dialog').getByRole('button', { name });
  const nothing = page.getByText(en['chats.noResultsChats']);

  // The search for 'firs' is held back while the one for 'firm' is answered. The late answer,
  // which contains 'first things', must not replace the newer result.
  const late = server.hold(SEARCH);
  await searchField(page).fill('firs');
  // The field may change only after the first request has reached the server, or the hold could
  // catch the second one instead.
  await expect.poll(() => server.seen(SEARCH)).toHaveLength(1);
  await searchField(page).fill('firm');
  await expect(found(/a firm word/)).toBeVisible();
  late.release();
  // Gives the released answer time to arrive. Without the pause the check would pass before a
  // wrong result could appear.
  await page.waitForTimeout(300);
  await expect(found(/first things/)).toBeHidden();

  // A failed search says nothing about what exists, so an error is shown and not “No results”.
  // Only the repeated search, answered with nothing, may say that.
  server.refuse(SEARCH, 500, 'server_error');
  await searchField(page).fill('firmament');
  await expect(page.getByText(en['common.error'])).toBeVisible();
  await expect(nothing).toBeHidden();
  await button(page, en['common.tryAgain']).click();
  await expect(nothing).toBeVisible();
});

test('a private chat closes on time without a message from the server, and the coach can reopen it', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob', { role: 'owner' });
  server.chat('lobby', { privateChat: true });
  // Six seconds leave time to open the chat and write a draft before it closes. The notice rounds
  // this up to 1 minute.
  const closesAt = Date.now() + 6_000;
  const support = { closed: false, closesAt, student: 'u_ann', coach: 'u_bob' };
  server.chat('sup_1', { kind: 'support', parent: 'lobby', support });
  server.join('sup_1', 'bob', { role: 'admin' });
  server.write('sup_1', 'ann', 'how do I begin?');
  await open('/chat/sup_1');
  await expect(page.getByText('Closes in 1 minute unless you reply.')).toBeVisible();
  await field(page).fill('well');
  // Cut off before the closing time, the page has to hide the field by its own clock. The wait of
  // 10 seconds is longer than what is left of the six.
  server.disconnect();
  await expect(field(page)).toBeHidden({ timeout: 10_000 });
  await expect(message(page, en['private.supportClosed'])).toBeVisible();

  server.reconnect();
  await button(page, en['private.supportReopen']).click();
  const confirm = { name: en['private.supportReopen'] };
  await page.getByRole('dialog').getByRole('button', confirm).click();
  await expect(page.getByText('Closes in 24 hours unless you reply.')).toBeVisible();
  // The draft begun before the closing has to be back in the reopened chat.
  await expect(field(page)).toHaveValue('well');
  await write(page, 'well, like this');
  await expect.poll(() => server.textsIn('sup_1')).toContain('well, like this');
});

test('hiding a person, or showing only one, keeps the reading position', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann', 'eve', 'dan'], 300);
  // Bob has read up to 100, so the chat opens at 101 with unread messages below. The three take
  // turns as senders: 103 is Eve's and 104 Dan's.
  server.readBy('lobby', 'bob', 100);
  await open('/chat/lobby');
  // Neither 101 nor 108 is Eve's, so both stay when she is hidden. Two messages some distance
  // apart show that the list has not moved much in either direction.
  const expectPlace = async () => {
    await expect(message(page, '101')).toBeInViewport();
    await expect(message(page, '108')).toBeInViewport();
  };
  await expectPlace();
  await nameOf(page, '103', 'Eve').click();
  await button(page, en['chat.hideTheirMessagesForMeHereId']).click();
  await expect(message(page, '103')).toBeHidden();
  await expectPlace();
  // The click would be repeated after some scrolling if a closing window caught it.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await nameOf(page, '104', 'Dan').click();
  await button(page, en['chat.showOnlyTheirMessagesInThisCommunityId']).click();
  await expect(message(page, 'You only see messages from Dan')).toBeVisible();
  // Going back to all messages brings many rows in again between Dan's, above and below, and the
  // place must hold through that as well.
  await button(page, en['chat.showAllId']).click();
  await expectPlace();
  await button(page, en['chat.showMessagesId']).click();
  await expectPlace();
});

test('the mention buttons continue from a mention picked in the list', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  // Messages 100, 200, 300 and 400 mention Bob. The checks look at the message after each, since
  // its text is just its number.
  server.fill('lobby', ['ann'], 400, (seq) =>
    seq % 100 === 0 ? { text: `@bob_user number ${seq}` } : {},
  );
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  const next = page.getByRole('button', { name: /^Go to the first unread mention/ });
  // A press of 700 ms counts as holding the button, which opens its menu instead of jumping.
  const hold = () => next.click({ delay: 700 });
  await next.click();
  await expect(message(page, '101')).toBeInViewport();
  await hold();
  await button(page, en['chat.allMentions']).click();
  await page.getByRole('button', { name: /number 300/ }).click();
  await expect(message(page, '301')).toBeInViewport();
  await hold();
  // From the picked mention 300 the previous one is 200. Had the button still counted from 100,
  // the last one it jumped to, it would not lead there.
  await button(page, en['chat.previousMention']).click();
  await expect(message(page, '201')).toBeInViewport();
});

test('a mention by a hidden person is skipped', async ({ page, server, open }) => {
  // Eve's mention at 166 comes before Dan's at 170, so without hiding her the button would stop at
  // hers.
  const mentions: Record<number, string> = { 166: '@bob_user by Eve', 170: '@bob_user by Dan' };
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann', 'eve', 'dan'], 200, (seq) =>
    mentions[seq] ? { text: mentions[seq], sender: seq === 166 ? 'u_eve' : 'u_dan' } : {},
  );
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  await nameOf(page, '199', 'Eve').click();
  await button(page, en['chat.hideTheirMessagesForMeHereId']).click();
  await expect(message(page, '199')).toBeHidden();
  await page.getByRole('button', { name: /^Go to the first unread mention/ }).click();
  await expect(page.getByRole('button', { name: /by Dan/ })).toBeInViewport();
  // Eve's mention, though never shown, has to be cleared along with Dan's; otherwise the button
  // would go on offering something that cannot be reached.
  await expect.poll(() => server.chat('lobby').members.get('u_bob')!.mentions.size).toBe(0);
});

test('a hidden person’s last messages are marked as read with the last visible one', async ({
  page,
  server,
  open,
}) => {
  const lastRead = () => server.chat('lobby').members.get('u_bob')!.lastRead;
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann', 'eve'], 201);
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  await nameOf(page, '201', 'Eve').click();
  await button(page, en['chat.hideTheirMessagesForMeHereId']).click();
  await expect(message(page, '201')).toBeHidden();
  server.write('lobby', 'eve', 'one more');
  // Message 202 is Eve's and never appears, yet Bob's reading mark has to move past it, not stop
  // at the last visible one.
  await expect.poll(lastRead).toBe(202);

  await button(page, en['common.back']).click();
  server.write('lobby', 'eve', 'and another');
  await page.getByRole('button', { name: /and another/ }).click();
  await expect(message(page, '200')).toBeInViewport();
  // Here 203 came while the chat was closed. On opening it the last visible message is 200, but
  // the mark must again reach the hidden end.
  await expect.poll(lastRead).toBe(203);
});

test('older messages show behind many of a hidden person', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  // Ann wrote up to 200 and Eve the last 100. With Eve hidden, a first load of the newest messages
  // may contain nothing to show, so the page has to go on loading until it reaches Ann's.
  server.fill('lobby', ['ann', 'eve'], 300, (seq) => ({
    sender: seq > 200 ? 'u_eve' : 'u_ann',
    createdAt: Date.now() - (300 - seq) * 600_000, // far enough apart to show each name
  }));
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  await nameOf(page, '300', 'Eve').click();
  await button(page, en['chat.hideTheirMessagesForMeHereId']).click();
  await expect(message(page, '200')).toBeInViewport();
});
