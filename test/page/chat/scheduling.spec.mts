/*
 * Schedules texts from two tabs of one browser and compares the server's list with what each field
 * shows. Delayed calls or a falsified answer create the moments in which one tab can't know what
 * has happened. An emptied field means that the text was accepted, a filled one that its state is
 * still unclear.
 */
import type { Page } from '@playwright/test';
import type { LocalServer } from '../../../server/index';
import { expect, test } from '../app.mts';
import { button, en, field } from '../conversation.mts';

const POST = 'POST /chats/:id/scheduled';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

async function schedule(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  // A press of 700 milliseconds instead of a plain click brings up the choice of times used next.
  await button(page, en['privateRequests.sendMessage']).click({ delay: 700 });
  await button(page, en['ScheduleSheet.in1HourSchedulesheet']).click();
}

const textsIn = (server: LocalServer) =>
  [...server.chat('lobby').scheduled.values()].map(({ text }) => text);

test('two tabs that schedule at the same moment both get their text scheduled', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/lobby');
  const beside = await context.newPage();
  await beside.goto(`${server.url}/chat/lobby`);
  // Reading and writing the list both take three seconds longer, so the second tab starts while
  // the first one's call is still under way.
  for (const call of [POST, 'GET /chats/:id/scheduled'] as const) server.delay(call, 3_000);
  await schedule(page, 'We meet at 5');
  await schedule(beside, 'Bring cake');
  for (const tab of [page, beside]) await expect(field(tab)).toHaveValue('');
  expect(textsIn(server)).toEqual(['We meet at 5', 'Bring cake']);
});

test('a text of unclear state that is corrected in another tab is scheduled once', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/lobby');
  const beside = await context.newPage();
  await beside.goto(`${server.url}/chat/lobby`);
  // The server receives the request and stores the text, but this tab sees only a failure. The
  // pattern also fits reading the list, so the tab can't find out that way either; the other tab
  // isn't affected.
  await page.route('**/scheduled', async (route) => {
    await route.fetch();
    await route.fulfill({ status: 500 });
  });
  await schedule(page, 'We meet at 5');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(field(page)).toHaveValue('We meet at 5');
  expect(textsIn(server)).toEqual(['We meet at 5']);
  await schedule(beside, 'We meet at 6');
  await expect(field(beside)).toHaveValue('');
  // The corrected text has to take the place of the first one; two entries would mean that it was
  // scheduled twice.
  expect(textsIn(server)).toEqual(['We meet at 6']);
});
