/*
 * Checks which texts the page puts where screen readers pick them up. `listen` has to come before
 * `open`, because its script must be in place before the page attaches a shadow root; the tests
 * then poll the list that it fills.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';

test.use({ user: 'sam', world: 'lively' });

/** Notes what a screen reader is told to say. The returned function gives the texts. */
async function listen(page: Page): Promise<() => Promise<string[]>> {
  await page.addInitScript(() => {
    const heard: string[] = [];
    Object.assign(window, { heard });
    // The original is kept for the wrapper to call. Catching each root as it is made also works
    // for closed ones, which can't be reached through their element later.
    const attach = Object.getOwnPropertyDescriptor(Element.prototype, 'attachShadow')?.value;
    Element.prototype.attachShadow = function (init) {
      const root: ShadowRoot = attach.call(this, init);
      // Only added nodes are noted, with empty ones as ''; a text node changed in place isn't.
      new MutationObserver((changes) => {
        for (const { addedNodes } of changes)
          for (const node of addedNodes) heard.push(node.textContent ?? '');
      }).observe(root, { childList: true, subtree: true });
      return root;
    };
  });
  return () => page.evaluate(() => (window as unknown as { heard: string[] }).heard);
}

test('screen readers hear the number of search results, and new messages in a voice room', async ({
  page,
  server,
  open,
}) => {
  const heard = await listen(page);
  await open('/explore');
  await page.getByRole('searchbox').fill('walk');
  await expect.poll(heard).toContainEqual(expect.stringMatching(/^\d+ results$/));
  await page.getByRole('searchbox').fill('no such thing');
  await expect.poll(heard).toContain('No results');

  await open('/room/g_rando');
  // Older messages aren't announced.
  await expect(page.getByLabel('Chat', { exact: true })).toContainText(/\S/);
  server.write('g_rando', 'staff', 'who is there?');
  await expect.poll(heard).toContainEqual(expect.stringMatching(/: who is there\?$/));
});

test('a notice is announced once, also while a sheet is open', async ({ page, open }) => {
  const heard = await listen(page);
  await open('/showroom?part=overlays');
  await page.getByRole('button', { name: 'actions' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Notifications' }).click();
  // The whole list is compared, so a notice already heard twice would not match.
  await expect.poll(heard).toEqual(['', 'Your changes are saved']);
});
