import type { Browser, LaunchOptions, Page } from '@playwright/test';
import type { LocalServer } from '../../server/index';
import { expect, signIn, test as base } from './app.mts';

export { expect };

/** Notes every microphone that the page opens. Runs in the browser. */
function watchMicrophones() {
  const opened: MediaStreamTrack[] = [];
  const { mediaDevices } = navigator;
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await getUserMedia(wanted);
    opened.push(...stream.getTracks());
    return stream;
  };
  Object.assign(window, { microphones: opened });
}

/** How many microphones are open in the page now, and how many have ever been. */
export const microphones = (page: Page): Promise<{ open: number; ever: number }> =>
  page.evaluate(() => {
    const { microphones: tracks } = window as never as { microphones: MediaStreamTrack[] };
    const open = tracks.filter(({ readyState }) => readyState === 'live').length;
    return { open, ever: tracks.length };
  });

interface People {
  /** Opens an address of the app as another user, in a new browser, on a phone or on 'windows'. */
  visitAs: (name: string, address: string, platform?: string) => Promise<Page>;
}

async function visitor(
  browser: Browser,
  server: LocalServer,
  name: string,
  address: string,
  platform?: string,
) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    permissions: ['microphone'],
  });
  await context.addInitScript(watchMicrophones);
  const page = await context.newPage();
  await signIn(page, server, name, platform);
  await page.goto(server.url + address);
  await expect(page.locator('#splash')).toHaveCount(0);
  return page;
}

export const test = base.extend<People, { launchOptions: LaunchOptions }>({
  launchOptions: [
    async ({ browserName: _ }, provide) =>
      provide({
        executablePath: process.env.CHROMIUM_PATH,
        args: [
          '--no-sandbox',
          '--use-fake-device-for-media-stream',
          '--use-fake-ui-for-media-stream',
        ],
      }),
    { scope: 'worker' },
  ],

  visitAs: async ({ browser, server }, provide) => {
    const pages: Page[] = [];
    await provide(async (...visit) => {
      const page = await visitor(browser, server, ...visit);
      pages.push(page);
      return page;
    });
    for (const page of pages) await page.context().close();
  },
});
