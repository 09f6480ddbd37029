import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test';
import { type LocalServer, startServer } from '../server/index';
import { signIn } from '../test/page/app.mts';
import { findBrowser } from '../test/page/browser.mts';

/** The same chats and messages as text, read by the same SQLite: the least possible work. */
export const BARE = 'bench/bare.html';

const CHATS = 1_000;
const MESSAGES = 300;
/** As many rows as the app draws at first. */
const ROWS = 12;
const SCRIPTS = '_expo/static/js/web';

/** The factor of the CPU throttling, to match a cheap phone. */
const SLOWNESS = 4;
/** The scroll speed in points per second: far too fast to read. */
const FAST = 12_000;
const STROKES = 4;

/** Runs in every page. Logs when the first chat and, after a press, the newest message shows. */
const watch = `
  const isSeen = (node) =>
    node && node.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const row = () => document.querySelector('[aria-label^="Community "], p');
  const found = (text) =>
    document.evaluate('//*[starts-with(text(), "' + text + '")]', document, null, 9).singleNodeValue;
  const message = () =>
    !document.querySelector('[role=progressbar]') && found('Message ${MESSAGES - 1},');
  const report = (what, find, since) =>
    isSeen(find())
      ? setTimeout(() => console.log(what + ' ' + (performance.now() - since)))
      : requestAnimationFrame(() => report(what, find, since));
  requestAnimationFrame(() => report('row', row, 0));
  addEventListener('pointerdown', (event) => report('message', message, event.timeStamp), true);
`;

/** What one visit took, in ms. */
export type Times = Record<'start' | 'opening' | 'openingTask' | 'pagingTask', number>;

/** One build of the page, with its own server, and a browser profile that stores the chats. */
export class Visits {
  private constructor(
    private readonly context: BrowserContext,
    private readonly server: LocalServer,
    private readonly folder: string,
    private readonly address: string,
  ) {}

  static async start(build: string, isBare = false): Promise<Visits> {
    const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-bench-'));
    const pages = path.join(folder, 'pages');
    fs.cpSync(build, pages, { recursive: true });
    fs.copyFileSync(BARE, path.join(pages, 'bare.html'));
    const server = await startServer({ pages });
    fill(server);
    const context = await chromium.launchPersistentContext(path.join(folder, 'profile'), {
      executablePath: findBrowser(),
      viewport: { width: 390, height: 844 },
    });
    await context.addInitScript(watch);
    const worker = fs
      .readdirSync(path.join(pages, SCRIPTS))
      .find((name) => name.startsWith('storage-worker-') && name.endsWith('.js'));
    const bare = `/bare.html?rows=${ROWS}&worker=/${SCRIPTS}/${worker}`;
    const visits = new Visits(context, server, folder, server.url + (isBare ? bare : '/chats'));
    const page = context.pages()[0]!;
    await signIn(page, server, 'ann');
    await told(page, 'row', () => page.goto(`${server.url}/chats`));
    await page.waitForTimeout(3_000); // until all chats are stored
    await press(page);
    await page.waitForTimeout(1_000); // ... and the messages
    await page.goto('about:blank');
    return visits;
  }

  async close(): Promise<void> {
    await this.context.close();
    await this.server.close();
    fs.rmSync(this.folder, { recursive: true, force: true });
  }

  /** Opens the chats in a new tab, then the longest one, and scrolls up its history. */
  async visit(): Promise<Times> {
    const page = await this.context.newPage();
    const hand = await this.context.newCDPSession(page);
    await hand.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
    const start = await told(page, 'row', () => page.goto(this.address, { waitUntil: 'commit' }));
    await page.waitForTimeout(700); // until the page is idle

    const trace = path.join(this.folder, 'trace.json');
    const browser = this.context.browser() as Browser;
    const categories = ['toplevel', 'blink.user_timing'];
    await browser.startTracing(page, { path: trace, categories });
    await page.evaluate(() => performance.mark('opening'));
    const opening = await press(page);
    await page.waitForTimeout(500);
    await page.evaluate(() => performance.mark('paging'));
    for (let stroke = 0; stroke < STROKES; stroke += 1) {
      await hand.send('Input.synthesizeScrollGesture', {
        x: 200,
        y: 400,
        yDistance: 4_000,
        speed: FAST,
        gestureSourceType: 'mouse',
      });
    }
    await browser.stopTracing();
    await page.close();
    const longest = longestTasks(trace);
    return {
      start,
      opening,
      openingTask: longest('opening', 'paging'),
      pagingTask: longest('paging'),
    };
  }

  /** The files that a first visit loads before the first screen shows. */
  async firstFiles(): Promise<string[]> {
    const stranger = await (this.context.browser() as Browser).newContext();
    const page = await stranger.newPage();
    const asked = new Set(['/index.html']);
    page.on('request', (request) => void asked.add(new URL(request.url()).pathname));
    await page.goto(this.server.url);
    await page.locator('#splash').waitFor({ state: 'detached' });
    await stranger.close();
    return [...asked].filter((name) => path.extname(name) !== '');
  }
}

function fill(server: LocalServer): void {
  const messageText = (seq: number) =>
    `Message ${seq}, a sentence of the usual length, and one more.`;
  for (let number = 1; number < CHATS; number += 1) {
    server.chat(`g_${number}`, { title: `Community ${number}` });
    server.join(`g_${number}`, 'ann');
    server.write(`g_${number}`, 'bob', 'What the newest message says, as long as people write');
  }
  server.chat('g_long', { title: 'Community with a history' });
  server.fill('g_long', ['bob', 'ann'], MESSAGES - 1, (seq) => ({ text: messageText(seq) }));
  server.later(1_000); // puts this chat at the top
  server.write('g_long', 'bob', messageText(MESSAGES));
  server.readBy('g_long', 'ann');
}

/** Runs `work` and returns the time that the page then logs for `what`, in ms. */
async function told(
  page: Page,
  what: 'row' | 'message',
  work: () => Promise<unknown>,
): Promise<number> {
  const [line] = await Promise.all([
    page.waitForEvent('console', (one) => one.text().startsWith(`${what} `)),
    work(),
  ]);
  return Number(line.text().slice(what.length));
}

/** Presses the long chat, which is the newest, and returns the time until its messages show. */
async function press(page: Page): Promise<number> {
  const row = page.getByText('Community with a history').first();
  const { x, y } = (await row.boundingBox())!;
  await page.mouse.move(x + 5, y + 5);
  return told(page, 'message', () => page.mouse.click(x + 5, y + 5));
}

interface TraceEvent {
  name: string;
  ph: string;
  pid: number;
  tid: number;
  ts: number;
  tdur?: number;
}

/** Returns the longest task between two marks in ms of CPU time, so other processes don't count. */
function longestTasks(trace: string): (from: string, to?: string) => number {
  const { traceEvents } = JSON.parse(fs.readFileSync(trace, 'utf8')) as {
    traceEvents: TraceEvent[];
  };
  const markOf = (name: string) => traceEvents.find((event) => event.name === name)!;
  return (from, to) => {
    const { pid, tid, ts } = markOf(from);
    const end = to === undefined ? Infinity : markOf(to).ts;
    const tasks = traceEvents.filter(
      (event) =>
        event.ph === 'X' &&
        event.pid === pid &&
        event.tid === tid &&
        event.ts > ts &&
        event.ts < end,
    );
    return Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1_000;
  };
}
