/**
 * Benchmarks in the page, each as a ratio within one run: what the app does against the least that the same
 * work needs; and the size of the first download. `npm run bench`, or `npm run bench -- writing` for those whose
 * names contain a word.
 */
import fs from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { chromium, type Page } from '@playwright/test';
import { startServer } from '../server/index';
import { findBrowser } from '../test/page/browser.mts';
import { type Side, Visits } from './visits.mts';

const only = process.argv[2] ?? '';
const build = process.env.TEST_PAGES ?? 'dist/test-page';
const server = await startServer({ pages: build });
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

/** How much longer the app takes than a bare page, in the middle of many turns; the first doesn't count. */
async function against(
  runs: number,
  measure: (side: Side) => Promise<number>,
): Promise<{ ratio: number; app: number }> {
  const times: Record<Side, number[]> = { app: [], bare: [] };
  for (let run = 0; run <= runs; run += 1) {
    for (const side of ['app', 'bare'] as const) {
      const time = await measure(side);
      if (run > 0) times[side].push(time);
    }
  }
  const app = middle(times.app);
  return { ratio: app / middle(times.bare), app };
}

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
    report('Merging an unchanged sync of 2,000 chats, beside parsing it', ratio - 1, 3);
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

/** What a first visitor waits for: every file that comes before the first screen, packed as hosts send it. */
async function firstDownload(): Promise<void> {
  const page = await (await browser.newContext()).newPage();
  const asked = new Set<string>();
  page.on('request', (request) => void asked.add(new URL(request.url()).pathname));
  await page.goto(server.url);
  await page.locator('#splash').waitFor({ state: 'detached' });
  await page.close();
  const files = ['/index.html', ...asked].filter((name) => path.extname(name) !== '');
  const kilobytes = (names: string[]) =>
    names.reduce((sum, name) => sum + gzipSync(fs.readFileSync(build + name)).length, 0) / 1024;
  const code = files.filter((name) => name.endsWith('.js'));
  report('First download: code', kilobytes(code), null, 'KB');
  report('... and all there is', kilobytes(files), null, 'KB');
}

/** Against a bare page: plain HTML that shows the same rows as text. `slowness`: of the processor. */
const againstBarePage: Record<string, (visits: Visits, slowness: number) => Promise<void>> = {
  async coldStart(visits, slowness) {
    const { ratio } = await against(20, (side) => visits.open(side, slowness));
    report('Start to the first of 1,000 chats', ratio, null, 'times a bare page');
  },
  async openChat(visits, slowness) {
    const { ratio } = await against(10, async (side) => {
      await visits.open(side, slowness);
      return visits.press();
    });
    report('Press to the first message', ratio, null, 'times a bare page');
  },
  async pageUp(visits, slowness) {
    const { ratio, app } = await against(5, async (side) => {
      await visits.open(side, slowness);
      await visits.press();
      return visits.longestWhilePaging();
    });
    report('Longest task while paging through 1,000 messages', ratio, null, 'times a bare page');
    report('... which is', app, 50, 'ms');
  },
  async liveBurst(visits, slowness) {
    const { ratio } = await against(5, async (side) => {
      const start = await visits.open(side, slowness);
      return side === 'bare' ? start : visits.workForNews(300);
    });
    report('Work for 300 new messages in 300 chats', ratio, null, 'times the start of a bare page');
  },
};

const wanted = <Work,>(all: Record<string, Work>) =>
  Object.entries(all)
    .filter(([name]) => name.includes(only))
    .map(([, work]) => work);

try {
  if ('firstDownload'.includes(only)) await firstDownload();
  const inPage = wanted(benchmarks);
  if (inPage.length > 0) {
    const page = await (await browser.newContext()).newPage();
    await task(page, 'fill');
    for (const run of inPage) await run(page);
  }
} finally {
  await browser.close();
  await server.close();
}

const besideBarePage = wanted(againstBarePage);
if (besideBarePage.length > 0) {
  const visits = await Visits.start(build);
  try {
    for (const slowness of [1, 4]) {
      console.log(
        slowness === 1 ? '\nIn the page' : `\n... on a processor ${slowness} times slower`,
      );
      for (const run of besideBarePage) await run(visits, slowness);
    }
  } finally {
    await visits.close();
  }
}
