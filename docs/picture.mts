/**
 * Makes the picture at the top of the README: four phones with the world of the local server.
 *
 *   npm run picture
 */
import fs from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { type BrowserContextOptions, chromium, type Page } from '@playwright/test';
import { roomMeeting } from '../server/api/voice';
import { startServer } from '../server/index';
import { filesOf, poll } from '../server/lively/scenery';
import { newAudience } from '../server/lively/voice-room';
import { peopleIn } from '../server/meetings';
import { TEXTS } from '../server/texts';
import { signIn } from '../test/page/app.mts';
import { findBrowser } from '../test/page/browser.mts';

const FILE = 'docs/phones.webp';
const BUILD = 'dist/test-page';
/** The phones' clocks stand still, so that each picture shows the same time. */
const NOW = Date.UTC(2026, 4, 12, 9, 41);

/**
 * From left to right in the picture. `photograph` spreads the context last, so an entry here can
 * override its defaults.
 */
const PHONES: [user: string, screen: string, context: BrowserContextOptions][] = [
  ['ada', '/chats', { locale: 'en' }],
  ['sam', '/chat/c_photo', { locale: 'en' }],
  ['sam', '/course/c_course', { locale: 'ar' }],
  ['ravi', '/room/c_walks', { locale: 'en', colorScheme: 'dark' }],
];

/**
 * The server gets the same time as the pages' clocks, so ages and dates on the screens agree with
 * what it wrote.
 */
const server = await startServer({ pages: BUILD, world: 'lively', now: () => NOW });
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
try {
  // Both scenes must be ready before the first photograph, since the phones show what the server
  // holds at that moment.
  askAboutPhoto();
  await fillVoiceRoom();
  const screens: Buffer[] = [];
  // One after the other, which keeps the order of `PHONES`.
  for (const phone of PHONES) screens.push(await photograph(...phone));
  fs.writeFileSync(FILE, await sideBySide(screens));
  console.log(`${FILE}: ${Math.round(fs.statSync(FILE).size / 1024)} KB`);
} finally {
  await browser.close();
  await server.close();
}

function askAboutPhoto(): void {
  const chat = server.chat('c_photo', { title: 'Photo Walks', pins: [] });
  const media = filesOf(server.world, chat).picture(1);
  server.write('c_photo', 'mei', '', { kind: 'image', media });
  // The numbers are places in the list of answers: three people choose "Yes, large" and one "As a
  // postcard".
  const votes = { u_ada: 0, u_jonas: 0, u_ravi: 1, u_sam: 0 };
  const answers = poll(['Yes, large', 'As a postcard'], votes);
  server.write('c_photo', 'mei', 'Shall we print it?', { kind: 'poll', poll: answers });
  // Comes after both of Mei's messages, which would otherwise count as unread on Sam's phone.
  server.readBy('c_photo', 'sam');
  server.join('c_photo', 'sam').mentions.clear();
}

async function fillVoiceRoom(): Promise<void> {
  const { world } = server;
  const chat = server.chat('c_walks', { room: { live: true, mode: 'open' } });
  const people = ['u_ada', 'u_jonas', 'u_mei', 'u_grace', 'u_sam'];
  for (const id of people) server.join('c_walks', id);
  server.write('c_walks', 'ada', TEXTS.roomStarted, { kind: 'system' });
  server.readBy('c_walks', 'ada');
  const audience = newAudience(world, chat);
  const seated = () => peopleIn(world, roomMeeting(chat));
  // People take their seats over time, so this asks again every 100 ms until all five are there.
  // It has no time limit: an id that can't get in would keep the script waiting.
  while (seated().length < people.length) {
    audience.keep(people);
    await wait(100);
  }
  // Possible only now, as the entries exist once people are seated. Three go on stage with open
  // microphones; the other two stay as they came.
  for (const person of seated().slice(0, 3)) {
    person.stageStatus = 'ON_STAGE';
    person.muted = false;
  }
}

async function photograph(
  user: string,
  screen: string,
  context: BrowserContextOptions,
): Promise<Buffer> {
  // A context of its own gives each phone a separate session, so Sam can appear twice, in English
  // and in Arabic.
  const phone = await browser.newContext({
    viewport: { width: 340, height: 736 },
    deviceScaleFactor: 2,
    timezoneId: 'UTC',
    reducedMotion: 'reduce',
    ...context,
  });
  const page = await phone.newPage();
  // Set before the first page loads. It fixes the date but leaves timers running, so the app still
  // loads and `whenStill` can wait.
  await page.clock.setFixedTime(NOW);
  await signIn(page, server, user);
  await page.goto(server.url + screen);
  await page.locator('#splash').waitFor({ state: 'detached' });
  const picture = await whenStill(page);
  await phone.close();
  return picture;
}

/** Returns the first screenshot equal to the one a second before, when nothing loads or moves. */
async function whenStill(page: Page): Promise<Buffer> {
  let before: Buffer | undefined;
  // Needs two screenshots at least, as the first has nothing to equal. Gives up after about a
  // minute, so a screen that keeps moving fails the script instead of hanging it.
  for (let tries = 0; tries < 60; tries += 1) {
    const now = await page.screenshot();
    if (before?.equals(now)) return now;
    before = now;
    await page.waitForTimeout(1000);
  }
  throw new Error(`${page.url()} doesn't come to rest`);
}

/** A WebP with a transparent background, since the page around it may be white or black. */
async function sideBySide(screens: readonly Buffer[]): Promise<Buffer> {
  // Four phones of 200 points (192 and the padding on both sides) and three gaps of 16 make 848,
  // which just fits. A wider phone or a fifth one needs a new width here.
  const page = await browser.newPage({
    viewport: { width: 850, height: 850 }, // about the width of a README on code sites
    deviceScaleFactor: 2,
  });
  // Carries the picture inside the address, so the blank page can show it without a server.
  const address = (picture: Buffer) => `data:image/png;base64,${picture.toString('base64')}`;
  await page.setContent(`<!doctype html>
    <style>
      body { margin: 0; display: flex; gap: 16px; width: fit-content; }
      img {
        width: 192px; padding: 4px; border-radius: 22px;
        background: #1d242b; box-shadow: inset 0 0 0 1px #77828d;
      }
    </style>
    ${screens.map((screen) => `<img src="${address(screen)}">`).join('')}`);
  // A PNG that keeps the transparency around the phones; the page's canvas then encodes it as
  // WebP.
  const picture = await page.locator('body').screenshot({ omitBackground: true });
  const webp = await page.evaluate(async (source) => {
    const image = new Image();
    image.src = source;
    // The image has no size until it is decoded, and the canvas takes its size from it.
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.width = image.width;
    canvas.height = image.height;
    canvas.getContext('2d')!.drawImage(image, 0, 0);
    return canvas.toDataURL('image/webp', 0.9);
  }, address(picture));
  // The base64 data starts after the first comma of the `data:` address.
  return Buffer.from(webp.slice(webp.indexOf(',') + 1), 'base64');
}
