/*
 * Opens several tabs in one browser context, where they share storage and session, and checks what
 * becomes of unsent texts, drafts, settings and accounts when one of them closes, freezes, reloads
 * or signs out. Each test starts with Ann's account and a chat that holds Bob's "welcome". To get
 * unsent texts, a test makes the server refuse them; calling the function that `server.refuse`
 * returned ends this. Whether data was kept or deleted is read from the browser's files with
 * `filesIn`, because a screen could hide what is still on the disk.
 */
import type { Page } from '@playwright/test';
import { expect, stored, test } from '../app.mts';
import { button, en, field, message, POST, write } from '../conversation.mts';

const unsent = (page: Page) => page.getByText(en['Bubble.couldntSendTapToRetryBubble']);

/** Opens another tab of the same browser. */
async function anotherTab(page: Page, address = page.url()): Promise<Page> {
  const other = await page.context().newPage();
  await other.goto(address);
  // The splash must be gone from the page, not just hidden, so callers get a tab whose app has
  // started.
  await expect(other.locator('#splash')).toHaveCount(0);
  return other;
}

const signInAsBob = (page: Page) => signIn(page, 'bob');

/**
 * Returns as soon as the code is entered, without waiting for the session. Callers wait for
 * something of the new account, or use the gap to close another tab in the middle of signing in.
 */
async function signIn(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: en['welcome.continueWithEmailWelcome'] }).click();
  await page.getByLabel(en['email.whatsYourEmailAddressEmail']).fill(`${name}@kelvor.test`);
  await page.keyboard.press('Enter');
  await page.getByLabel(en['emailAccounts.codeLabel']).fill('123456');
}

test.use({ user: 'ann' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.write('lobby', 'bob', 'welcome');
});

test('a text written in a second tab is sent once, whichever tab closes first', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  const second = await anotherTab(page);
  await write(second, 'one');
  await expect(message(page, 'one')).toBeVisible();

  // Refuses each attempt until `recover` is called, so a retry can't succeed in between.
  const recover = server.refuse(POST, 500, 'server_error', { times: Infinity });
  await write(second, 'two');
  await expect(unsent(second)).toHaveCount(1);
  await second.reload();
  // The server has never accepted "two", so after the reload it can only come from the browser's
  // storage.
  await expect(message(second, 'two')).toBeVisible();
  await page.close();
  await write(second, 'three'); // the storage moves to this tab first
  await expect(unsent(second)).toHaveCount(2);
  // Opened before the second tab closes, so that there is always a tab left to take over the
  // unsent texts.
  const third = await anotherTab(second);
  await second.close();
  recover();
  // Comes after `recover`, or whatever the app sends on reconnecting would be refused again.
  server.cutSockets();

  // Compares the whole list, so a text sent by two tabs or in the wrong order fails here.
  await expect.poll(() => server.textsIn('lobby')).toEqual(['welcome', 'one', 'two', 'three']);
  await expect(message(third, 'three')).toBeVisible();
  await third.reload();
  await expect(message(third, 'three')).toBeVisible();
  await expect(unsent(third)).toHaveCount(0);
  // Counts again after the reload, in case a delivered text was still waiting in storage and went
  // out a second time.
  expect(server.textsIn('lobby')).toHaveLength(4);
});

/** Runs in the browser. As in WebKit, events of a terminated worker are lost. */
function endThreadsForGood() {
  const ended = new WeakSet<Worker>();
  window.Worker = class extends Worker {
    override terminate() {
      ended.add(this);
      super.terminate();
    }

    /**
     * Events that scripts dispatch on a worker pass through here and are dropped once it has been
     * terminated. The result is then false, as for a cancelled event.
     */
    override dispatchEvent(event: Event) {
      return !ended.has(this) && super.dispatchEvent(event);
    }
  };
}

test('unsent texts of a second tab survive its reload after the first tab has closed', async ({
  page,
  server,
  open,
}) => {
  // Has to come before `open`, since an init script affects only pages loaded later. Set on the
  // context, it applies to the second tab too.
  await page.context().addInitScript(endThreadsForGood);
  await open('/chat/lobby');
  const second = await anotherTab(page);
  await expect(message(second, 'welcome')).toBeVisible();
  await page.close();
  server.refuse(POST, 500, 'server_error', { times: Infinity });
  await write(second, 'not yet there');
  await expect(unsent(second)).toHaveCount(1);
  await second.reload();
  await expect(message(second, 'not yet there')).toBeVisible();
});

test('a text that a closed tab couldn’t send shows in the remaining one', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  const second = await anotherTab(page);
  server.refuse(POST, 500, 'server_error', { times: Infinity });
  await write(second, 'left behind');
  await expect(unsent(second)).toHaveCount(1);
  // While its own tab is open, a failed text shows as unsent only there.
  await expect(unsent(page)).toHaveCount(0);
  await second.close();
  // Brings it to the front.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(message(page, 'left behind')).toBeVisible();
  await expect(unsent(page)).toHaveCount(1);
});

test('signing out warns of unsent texts in another tab', async ({ page, server, open }) => {
  server.refuse(POST, 500, 'server_error', { times: Infinity });
  await open('/settings');
  const second = await anotherTab(page, `${server.url}/chat/lobby`);
  await write(second, 'not yet there');
  await expect(unsent(second)).toHaveCount(1);
  // This tab has no unsent texts of its own, so the warning has to take account of the other one.
  await page.getByRole('button', { name: en['settings.signOut'], exact: true }).click();
  await expect(page.getByText(en['settings.signOutLosesUnsent'])).toBeVisible();
});

test('a second tab has the settings of the first', async ({ page, server, open }) => {
  await open('/settings/language');
  await page.getByRole('radio', { name: 'Español' }).click();
  await page.getByRole('button', { name: 'Cambiar y volver a abrir' }).click();
  // The translated heading shows that the change is complete before the second tab reads the
  // settings.
  await expect(page.getByRole('heading', { name: 'Idioma' })).toBeVisible();
  const second = await anotherTab(page, `${server.url}/settings`);
  await expect(second.getByRole('tab', { name: 'Comunidades' })).toBeVisible();
});

test('a theme selected in one tab applies to the other, and ends with the session', async ({
  page,
  server,
  open,
}) => {
  const [light, dark] = ['rgb(244, 245, 247)', 'rgb(24, 34, 45)'];
  await open('/settings/chat');
  const second = await anotherTab(page, `${server.url}/settings`);
  await page.getByText(en['settings.darkChat'], { exact: true }).click();
  await expect(second.locator('html')).toHaveCSS('background-color', dark);
  await page.close();

  await signOut(second);
  await second.waitForURL('**/welcome');
  // Without script files the colour is what the page has before the app starts, so a theme left
  // over from the session would still make it dark.
  await second.route(/\.js$/, (route) => route.abort());
  await second.reload();
  await expect(second.locator('html')).toHaveCSS('background-color', light);
});

test('a person hidden in one tab is hidden in the other, also after a reload', async ({
  page,
  server,
  open,
}) => {
  server.write('lobby', 'eve', 'hello');
  await open('/chat/lobby');
  const second = await anotherTab(page);
  const hide = async (tab: Page, name: string) => {
    await message(tab, name).click();
    await tab.getByText(en['chat.hideTheirMessagesForMeHereId']).click();
  };
  await hide(page, 'Bob');
  await expect(message(second, 'welcome')).toBeHidden();
  await hide(second, 'Eve');
  await expect(message(page, 'hello')).toBeHidden();
  // Each tab has hidden one person. Both ids must be in one list, or one tab has overwritten the
  // other's choice.
  await stored(second, '["u_bob","u_eve"]');
  await page.reload();
  await expect(message(page, en['chats.noMessagesYetChats'])).toBeVisible();
});

test('a tab doesn’t stay signed in when another one signs out', async ({ page, server, open }) => {
  // Only Bob joins this chat, so its title shows that a tab has his account.
  server.chat('club', { title: 'Club of bob' });
  server.join('club', 'bob');
  await open('/chat/lobby');
  const second = await anotherTab(page, `${server.url}/settings`);
  await signOut(second);
  await page.waitForURL('**/welcome');

  await signInAsBob(second);
  // Only the second tab signs in; the first has to follow without being touched.
  for (const tab of [second, page]) await expect(message(tab, 'Club of bob')).toBeVisible();
  await second.reload();
  await expect(message(second, 'Club of bob')).toBeVisible();
});

/** Lets a test freeze the tab, as phones do in the background, and wake it. */
async function sleeper(page: Page): Promise<() => Promise<() => Promise<unknown>>> {
  const chrome = await page.context().newCDPSession(page);
  await chrome.send('Debugger.enable');
  // Works in two steps: calling this function freezes the tab, and calling its result wakes it.
  return async () => {
    // Listens before asking for the pause, or the event could be missed.
    const isAsleep = new Promise((resolve) => void chrome.once('Debugger.paused', resolve));
    await chrome.send('Debugger.pause');
    // A requested pause takes effect only when a script runs, so this starts an empty one. It
    // can't be awaited, as it doesn't finish while the tab is frozen, and its error is ignored if
    // the tab closes in that state.
    page.evaluate(() => undefined).catch(() => undefined); // the scripts stop here
    await isAsleep;
    // Turning the debugger off lets the scripts continue. The same sleeper can't freeze the tab
    // again afterwards.
    return () => chrome.send('Debugger.disable');
  };
}

const putToSleep = async (page: Page) => (await sleeper(page))();

test('signing out counts a frozen tab’s unsent texts, and the woken tab takes over the new account', async ({
  page,
  server,
  open,
}) => {
  server.chat('club', { title: 'Club of bob' });
  server.join('club', 'bob');
  await open('/chat/lobby');
  const recover = server.refuse(POST, 500, 'server_error', { times: Infinity });
  await write(page, 'not yet there');
  await expect(unsent(page)).toHaveCount(1);
  const second = await anotherTab(page, `${server.url}/settings`);
  const wake = await putToSleep(page);
  await button(second, en['settings.signOut']).click();
  // The frozen tab can't answer questions now, so its unsent text must be known without its help.
  await expect(second.getByText(en['settings.signOutLosesUnsent'])).toBeVisible();
  await second.getByRole('dialog').getByRole('button', { name: en['settings.signOut'] }).click();
  await second.waitForURL('**/welcome');
  await signInAsBob(second);
  await expect(message(second, 'Club of bob')).toBeVisible();

  // Sending works again before the tab wakes, so a text that it still tried to send would arrive
  // and be noticed below.
  recover();
  await wake();
  // It is signed in as bob now.
  await expect(page.getByRole('button', { name: /^You, welcome/ })).toBeVisible();
  for (const tab of [page, second]) {
    await tab.goto(`${server.url}/chats`);
    await expect(message(tab, 'Club of bob')).toBeVisible();
  }
  // Includes the sender, since the text must not arrive under either account: neither as Ann's
  // nor, after the tab has changed hands, as Bob's.
  const sent = server.chat('lobby').messages.map(({ text, sender }) => `${sender}: ${text}`);
  expect(sent).toEqual(['u_bob: welcome']);
});

// The last case signs the same person in again: even then the draft from before signing out must
// not return.
for (const [closing, next] of [
  ['before', 'bob'],
  ['while', 'bob'],
  ['after', 'bob'],
  ['long after', 'bob'],
  ['while', 'ann'],
] as const) {
  test(`a session leaves nothing when its frozen tab closes ${closing} ${next} signs in`, async ({
    page,
    server,
    open,
  }) => {
    await open('/chat/lobby');
    await field(page).fill('half a thought');
    await stored(page, 'half a thought');
    const second = await anotherTab(page, `${server.url}/settings`);
    // Installed before signing out, so that `fastForward` can later trigger the timers the app
    // sets from here on.
    await second.clock.install();
    await putToSleep(page);
    await signOut(second);
    await second.waitForURL('**/welcome');
    if (closing === 'before') await page.close();
    await signIn(second, next);
    if (closing === 'while') await page.close();
    await expect(message(second, 'lobby')).toBeVisible();
    // In the cases "before" and "while" the tab is already closed, and closing it again does
    // nothing.
    await page.close();
    if (closing === 'long after') {
      // Each attempt skips another minute and looks again, until the new account's address is in
      // the files.
      await expect(async () => {
        await second.clock.fastForward(60_000); // failed writes are retried
        expect((await filesIn(second)).includes(`${next}@kelvor.test`)).toBe(true);
      }).toPass();
    }
    await second.goto(`${server.url}/chat/lobby`);
    await expect(message(second, 'welcome')).toBeVisible();
    await expect(field(second)).toHaveValue('');

    // Once the new draft is in the files, writing has caught up, so the old one isn't missing
    // merely because of a delay.
    await field(second).fill('a new thought');
    await stored(second, 'a new thought');
    expect((await filesIn(second)).includes('half a thought')).toBe(false);
    await second.reload();
    await expect(field(second)).toHaveValue('a new thought');
  });
}

test('an outdated note of an earlier build deletes nothing', async ({ page, open }) => {
  await open('/chat/lobby');
  await field(page).fill('half a thought');
  await stored(page, 'half a thought');
  // Names Bob although the session is still Ann's. Trusting this entry would delete her draft.
  await page.evaluate(() => localStorage.setItem('account', 'u_bob'));
  await page.reload();
  await expect(field(page)).toHaveValue('half a thought');
});

test('data that an earlier build has left of another account is deleted as soon as the account is known', async ({
  page,
  open,
}) => {
  await open('/chat/lobby');
  await field(page).fill('half a thought');
  await stored(page, 'half a thought');
  // Lets the server's answer name Bob instead of Ann, so the draft in storage belongs to an
  // account other than the current one.
  await page.route('**/api/me', async (route) => {
    const answer = await route.fetch();
    await route.fulfill({ body: (await answer.text()).replace('"u_ann"', '"u_bob"') });
  });
  await page.reload();
  await expect(async () => {
    expect((await filesIn(page)).includes('half a thought')).toBe(false); // fails during a reload
  }).toPass();
  await expect(field(page)).toHaveValue('');
});

test('unwritten text of a frozen tab never reaches the next user’s storage', async ({
  page,
  server,
  open,
}) => {
  await open('/settings');
  const second = await anotherTab(page, `${server.url}/chat/lobby`);
  // Connects the debugger before typing, so that the freeze can follow the input with as little
  // delay as possible.
  const sleep = await sleeper(second);
  await field(second).fill('half a thought');
  const wake = await sleep(); // before it has stored the text
  await signOut(page);
  await signIn(page, 'bob');
  await expect(message(page, 'lobby')).toBeVisible();
  // Bob's storage has to exist before the tab wakes; otherwise there would be nothing that the old
  // text could wrongly get into.
  await stored(page, 'bob@kelvor.test');
  await wake();
  // It is signed in as bob now.
  await expect(second.getByRole('button', { name: /^You, welcome/ })).toBeVisible();
  expect((await filesIn(page)).includes('half a thought')).toBe(false);
});

/**
 * Confirms the dialog but doesn't wait for the session to end. Callers that depend on this wait
 * for the welcome screen.
 */
async function signOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: en['settings.signOut'], exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: en['settings.signOut'] }).click();
}

/** Everything that the browser keeps for the app's database, as text. */
const filesIn = (page: Page) =>
  page.evaluate(async () => {
    // Walks through the origin's private folders and joins the contents of their files. As it
    // reads raw database files, it can also find text that was deleted from a table but not yet
    // overwritten.
    const read = async (folder: FileSystemDirectoryHandle): Promise<string> => {
      const texts: string[] = [];
      for await (const entry of folder.values()) {
        const isFile = entry instanceof FileSystemFileHandle;
        texts.push(isFile ? await (await entry.getFile()).text() : await read(entry as never));
      }
      return texts.join('');
    };
    return read(await navigator.storage.getDirectory());
  });

test('after signing out the browser has nothing left of the messages', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  server.refuse(POST, 500, 'server_error', { times: Infinity });
  await write(page, 'for nobody else');
  await expect(unsent(page)).toHaveCount(1);
  // Makes sure that both texts were on the disk, or their absence later would prove nothing. They
  // may be in either order, and `[^]` also matches line breaks.
  await expect
    .poll(() => filesIn(page))
    .toMatch(/welcome[^]*for nobody else|for nobody else[^]*welcome/);
  await page.goto(`${server.url}/settings`);
  await signOut(page);
  await page.waitForURL('**/welcome');
  await expect.poll(() => filesIn(page)).not.toMatch(/for nobody else|welcome|lobby/);
});

test('without any storage users can still sign in and write', async ({ page, server, open }) => {
  // Storage belongs to an origin, so a page of the server has to be open to prepare it, and this
  // must happen before `open` starts the app.
  await page.goto(`${server.url}/_expo/none`);
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    await root.getFileHandle('expo-sqlite', { create: true }); // takes the name of SQLite's folder
  });
  await open('/settings');
  await signOut(page);
  await signInAsBob(page);
  await message(page, 'lobby').click();
  await write(page, 'hello');
  await expect.poll(() => server.textsIn('lobby')).toEqual(['welcome', 'hello']);
  await expect(unsent(page)).toHaveCount(0);
});

test('on a full disk users can still write, and closing the page warns of unsent texts', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await expect(message(page, 'welcome')).toBeVisible();
  const chrome = await context.newCDPSession(page);
  const { origin } = new URL(server.url);
  // Leaves room for a single byte, but only after the chat has loaded, so the app starts with
  // storage that works and loses it while running.
  await chrome.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
  const long = 'x'.repeat(4_000);
  await write(page, long);
  await expect.poll(() => server.textsIn('lobby')).toEqual(['welcome', long]);

  const recover = server.refuse(POST, 500, 'server_error', { times: Infinity });
  // 4,000 times x and a y, less the first character: again 4,000 characters, but distinguishable
  // from the previous text.
  await write(page, `${long}y`.slice(1));
  await expect(unsent(page)).toHaveCount(1);
  // Waits for the dialog before the reload is requested. The reload itself isn't awaited, since it
  // is held up until the question is answered.
  const asked = page.waitForEvent('dialog');
  void page.reload().catch(() => undefined);
  const question = await asked;
  expect(question.type()).toBe('beforeunload');
  // Dismissing the question keeps the page open, and with it the text that the full disk couldn't
  // take. It then arrives as the third one.
  await question.dismiss();
  recover();
  server.cutSockets();
  await expect.poll(() => server.textsIn('lobby')).toHaveLength(3);
});
