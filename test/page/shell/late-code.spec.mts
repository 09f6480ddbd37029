/*
 * Tests what the user sees when a part of the app's code is late, unreachable or gone after an
 * update. Routes in the browser stand between page and server: they abort, delay or answer the
 * requests for chosen script files. `update` imitates a new build that lacks one old file until
 * the page is loaded again. Several tests leave a text unsent, because retrying or reopening must
 * not lose it.
 */
import type { Page, Route } from '@playwright/test';
import { expect, test } from '../app.mts';
import { button, en, field } from '../conversation.mts';

test.use({ user: 'bob' });

/** Code shared by conversations and other subjects. It loads after the first render. */
const SHARED = '**/shared-*.js';

test('a chat pressed before its code has loaded opens when that arrives', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'hello');
  // The route looks this variable up at each request, so the test can change the behaviour without
  // a new route.
  let answer = (route: Route) => route.abort();
  await page.route(SHARED, (route) => answer(route));
  await open('/chats');
  await page.getByText('lobby', { exact: true }).click();
  const again = button(page, en['common.tryAgain']);
  await expect(again).toBeVisible();

  let arrive = () => {};
  // The promise runs its function at once, so `arrive` already settles it when the next lines use
  // it.
  const isThere = new Promise<void>((settle) => (arrive = settle));
  answer = async (route) => {
    await isThere;
    await route.continue();
  };
  await again.click();
  // The retried request is still waiting, so progress must show until `arrive` is called.
  await expect(page.getByRole('progressbar').last()).toBeVisible();
  arrive();
  await expect(page.getByText('hello', { exact: true }).last()).toBeInViewport();
});

test('offline, a button whose code hasn’t loaded says why nothing opens', async ({
  page,
  context,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  await page.route('**/MuteSheet-*.js', (route) => route.abort());
  await open('/chat/info/lobby');
  await expect(page.getByText('@bob_user')).toBeVisible();
  // The screen has to be complete before this, or more than the sheet's code would fail to load.
  await context.setOffline(true);
  await button(page, 'Mute').click();
  await expect(page.getByText(en['api.offline'])).toBeVisible();
});

/** Gives the server the files of a newer build, without `gone`. A reloaded page gets them all. */
async function update(page: Page, gone: string): Promise<void> {
  // The old page gets 404 for `gone`. The first navigation clears the flag, before the new page
  // asks for its scripts.
  let isOld = true;
  await page.route(gone, (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  // Matches addresses without any dot, so files with an extension pass by. Calls to the API and
  // other methods than GET go on to the earlier routes.
  await page.route(/^[^.]+$/, (route) => {
    const request = route.request();
    if (request.url().includes('/api/') || request.method() !== 'GET') return route.fallback();
    // A page fetched by the running app names another start script, from which the app can tell
    // that the build has changed.
    if (!request.isNavigationRequest())
      return route.fulfill({ body: '<script src="/_expo/static/js/web/start-new.js"></script>' });
    isOld = false;
    return route.continue();
  });
}

test('a screen missing after an update opens on a retry, and unsent text stays', async ({
  page,
  server,
  open,
}) => {
  ['ann', 'bob'].forEach((name) => server.join('lobby', name));
  await open('/chat/lobby');
  // Set after the chat has opened, so that the running page counts as the old build.
  await update(page, '**/UserProfile-*.js');
  await field(page).fill('half a thought');
  await page.getByRole('button', { name: /^lobby/ }).click();
  await page.getByText('@ann_user').click();
  await button(page, en['common.tryAgain']).click();
  await expect(page.getByText('@ann_user')).toBeVisible();
  await page.goto(`${server.url}/chat/lobby`);
  await expect(field(page)).toHaveValue('half a thought');
});

test('a panel missing after an update offers to reopen the app', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  await open('/chat/lobby');
  await field(page).fill('half a thought');
  await update(page, '**/EmojiGifPanel-*.js');
  await button(page, en['EmojiGifPanel.emojiEmojigifpanel']).click();
  // Awaited from before the click, so that a quick reload isn't missed.
  const reopened = page.waitForEvent('load');
  await button(page, en['ota.reopen']).click();
  await reopened;
  await button(page, en['EmojiGifPanel.emojiEmojigifpanel']).click();
  await expect(
    page.getByRole('group', { name: en['EmojiGifPanel.emojiEmojigifpanel'] }),
  ).toBeVisible();
  await expect(field(page)).toHaveValue('half a thought');
});

const CALL = '**/CallScreen-*.js';

test('a call can be answered although an update has removed its screen’s code', async ({
  page,
  server,
  open,
}) => {
  ['ann', 'bob'].forEach((name) => server.join('dm', name));
  // The code must have arrived before `update` takes it away; the call screen then opens from what
  // the page already has.
  const isFetched = page.waitForResponse(CALL);
  await open('/chats');
  await isFetched;
  await update(page, CALL);
  server.ring('dm', 'ann');
  await expect(button(page, en['call.answerCall'])).toBeVisible();
});

test('the browser asks before a form is lost to a newer build', async ({ page, server, open }) => {
  server.chat('dm', { kind: 'dm', title: 'Ann' });
  ['ann', 'bob'].forEach((name) => server.join('dm', name));
  await page.route(CALL, (route) => route.abort()); // else it is loaded before the update
  await open('/community/new');
  const name = page.locator('input').first();
  await name.fill('My community');
  // The newest route is asked first, so this 404 replaces the abort above.
  await update(page, CALL);
  server.ring('dm', 'ann');
  // With a listener waiting, Playwright leaves the dialog to the test. Dismissing it keeps the
  // page, so the form and the retry button must still be there.
  const asked = page.waitForEvent('dialog');
  await button(page, en['common.tryAgain']).click();
  await (await asked).dismiss();
  await expect(button(page, en['common.tryAgain'])).toBeVisible();
  await expect(name).toHaveValue('My community');
});
