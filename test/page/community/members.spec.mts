/*
 * Works on the member list of a public group that ann owns and bob belongs to, and checks the
 * server's records of members and bans as well as the page. Most member actions go through choose,
 * which stops before any dialog, so each test decides how to answer it. Where the number or
 * absence of requests matters, the test reads it from the server's list of calls.
 */
import type { Page } from '@playwright/test';
import { sell, subscribe } from '../../../server/api/paid';
import { cents } from '../../../src/lib/records/money';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

test.beforeEach(({ server }) => {
  server.chat('team', { title: 'Runners', kind: 'group', visibility: 'public' });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
});

const MEMBERS = 'GET /chats/team/members';
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

/**
 * Opens the menu of one member, found by the displayed name (Bob, not bob), and presses an entry
 * in it. A dialog that the entry opens is left for the caller to answer.
 */
async function choose(page: Page, name: string, action: string) {
  await button(page, `More options: ${name}`).click();
  await button(page, action).click();
}

test('a removed member can join again, a banned one can’t', async ({ page, server, open }) => {
  server.join('team', 'eve');
  await open('/chat/members/team');
  // These are the server's own collections, changed in place, so they can be taken before the
  // actions and read after them.
  const { members, banned } = server.chat('team');
  for (const [name, action, confirm] of [
    ['Bob', 'Remove member (they can rejoin)', 'Remove member'],
    ['Eve', 'Ban from community', 'Ban member'],
  ] as const) {
    const said = new RegExp(`^${name} was (removed|banned) from`);
    await choose(page, name, action);
    await page.getByRole('dialog').getByRole('button', { name: confirm, exact: true }).click();
    await expect(page.getByText(said)).toBeVisible();
    // The row has to be gone before the next round opens another menu.
    await expect(button(page, `More options: ${name}`)).toHaveCount(0);
  }
  // Both people have left the members, but only Eve is among the banned, and that is what keeps
  // her from joining again.
  expect([...members.keys()]).toEqual(['u_ann']);
  expect([...banned]).toEqual(['u_eve']);
});

test('a removal interrupted by closing the tab is finished by the next start, though another tab was open', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/members/team');
  // A removal is a ban that is lifted straight afterwards. Holding the ban lets the tab close
  // between the two steps.
  const ban = server.hold('POST /chats/:id/members/:uid/ban');
  await choose(page, 'Bob', 'Remove member (they can rejoin)');
  await page.getByRole('dialog').getByRole('button', { name: 'Remove member' }).click();
  await ban.arrived;
  const beside = await context.newPage();
  await beside.goto(`${server.url}/chats`);
  await expect(beside.getByText('Runners').first()).toBeVisible();
  await beside.waitForTimeout(1_000); // it has synchronised
  await page.close();
  ban.release();
  const { banned } = server.chat('team');
  // The held ban still takes effect although its tab is gone, which leaves bob banned with nobody
  // to lift it.
  await expect.poll(() => [...banned]).toEqual(['u_bob']);
  // The other tab was already running when the removal broke off, so its reload serves as the next
  // start. It has to lift the ban that the closed tab left behind.
  await beside.reload();
  await expect.poll(() => [...banned]).toEqual([]);
});

test('a paying member can’t be removed while the refund is unknown or the balance too low for it', async ({
  page,
  server,
  open,
}) => {
  server.world.features.payments = true;
  const chat = server.chat('team');
  // 12,000 cents are a yearly price of 120.00.
  sell(server.world, chat, { year: cents(12_000) });
  subscribe(server.world, chat, 'u_bob', 'year'); // earned, but not available yet
  await open('/chat/members/team');
  // The cost of the refund is asked for before any dialog opens. While it is unknown, the page
  // must offer no confirmation at all.
  server.refuse('GET /chats/:id/paid/kick-cost/:uid', 503, 'server_error');
  await choose(page, 'Bob', 'Ban from community');
  await expect(page.getByText('Something went wrong. Try again')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // The second attempt learns the cost, but bob's payment isn't available yet to cover it. Ann is
  // offered to stop the renewal instead.
  await choose(page, 'Bob', 'Ban from community');
  await expect(page.getByText('Your balance is too low for the refund')).toBeVisible();
  await button(page, 'Turn off renewal').click();
  await expect(page.getByText('Subscription renewal turned off')).toBeVisible();
  expect(server.seen('POST /chats/:id/members/:uid/ban')).toEqual([]);
  expect(chat.members.has('u_bob')).toBe(true);
});

test('an admin can grant only their own permissions; the others stay as they were', async ({
  page,
  server,
  open,
}) => {
  server.join('team', 'ann', { role: 'admin', perms: ['ban', 'add_admins'] });
  server.join('team', 'bob', { role: 'admin', perms: ['pin', 'ban'] });
  await open('/chat/members/team');
  await choose(page, 'Bob', 'Admin permissions');
  // These are the permissions that ann doesn't hold herself. Her own two, ban and add_admins, stay
  // open to change.
  await expect(page.getByRole('switch', { disabled: true })).toHaveCount(6);
  await page.getByRole('switch', { name: /^Manage members/ }).click();
  await page.getByRole('switch', { name: /^Appoint admins/ }).click();
  await button(page, 'Save').click();
  await expect(page.getByText('Permissions saved')).toBeVisible();
  // Bob had pin and ban. Ann switched ban off and add_admins on, and pin stays although she
  // doesn't hold it. Joining without options returns his record with the permissions as they are.
  expect(server.join('team', 'bob').perms).toEqual(['pin', 'add_admins']);
});

test('ten thousand members render only the visible rows, and a search sends one request per pause', async ({
  page,
  server,
  open,
}) => {
  const { members } = server.chat('team');
  const bob = members.get('u_bob')!;
  for (let i = 0; i < 10_000; i += 1) {
    const { id } = server.user(`runner${i}`);
    // Every new record is a copy of bob's. The account must come after the spread, or all of them
    // would carry his id.
    members.set(id, { ...bob, account: id });
  }
  await open('/chat/members/team');
  const rows = page.getByRole('button', { name: /^More options: / });
  await expect(rows.first()).toBeVisible();
  await rows.first().hover();
  // Scrolls one step and gives the highest number among the rendered names: "Runner37" counts as
  // 37. A name without digits counts as 0, because Number(null) is 0, so it can't spoil the
  // maximum.
  const furthest = async () => {
    await page.mouse.wheel(0, 1500);
    const names = await rows.evaluateAll((all) => all.map((one) => one.ariaLabel ?? ''));
    return Math.max(...names.map((name) => Number(/\d+$/.exec(name))));
  };
  await expect.poll(furthest).toBeGreaterThan(200);
  // The list has passed number 200 by now, yet fewer than 60 rows exist, so the rows left behind
  // must have been removed.
  expect(await rows.count()).toBeLessThan(60);

  // Loading and scrolling have already asked for members. Cutting the list at this length leaves
  // the requests of the search alone.
  const before = server.seen(MEMBERS).length;
  await button(page, 'Search members').click();
  await page.getByPlaceholder('Search members').pressSequentially('runner9999');
  await expect(button(page, 'More options: Runner9999')).toBeVisible();
  await expect(rows).toHaveCount(1);
  const asked = server.seen(MEMBERS).slice(before).length;
  expect(asked).toBeLessThan(4); // one, unless the machine itself pauses between the ten keys
});

test('Escape ends the search for members', async ({ page, open }) => {
  await open('/chat/members/team');
  const opener = page.getByRole('button', { name: 'Search members' });
  await opener.click();
  // Nothing is clicked before typing, so the search field must take the focus by itself when it
  // opens.
  await page.keyboard.type('nobody');
  await expect(button(page, 'More options: Bob')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(button(page, 'More options: Bob')).toBeVisible();
  await expect(opener).toBeFocused();
  // Escape may close only the search; the page with the list has to stay.
  await expect(page).toHaveURL(/\/chat\/members\/team$/);
});

test('a list that fails to load isn’t shown as empty', async ({ page, server, open }) => {
  // The refusal lasts until lift is called, so that repeated attempts by the app fail as well.
  const lift = server.refuse(MEMBERS, 500, 'server_error', { times: Infinity });
  await open('/chat/members/team');
  await expect(page.getByText('This page couldn’t be loaded.')).toBeVisible();
  await expect(page.getByText('There are no members to display.')).toHaveCount(0);
  lift();
  await button(page, 'Try again').click();
  await expect(button(page, 'More options: Bob')).toBeVisible();
});

test('a very long name leaves room for the mark “you”', async ({ page, server, open }) => {
  server.user('ann', { name: 'Featherstonehaugh '.repeat(10) });
  await open('/chat/members/team');
  // A ratio of 1 demands the whole mark on the screen, so the name of 180 characters has to give
  // way and not the mark.
  await expect(page.getByText('(you)', { exact: true })).toBeInViewport({ ratio: 1 });
});
