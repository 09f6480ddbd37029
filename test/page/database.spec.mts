/*
 * Runs the database's cases inside a real page, which takes its task from the address and leaves
 * the outcome in `window.taskResult`.
 */
import type { Browser } from '@playwright/test';
import { expect, test } from './app.mts';

/** Each `run` starts the page again, on what the browser has stored. */
async function start(browser: Browser, url: string) {
  // A new context starts with empty storage, shared by its runs until it is closed.
  const context = await browser.newContext();
  const page = await context.newPage();
  const run = async (query: string) => {
    await page.goto(`${url}/?${query}`);
    await page.waitForFunction(() => 'taskResult' in window);
    return page.evaluate(() => (window as { taskResult?: unknown }).taskResult);
  };
  return { run, close: () => context.close() };
}

test('the database works in the page as in Node', async ({ browser, server }) => {
  const first = await start(browser, server.url);
  const cases = (await first.run('task=databaseCases')) as { name: string; steps: number }[];
  await first.close();
  // An empty list would let the loop below pass without checking anything.
  expect(cases.length).toBeGreaterThan(5);
  for (const [index, { name, steps }] of cases.entries()) {
    const app = await start(browser, server.url);
    for (let step = 0; step < steps; step += 1) {
      // Being soft, a failed step doesn't stop the remaining cases.
      expect.soft(await app.run(`task=database&case=${index}&step=${step}`), name).toBe('ok');
    }
    await app.close();
  }
});
