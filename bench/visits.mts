import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
/**
 * The app beside a bare page that does the least for the same sight: in one browser profile, over the same stored
 * chats, read by the same SQLite. The two take turns.
 */
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test';
import { type LocalServer, startServer } from '../server/index';
import { findBrowser } from '../test/page/browser.mts';

const CHATS = 1_000;
const MESSAGES = 1_000;
/** As many rows as the app draws at first. */
const ROWS = 12;
/** Of a wheel, in points a second: far too fast to read. */
const FAST = 12_000;
/** For the way up to the first message. */
const PATIENCE_MS = 60_000;
const SCRIPTS = '_expo/static/js/web';

/** Runs in every page, and says when something was painted: a row, and after a press a message. */
const watch = `
  const isSeen = (node) =>
    node && node.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const row = () => document.querySelector('[aria-label^="Community "], p');
  const found = (text) =>
    document.evaluate('//*[starts-with(text(), "' + text + '")]', document, null, 9).singleNodeValue;
  const message = () => !document.querySelector('[role=progressbar]') && found('Message 999,');
  // Asked while the work is measured: it must cost next to nothing.
  window.isAtFirst = () => !!found('Message 1,');
  const report = (what, find, since) =>
    isSeen(find())
      ? setTimeout(() => console.log(what + ' ' + (performance.now() - since)))
      : requestAnimationFrame(() => report(what, find, since));
  requestAnimationFrame(() => report('row', row, 0));
  addEventListener('pointerdown', (event) => report('message', message, event.timeStamp), true);
`;

export type Side = 'app' | 'bare';

const messageText = (seq: number) =>
  `Message ${seq}, a sentence of the usual length, and one more.`;

export class Visits {
  private constructor(
    private page: Page,
    private readonly context: BrowserContext,
    private readonly server: LocalServer,
    private readonly folder: string,
    private readonly address: Record<Side, string>,
  ) {}

  static async start(build: string): Promise<Visits> {
    const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-bench-'));
    const pages = path.join(folder, 'pages');
    fs.cpSync(build, pages, { recursive: true });
    fs.copyFileSync('bench/page/bare.html', path.join(pages, 'bare.html'));
    const worker = fs
      .readdirSync(path.join(pages, SCRIPTS))
      .find((name) => name.startsWith('storage-thread-') && name.endsWith('.js'));

    const server = await startServer({ pages });
    for (let number = 1; number < CHATS; number += 1) {
      server.chat(`g_${number}`, { title: `Community ${number}` });
      server.join(`g_${number}`, 'ann');
      server.write(`g_${number}`, 'bob', 'What the newest message says, as long as people write');
    }
    server.chat('g_long', { title: 'Community with a history' });
    server.fill('g_long', ['bob', 'ann'], MESSAGES - 1, (seq) => ({ text: messageText(seq) }));
    server.later(1_000); // the newest chat stands first
    server.write('g_long', 'bob', messageText(MESSAGES));
    server.readBy('g_long', 'ann');

    const context = await chromium.launchPersistentContext(path.join(folder, 'profile'), {
      executablePath: findBrowser(),
      viewport: { width: 390, height: 844 },
    });
    await context.addInitScript(watch);
    const page = context.pages()[0]!;
    const address = {
      app: `${server.url}/chats`,
      bare: `${server.url}/bare.html?rows=${ROWS}&worker=/${SCRIPTS}/${worker}`,
    };
    const visits = new Visits(page, context, server, folder, address);
    await page.goto(`${server.url}/?task=bench&name=signIn&token=${server.signIn('ann')}`);
    await page.waitForFunction(() => 'taskResult' in window);
    await visits.open('app');
    await visits.page.waitForTimeout(3_000); // until all chats are stored
    return visits;
  }

  async close(): Promise<void> {
    await this.context.close();
    await this.server.close();
    fs.rmSync(this.folder, { recursive: true, force: true });
  }

  /** What the page says it took, in ms. */
  private async told(what: 'row' | 'message', work: () => Promise<unknown>): Promise<number> {
    const [told] = await Promise.all([
      this.page.waitForEvent('console', (line) => line.text().startsWith(`${what} `)),
      work(),
    ]);
    return Number(told.text().slice(what.length));
  }

  /**
   * From the address to the first chat, in a tab of its own: what another visit left in memory isn't its work.
   * `slowness`: how much slower than here the tab's processor is.
   */
  async open(side: Side, slowness = 1): Promise<number> {
    const before = this.page;
    this.page = await this.context.newPage();
    await before.close();
    const hand = await this.context.newCDPSession(this.page);
    await hand.send('Emulation.setCPUThrottlingRate', { rate: slowness });
    await this.page.waitForTimeout(60);
    return this.told('row', () => this.page.goto(this.address[side], { waitUntil: 'commit' }));
  }

  /** From the press on the long chat, which is the newest, to its messages. */
  async press(): Promise<number> {
    await this.page.waitForTimeout(800); // until nothing else goes on
    const row = this.page.getByText('Community with a history').first();
    const { x, y } = (await row.boundingBox())!;
    await this.page.mouse.move(x + 5, y + 5);
    return this.told('message', () => this.page.mouse.click(x + 5, y + 5));
  }

  /** What the app works while so many chats get a message within a second, in ms. */
  async workForNews(count: number): Promise<number> {
    await this.page.waitForTimeout(1_500); // until nothing else goes on
    const hand = await this.context.newCDPSession(this.page);
    await hand.send('Performance.enable');
    const worked = async () => {
      const { metrics } = await hand.send('Performance.getMetrics');
      return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1_000;
    };
    const before = await worked();
    for (let number = 1; number <= count; number += 1) {
      this.server.write(`g_${number}`, 'bob', 'What is new');
      if (number % 10 === 0) await this.page.waitForTimeout(1_000 / (count / 10));
    }
    await this.page.waitForTimeout(1_500);
    const work = (await worked()) - before;
    this.server.later(1_000); // the long chat stands first again, for whoever presses it next
    this.server.write('g_long', 'bob', messageText(MESSAGES + 1));
    this.server.readBy('g_long', 'ann');
    return work;
  }

  /** The longest piece of work, in ms of processor time, while the reader goes up to the first message. */
  async longestWhilePaging(): Promise<number> {
    const trace = path.join(this.folder, 'trace.json');
    const browser = this.context.browser() as Browser;
    const hand = await this.context.newCDPSession(this.page);
    await this.page.waitForTimeout(500);
    await browser.startTracing(this.page, {
      path: trace,
      categories: ['toplevel', 'blink.user_timing'],
    });
    await this.page.evaluate(() => performance.mark('paging'));
    const latest = Date.now() + PATIENCE_MS;
    while (!(await this.page.evaluate('window.isAtFirst()'))) {
      if (Date.now() > latest) throw new Error('The first message never came into view.');
      await hand.send('Input.synthesizeScrollGesture', {
        x: 200,
        y: 400,
        yDistance: 4_000,
        speed: FAST,
        gestureSourceType: 'mouse',
      });
    }
    await browser.stopTracing();
    await this.page.waitForTimeout(1_000); // until the last page is stored: the bare one has nothing else
    return longestTask(trace);
  }
}

interface TraceEvent {
  name: string;
  ph: string;
  pid: number;
  tid: number;
  ts: number;
  tdur?: number;
}

function longestTask(trace: string): number {
  const { traceEvents } = JSON.parse(fs.readFileSync(trace, 'utf8')) as {
    traceEvents: TraceEvent[];
  };
  const { pid, tid, ts } = traceEvents.find(({ name }) => name === 'paging')!;
  const tasks = traceEvents.filter(
    (event) => event.ph === 'X' && event.pid === pid && event.tid === tid && event.ts > ts,
  );
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1_000;
}
