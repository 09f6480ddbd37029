/*
 * Scrolls quickly through 400 messages and checks that rows drawn first as sketches don't change
 * height when finished. A loop inside the page notes heights in each frame, the test scrolls until
 * enough rows were seen in both states, and then the two records are compared. This runs once in
 * English and once in Arabic with larger text.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';
import { message } from '../conversation.mts';

const TEXTS = [
  'Short',
  'More than fits on a single line of a phone, '.repeat(4),
  'جملة بالعربية لا يتسع لها سطر واحد على شاشة الهاتف، ثم تستمر قليلا بعد ذلك',
  'Two\nlines',
  'https://kelvor.example',
];
/**
 * The number makes every text unique and lets the frame loop tell which message a row shows. For
 * 400 the remainder by 5 is 0, which gives "Short #400".
 */
const textOf = (seq: number) => `${TEXTS[seq % TEXTS.length]} #${seq}`;

interface Seen {
  /** The heights of rows by message number, as sketches and as finished rows. */
  sketched: Record<string, number>;
  finished: Record<string, number>;
}

/** Notes the height of every row in every frame. */
const watchRows = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const seen: Seen = { sketched: {}, finished: {} };
    // Kept on the window so that later calls into the page can read what the loop has gathered.
    Object.assign(window, { seen });
    const look = () => {
      for (const box of document.querySelectorAll('[data-sketch], [data-bubble]')) {
        const [, number] = /#(\d+)/u.exec(box.textContent) ?? [];
        // Measures the positioned row around the box, so whatever surrounds the bubble counts too.
        // The height is in whole pixels.
        const row = box.closest<HTMLElement>('[style*="position: absolute"]');
        if (!number || !row) continue;
        // Later frames overwrite earlier ones, so the last height in each state is what gets
        // compared.
        seen[box.matches('[data-sketch]') ? 'sketched' : 'finished'][number] = row.offsetHeight;
      }
      requestAnimationFrame(look);
    };
    look();
  });

const places = [
  { name: 'in English', locale: 'en', textSize: 100 },
  { name: 'in Arabic with the largest text', locale: 'ar', textSize: 135 },
];
for (const { name, ...place } of places) {
  test.describe(name, () => {
    test.use({ user: 'bob', ...place });

    test('rows sketched during fast scrolling keep their height when they are finished', async ({
      page,
      server,
      open,
    }) => {
      server.join('lobby', 'bob');
      server.join('lobby', 'ann', { role: 'admin', title: 'Keeper of the keys' });
      server.join('lobby', 'eve', { role: 'owner' });
      server.fill('lobby', ['ann', 'ann', 'bob', 'eve', 'bob', 'bob'], 400, (seq) => ({
        text: textOf(seq),
      }));
      server.readBy('lobby', 'bob', 400);
      await open('/chat/lobby');
      await expect(message(page, textOf(400))).toBeInViewport();
      await watchRows(page);
      // Wheel events go to whatever lies under the mouse, so it has to be over the timeline first.
      await page.mouse.move(200, 400);

      // The whole block repeats until more than twenty rows have both heights; each round scrolls
      // up by 5 times 900 pixels.
      await expect(async () => {
        for (let turn = 0; turn < 5; turn += 1) await page.mouse.wheel(0, -900);
        const seen = await page.evaluate(() => (window as unknown as { seen: Seen }).seen);
        const both = Object.keys(seen.sketched).filter((number) => number in seen.finished);
        expect(both.length).toBeGreaterThan(20);
      }).toPass();
      await expect(page.locator('[data-sketch]')).toHaveCount(0);

      const { sketched, finished } = await page.evaluate(
        () => (window as unknown as { seen: Seen }).seen,
      );
      // A row sketched at 64 and finished at 80 is listed. One that was never finished is compared
      // with its own height and drops out.
      const changed = Object.entries(sketched).filter(
        ([number, height]) => (finished[number] ?? height) !== height,
      );
      expect(changed).toEqual([]);
    });
  });
}
