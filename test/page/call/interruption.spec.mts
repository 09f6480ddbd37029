/*
 * Checks that a call gives back the page it covered: a recording, an open menu or sheet, a
 * half-filled form, the focus. Each test brings bob's page into some state, runs talk, and looks
 * at the page again. talk carries one call from the ring to bob's hang-up and returns when the
 * page has left the call screen. Its optional callback runs while the call is showing, for key
 * presses or server answers that must fall into that time. The setup provides a private chat for
 * the ringing and a lobby for the things to interrupt.
 */
import type { Locator, Page } from '@playwright/test';
import { WebSocket } from 'ws';
import { storeFile } from '../../../server/api/media';
import type { LocalServer } from '../../../server/index';
import { landscape } from '../../../server/lively/drawing';
import { ticketFor } from '../../../server/meetings';
import { button, en, field, toRead } from '../conversation.mts';
import { expect, microphones, test } from '../people.mts';

const send = en['privateRequests.sendMessage'];
/**
 * Matches 0:02 to 0:09. Before the call this makes sure that something has been recorded, and
 * after it that the recording is still there and its time hasn't run past nine seconds.
 */
const recorded = (page: Page) => page.getByLabel(/^Recording, 0:0[2-9]/);

test.beforeEach(({ server }) => {
  server.chat('dm', { kind: 'dm', title: 'Ann' });
  server.join('dm', 'ann');
  server.join('dm', 'bob');
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

/** Ann calls bob, who answers and hangs up again. */
async function talk(server: LocalServer, bob: Page, meanwhile?: () => Promise<void>) {
  await expect.poll(() => server.world.hub.isOpen('u_bob')).toBe(true);
  const { id } = server.ring('dm', 'ann');
  const ticket = { meeting: id, account: 'u_ann', isHost: false };
  const ann = new WebSocket(ticketFor(server.world, ticket));
  await button(bob, en['call.answerCall']).click();
  // Waits until the button can be used, not just seen, before the callback gets its turn.
  await expect(button(bob, en['call.microphoneMutedCall'])).toBeEnabled();
  await meanwhile?.();
  await button(bob, en['call.endCallCall']).click();
  // Callers look at the page below right after talk, so the address must have changed first. Ann's
  // socket closes only then, which leaves bob's button as the thing that ends the call.
  await expect(bob).not.toHaveURL(/\/call$/);
  ann.close();
}

test('a voice note doesn’t record a call, and can be sent after it', async ({
  server,
  visitAs,
}) => {
  const bob = await visitAs('bob', '/chat/lobby');
  await button(bob, en['chat.voiceMessage']).click();
  await expect(recorded(bob)).toBeVisible();
  await talk(server, bob, async () => {
    // The recording opened the microphone once. During the call it must be closed, even though the
    // note isn't finished.
    await expect.poll(() => microphones(bob)).toEqual({ open: 0, ever: 1 });
  });
  await expect(recorded(bob)).toBeVisible();
  // The interrupted note must not have been sent by itself; it goes out with the press below, as a
  // single message.
  expect(server.textsIn('lobby')).toEqual([]);
  await button(bob, send).click();
  await expect.poll(() => server.chat('lobby').messages).toMatchObject([{ kind: 'voice' }]);
  await expect(field(bob)).toBeVisible();
});

const menu = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });

/** What a call interrupts, with the address and the steps to open it. */
const OPENED: Record<string, [address: string, open: (page: Page) => Promise<unknown>]> = {
  'the attach sheet': [
    '/chat/lobby',
    async (page) => {
      await button(page, en['chatErgonomics.sendMedia']).click();
      await page.getByRole('tab', { name: 'Poll', exact: true }).click();
    },
  ],
  'the menu of a message': [
    '/chat/lobby',
    (page) => page.getByRole('button', { name: /^Ann, Owner, Shall/ }).click({ button: 'right' }),
  ],
  'the search': [
    '/chat/lobby',
    async (page) => {
      await button(page, en['common.moreOptions']).click();
      await menu(page, en['chat.searchMessages']).click();
      // The typed word gives the later comparison something to lose, and it matches Ann's message.
      await page.getByRole('textbox').fill('Shall');
    },
  ],
  'a question': [
    '/chat/lobby',
    async (page) => {
      await button(page, en['common.moreOptions']).click();
      await menu(page, en['chat.clearHistoryForMeId']).click();
    },
  ],
  'the mute sheet': [
    '/chats',
    async (page) => {
      // Puts the focus on the row and presses the context menu key, which opens the row's sheet
      // without a mouse.
      await page.getByRole('button', { name: /^lobby/ }).press('ContextMenu');
      await button(page, en['settings.notificationsSettings']).click();
    },
  ],
};

// Makes one test of each entry, with its key in the title. A new kind of overlay needs only an
// address and the steps to open it, provided that it has the role of a dialog and closes on
// Escape.
for (const [name, [address, open]] of Object.entries(OPENED)) {
  test(`a call hides ${name} and shows it again afterwards`, async ({ server, visitAs }) => {
    // Written before bob's visit, since the message menu and the search both need a message to
    // work on.
    server.write('lobby', 'ann', 'Shall we meet?');
    const bob = await visitAs('bob', address);
    await open(bob);
    await toRead(bob);
    const dialog = bob.getByRole('dialog');
    const before = await dialog.ariaSnapshot();
    // Holds on to the element itself, not to a description of it. If the dialog were built anew
    // after the call, a field that looks the same would still fail the comparison below.
    const focused = await bob.evaluateHandle(() => document.activeElement);
    await talk(server, bob, async () => {
      // This Escape belongs to the call and must not reach the dialog underneath. The same key
      // closes the dialog once the call is over.
      await bob.keyboard.press('Escape');
    });
    await expect(bob).toHaveURL(new RegExp(`${address}$`));
    await expect(dialog).toMatchAriaSnapshot(before);
    await expect.poll(() => focused.evaluate((one) => one === document.activeElement)).toBe(true);
    await bob.keyboard.press('Escape');
    await expect(dialog).toHaveCount(0);
  });
}

test('a dialog’s answer still works after a call', async ({ server, visitAs }) => {
  const bob = await visitAs('bob', '/chat/lobby');
  await button(bob, en['common.moreOptions']).click();
  await menu(bob, en['chat.leaveCommunityId']).click();
  await toRead(bob);
  await talk(server, bob);
  // It isn't enough that the dialog goes away: the answer must still take bob out of the chat, on
  // the page and on the server.
  await button(bob, en['chat.leave']).click();
  await expect(bob).toHaveURL(/\/chats$/);
  expect(server.chat('lobby').members.has('u_bob')).toBe(false);
});

test('after a call, notices still stand above an open sheet', async ({ server, visitAs }) => {
  const bob = await visitAs('bob', '/chat/lobby');
  await button(bob, en['chatErgonomics.sendMedia']).click();
  await talk(server, bob);
  server.write('dm', 'ann', 'One more thing');
  // Distances are measured from the top of the window, so the smaller number is the higher place.
  const top = (part: Locator) => part.evaluate((element) => element.getBoundingClientRect().top);
  const photo = await top(button(bob, en['chat.photoFromGalleryId']));
  await expect.poll(() => top(bob.getByText(/One more thing/).last())).toBeLessThan(photo);
});

test('a call doesn’t reset a form that reloads on focus', async ({ server, visitAs }) => {
  server.user('bob', { platformAdmin: true });
  const bob = await visitAs('bob', '/admin/pricing');
  const price = bob.getByRole('textbox').first();
  await price.fill('17');
  await talk(server, bob);
  // Without this pause the check below would pass at once, before a late reload could overwrite
  // the 17.
  await bob.waitForTimeout(500); // the list is loaded again
  await expect(price).toHaveValue('17');
});

test('a form that is saved during a call closes after it', async ({ server, visitAs }) => {
  const bob = await visitAs('bob', '/settings/profile');
  // Holds back the answer to the save until the callback releases it, so that it arrives while the
  // call covers the form.
  const held = server.hold('PATCH /me');
  const isAnswered = bob.waitForResponse((answer) => answer.request().method() === 'PATCH');
  await bob.getByRole('textbox').first().fill('Robert');
  await button(bob, en['academy.manage.saveId']).click();
  await held.arrived;
  await talk(server, bob, async () => {
    held.release();
    // Keeps bob from hanging up before the answer has reached the page.
    await isAnswered;
  });
  await expect(bob).toHaveURL(/\/chats$/);
});

test('Escape during a call leaves the viewer below open', async ({ server, visitAs }) => {
  // The picture is drawn in the same 300 by 200 that the message states as its size.
  const bytes = landscape(1, 300, 200);
  const file = { type: 'image/png', bytes, chat: 'lobby', owner: 'u_ann', secret: false };
  const media = { key: storeFile(server.world, file).key, w: 300, h: 200 };
  server.write('lobby', 'ann', '', { kind: 'image', media });
  const bob = await visitAs('bob', '/chat/lobby');
  await bob.getByRole('button', { name: /^Photo · Ann/ }).click();
  const viewer = bob.getByRole('dialog', { name: /^Photo · Ann/ });
  await expect(viewer).toBeFocused();
  await talk(server, bob, async () => {
    await bob.getByText(en['call.kelvorVoiceCallCall']).click(); // now nothing has the focus
    // With nothing focused, the key goes to the body of the document, so it reaches listeners for
    // the whole page rather than those of one element.
    await bob.keyboard.press('Escape');
  });
  await expect(viewer).toBeFocused();
  // Shows that the viewer still listens: the Escape during the call was kept from it, this one
  // closes it.
  await bob.keyboard.press('Escape');
  await expect(bob).toHaveURL(/\/chat\/lobby$/);
});

test('the emoji panel stays open after a call, and after a switch to another window and back', async ({
  server,
  visitAs,
}) => {
  const bob = await visitAs('bob', '/chat/lobby');
  const panel = bob.getByRole('tablist');
  await field(bob).click();
  await button(bob, en['EmojiGifPanel.emojiEmojigifpanel']).click();
  await expect(panel).toBeVisible();
  await talk(server, bob);
  await expect(field(bob)).toBeFocused();
  // Browsers send these when the user switches to another window and back.
  await field(bob).dispatchEvent('focusout');
  await field(bob).dispatchEvent('focusin');
  await bob.waitForTimeout(200); // time to close, if it did
  await expect(panel).toBeVisible();
});

test('a field with autofocus has the focus again after a call', async ({ server, visitAs }) => {
  server.world.features.device_linking = true;
  const bob = await visitAs('bob', '/device-link/enter');
  const code = bob.getByRole('textbox');
  await expect(code).toBeFocused();
  // Types into whatever has the focus instead of filling a chosen field, so it depends on the
  // autofocus too.
  await bob.keyboard.type('abcd');
  await talk(server, bob);
  await expect(code).toBeFocused();
  // The field turns abcd into capitals in its value, not just in its looks, and the call must
  // leave that value alone.
  await expect(code).toHaveValue('ABCD');
});
