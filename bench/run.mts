/**
 * Benchmarks in the page, each as a ratio within one run: what the app does against the least that the same
 * work needs. `npm run bench`, or `npm run bench -- writing` for those whose names contain a word.
 */
import { chromium, type Page } from '@playwright/test';
import { startServer } from '../server/index';
import { findBrowser } from '../test/page/browser.mts';

const only = process.argv[2] ?? '';
const server = await startServer({ pages: process.env.TEST_PAGES ?? 'dist/test-page' });
const browser = await chromium.launch({ executablePath: findBrowser() });

async function task<Result>(page: Page, name: string): Promise<Result> {
  await page.goto(`${server.url}/?task=bench&name=${name}`);
  await page.waitForFunction(() => 'taskResult' in window, null, { timeout: 120_000 });
  const result = await page.evaluate(() => (window as { taskResult?: unknown }).taskResult);
  if (typeof result === 'string') throw new Error(`${name}: ${result}`);
  return result as Result;
}

const middle = (list: number[]) => list.sort((a, b) => a - b)[Math.floor(list.length / 2)]!;
const report = (
  name: string,
  value: number,
  limit: number | null,
  unit = 'times the bare work',
) => {
  const verdict = limit === null ? '' : `  (goal: at most ${limit})`;
  console.log(`${name.padEnd(58)} ${value.toFixed(2).padStart(6)} ${unit}${verdict}`);
};

type Ratio = { ratio: number };
const benchmarks: Record<string, (page: Page) => Promise<void>> = {
  async opening(page) {
    const ours: number[] = [];
    const bare: number[] = [];
    for (let run = 0; run < 9; run += 1) {
      ours.push((await task<{ ms: number }>(page, 'openOurs')).ms);
      bare.push((await task<{ ms: number }>(page, 'openBare')).ms);
    }
    report('Opening the database, reading 1,000 chats', middle(ours) / middle(bare), null);
  },
  async writing(page) {
    const { ratio } = await task<Ratio>(page, 'writing');
    report('Writing 400 messages through the queue', ratio, null);
  },
  async pageFromDisk(page) {
    const { ratio } = await task<Ratio>(page, 'pageFromDisk');
    report('A page of 40 messages from disk', ratio, 2);
  },
  async unchangedSync(page) {
    const { ratio, publishes } = await task<Ratio & { publishes: number }>(page, 'unchangedSync');
    report('Merging an unchanged sync of 2,000 chats, parsing included', ratio, 3);
    report('... and telling the screens of it', publishes, 0, 'times');
  },
  async liveEvents(page) {
    const { publishes, frames } = await task<{ publishes: number; frames: number }>(
      page,
      'liveEvents',
    );
    report('1,000 live events: publishes a frame', publishes / frames, 1, '');
  },
};

try {
  const page = await (await browser.newContext()).newPage();
  await task(page, 'fill');
  for (const [name, run] of Object.entries(benchmarks)) if (name.includes(only)) await run(page);
} finally {
  await browser.close();
  await server.close();
}
