/*
 * Follows a private request from the writer's side, as bob, through lost connections, slow loading
 * and the team's approval. The tests write in the page, break or delay chosen server routes, and
 * then compare the page with what the server's world holds. An approval comes either from ann's
 * own browser or from a direct call to the server, which works while bob's page is offline. What
 * matters throughout is that a text is neither lost nor doubled when the request becomes a chat.
 */
import type { Browser, Page } from '@playwright/test';
import type { LocalServer } from '../../../server/index';
import { expect, signIn, test } from '../app.mts';
import { button, en, field, message, write } from '../conversation.mts';

const CREATE = 'POST /chats/:id/private/requests';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.chat('runners', { title: 'Runners', kind: 'group', privateChat: true });
  server.join('runners', 'ann', { role: 'owner' });
  server.join('runners', 'bob');
});

/** A second person, in a browser of their own. */
async function openFor(
  browser: Browser,
  server: LocalServer,
  name: string,
  address: string,
): Promise<Page> {
  // A new context has its own cookies and storage, so signing in here leaves the first person's
  // session alone. The caller closes the context.
  const page = await (await browser.newContext()).newPage();
  await signIn(page, server, name);
  await page.goto(server.url + address);
  return page;
}

/** Approves the only request, as the team. */
async function accept(server: LocalServer): Promise<void> {
  // Takes the first key, so a request must already be on the server. The tests wait for the
  // pending notice before they call this.
  const [id] = [...server.world.requests.keys()];
  await fetch(`${server.api}/chats/runners/private/requests/${id}`, {
    method: 'POST',
    headers: {
      authorization: `Bearer ${server.signIn('ann')}`,
      'content-type': 'application/json',
      'x-lang': 'en',
      'x-app-cap': 'support, private',
    },
    body: JSON.stringify({ action: 'accept' }),
  });
}

/**
 * One inner list for each request: [['one', 'two', 'three']] means a single request with three
 * texts in that order, while two requests would give two lists.
 */
const requestsOf = (server: LocalServer) =>
  [...server.world.requests.values()].map(({ messages }) => messages.map(({ text }) => text));

test('texts written offline survive a restart and arrive once, in order', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/message-request/runners');
  await expect(field(page)).toBeVisible();
  // Else the first text is sent before the connection is lost.
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  // The third text reaches the limit for a pending request, so the notice appears and the field
  // goes away.
  for (const text of ['one', 'two', 'three']) await write(page, text);
  await expect(message(page, en['privateRequests.pendingLimit'])).toBeVisible();
  await expect(field(page)).toBeHidden();

  // Closes the page first: else the app would start sending and be stopped halfway.
  await page.goto('about:blank');
  // Infinity keeps the route failing until liftFaults, however often the app tries again.
  server.loseRequest('GET /sync', Infinity);
  // Else the first text is sent before the page has closed.
  server.loseRequest('GET /me/private', Infinity);
  await context.setOffline(false);
  await open('/message-request/runners');
  await expect(message(page, en['privateRequests.awaitingConnection'])).toBeVisible();
  await expect(message(page, 'three')).toBeInViewport({ ratio: 1 });
  // Nothing has reached the server yet, so the texts shown after the restart come from what the
  // browser has stored.
  expect(requestsOf(server)).toEqual([]);

  await page.goto('about:blank');
  server.liftFaults();
  server.loseAnswer(CREATE); // the browser may repeat it
  await open('/message-request/runners');
  await expect(message(page, en['privateRequests.pending'])).toBeVisible();
  // Comparing the whole list catches a second request or a repeated text, which a retry after the
  // lost answer could cause.
  await expect.poll(() => requestsOf(server)).toEqual([['one', 'two', 'three']]);
  for (const text of ['one', 'two', 'three']) {
    await expect(page.getByText(text, { exact: true }).filter({ visible: true })).toHaveCount(1);
  }
});

test('a request that fails to load says so, and can be loaded again', async ({
  page,
  server,
  open,
}) => {
  server.writeToTeam('runners', 'bob', 'May I come?');
  server.loseRequest('GET /me/private', Infinity);
  await open('/message-request/runners?request=any');
  await expect(page.getByText(en['api.offline'])).toBeVisible();
  server.liftFaults();
  const again = button(page, en['common.tryAgain']);
  // A click that finds no button is ignored, because the next check decides: the message must
  // show, whoever started the loading.
  await again.click({ timeout: 5_000 }).catch(() => undefined); // the app may be quicker, once it is connected
  await expect(message(page, 'May I come?')).toBeVisible();
});

test('the page doesn’t say who may write before the account is known', async ({
  page,
  server,
  open,
}) => {
  server.delay('GET /me', 1500);
  await open('/message-request/runners');
  await page.waitForTimeout(500);
  // Looks once, 500 ms into a delay of 1500 ms. An expectation that retries would also pass if the
  // text had shown and then gone away.
  expect(await page.getByText(en['privateRequests.unavailable']).count()).toBe(0);
  await expect(field(page)).toBeVisible();
});

test('an approval turns the request into a chat on both sides, in place', async ({
  page,
  browser,
  server,
  open,
}) => {
  await open('/message-request/runners');
  await write(page, 'may I ask something?');
  await expect(message(page, en['privateRequests.pending'])).toBeVisible();
  // The pending notice has been awaited, so the request exists on the server and its id can be
  // read.
  const [id] = [...server.world.requests.keys()];
  const address = `/message-request/runners?request=${id}&reviewer=pending`;
  const team = await openFor(browser, server, 'ann', address);
  await expect(message(team, 'may I ask something?')).toBeVisible();
  await write(page, 'it is about my knee');
  await expect(message(team, 'it is about my knee')).toBeVisible();

  await button(team, en['privateRequests.hold']).click();
  await expect(message(team, en['privateRequests.heldReviewHelp'])).toBeVisible();
  // Holding the request changes the team's page, while the writer still reads that it is pending.
  await expect(message(page, en['privateRequests.pending'])).toBeVisible();
  // Left unsent on purpose: the draft has to outlive the change from request to chat, which is
  // checked after the approval.
  await field(page).fill('half a text');

  server.loseAnswer('POST /chats/:id/private/requests/:rid'); // the approval is looked up
  await button(team, en['privateRequests.accept']).click();
  for (const side of [team, page]) {
    await expect(message(side, en['private.supportAccepted'])).toBeVisible();
    await expect(message(side, 'it is about my knee')).toBeVisible();
    // The chat appears under the request's address, so neither side is sent to another screen.
    expect(side.url()).toContain('/message-request/runners');
  }
  await expect(field(page)).toHaveValue('half a text');
  await field(page).press('Enter');
  await expect(message(team, 'half a text')).toBeVisible();
  await team.context().close();
});

test('a text written offline during the approval moves to the chat’s field', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/message-request/runners');
  await write(page, 'one');
  await expect(message(page, en['privateRequests.pending'])).toBeVisible();
  await context.setOffline(true);
  await write(page, 'two');
  await field(page).fill('half of three');
  // This call is made by the test process, not by the page, so it succeeds while the browser
  // context is offline. The approval is thus in place before 'two' can be sent.
  await accept(server);
  await context.setOffline(false);
  await expect(message(page, en['private.supportAccepted'])).toBeVisible();
  // The unsent text comes first and the draft follows on a new line, in the order they were
  // written.
  await expect(field(page)).toHaveValue('two\nhalf of three');
});

test('a text sent at the moment of the approval moves to the chat’s field, once', async ({
  page,
  server,
  open,
}) => {
  // Has to be added before the page opens. It changes the prototype, so workers that the app
  // creates later are covered too.
  await page.addInitScript(() => {
    // Stores a text slowly, as a nearly full disk does.
    const worker = Worker.prototype as { postMessage: (...message: unknown[]) => void };
    const post = worker.postMessage;
    // A plain function, because `this` must be the worker that the message is for; the arrow
    // function inside keeps it for the delayed call.
    worker.postMessage = function (...message) {
      const isText = /INSERT INTO private_request/.test(JSON.stringify(message[0]));
      const isSecond = isText && sessionStorage.getItem('slow') === 'yes';
      // The flag goes from 'yes' to 'held' with the first matching insert, so one text is delayed
      // by 2,500 ms and later ones are not. It also tells the test that the moment has come.
      if (isSecond) sessionStorage.setItem('slow', 'held');
      setTimeout(() => post.apply(this, message), isSecond ? 2_500 : 0);
    };
  });
  await open('/message-request/runners');
  await write(page, 'one');
  await expect(message(page, en['privateRequests.pending'])).toBeVisible();
  // Set after the first text is pending, so that 'one' is stored without the delay.
  await page.evaluate(() => sessionStorage.setItem('slow', 'yes'));
  await write(page, 'two');
  // Now the second text is written but not yet stored, and the approval falls into that gap.
  await page.waitForFunction(() => sessionStorage.getItem('slow') === 'held');
  await accept(server);
  await expect(message(page, en['private.supportAccepted'])).toBeVisible();
  // 3,000 ms outlasts the delay of 2,500 ms. A second copy added by the late storing would then
  // show in the field's value.
  await page.waitForTimeout(3_000); // until the text is stored
  await expect(field(page)).toHaveValue('two');
});
