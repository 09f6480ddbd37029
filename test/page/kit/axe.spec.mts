import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type axe from 'axe-core';
import { SCREENS } from '../../screens.mts';
import { expect, test } from '../app.mts';

test.describe.configure({ mode: 'parallel' }); // most of the page tests' time goes into these

const AXE = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');

/** Lets axe check words that it would skip: under invisible covers, and with ligatures. */
function showAllWords() {
  for (const cover of document.querySelectorAll<HTMLElement>('main div, [data-bubble] > button')) {
    const { position, pointerEvents } = getComputedStyle(cover);
    const isUnseen = pointerEvents === 'none' || cover.matches('button');
    if (position === 'absolute' && isUnseen) cover.style.zIndex = '-1';
  }
  CanvasRenderingContext2D.prototype.measureText = (text) =>
    ({ width: 30 * text.length }) as TextMetrics;
}

/** Returns the broken rules of the page, each with its element. */
async function faults(page: Page): Promise<string[]> {
  await page.evaluate(showAllWords);
  await page.evaluate(AXE);
  const { violations, passes } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({
      // It joins the texts of a row into one word, which no name contains.
      rules: { 'label-content-name-mismatch': { enabled: false } },
    }),
  );
  expect(passes.map(({ id }) => id)).toContain('color-contrast');
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
  );
}

async function expectNoFaults(page: Page): Promise<void> {
  await page.waitForTimeout(800); // for what is still rendering
  await expect.poll(() => faults(page)).toEqual([]); // text that fades in is too pale at first
}

for (const [locale, colorScheme] of [
  ['en', 'light'],
  ['ar', 'dark'],
] as const) {
  test.describe(`screens are accessible, ${locale}, ${colorScheme}`, () => {
    test.use({ locale, colorScheme, world: 'lively' });

    test('while signed out', async ({ page, open }) => {
      await open();
      await expectNoFaults(page);
      await open('/email');
      await expectNoFaults(page);
    });

    for (const [user, screens] of Object.entries(SCREENS)) {
      test.describe(`signed in as ${user}`, () => {
        test.use({ user });

        for (const address of screens) {
          test(address, async ({ page, open }) => {
            await open(address);
            await expect(page.getByRole('main')).toBeVisible();
            await expectNoFaults(page);
          });
        }
      });
    }

    test.describe('signed in', () => {
      test.use({ user: 'sam' });

      test('with a window open', async ({ page, open }) => {
        await open('/chats');
        // The first rows are replaced when their list renders, and take the focus with them.
        await expect(async () => {
          await page.locator('#row-c_markets').press('ContextMenu');
          await expect(page.getByRole('dialog')).toBeVisible({ timeout: 3_000 });
        }).toPass();
        await expectNoFaults(page);
      });

      test('with the tools of a chat open', async ({ page, open }) => {
        await open('/chat/c_photo');
        for (const tool of [0, 1, 2]) {
          await page.getByRole('button', { name: /^(More options|خيارات أخرى)$/ }).click();
          await page.getByRole('menuitem').nth(tool).click();
          await expect(page.getByRole('dialog').getByRole('button').first()).toBeVisible();
          await page.keyboard.type('the'); // a search, where there is a field
          await expectNoFaults(page);
          await page.keyboard.press('Escape');
          await expect(page.getByRole('dialog')).toBeHidden();
        }
      });
    });
  });
}
