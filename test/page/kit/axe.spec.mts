import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type axe from 'axe-core';
import { expect, test } from '../app.mts';

const AXE = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');

/** What could be mended in what is open: the rule, and where it is broken. */
async function faults(page: Page): Promise<string[]> {
  await page.waitForTimeout(800); // until all is drawn and has faded in
  await page.evaluate(AXE);
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({
      // It reads the pieces of a row as one word, which no name contains.
      rules: { 'label-content-name-mismatch': { enabled: false } },
    }),
  );
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
  );
}

const SCREENS = [
  '/chats',
  '/explore',
  '/settings',
  '/profile',
  '/community/new',
  '/settings/language',
  '/settings/font-size',
  '/settings/chat',
  '/settings/folders',
  '/settings/profile',
  '/settings/privacy',
  '/settings/sessions',
  '/settings/blocked',
  '/settings/data',
  '/settings/emails',
  '/settings/email-add',
  '/settings/notifications',
  '/settings/mentions',
  '/settings/security',
  '/settings/linked-devices',
  '/device-link/enter',
  '/verify?chat=c_creators',
  '/verify/instagram',
  '/chat/c_markets',
  '/chat/c_photo',
  '/chat/files/c_photo',
  '/chat/info/c_photo',
  '/chat/signals/c_signals',
  '/poll/new?chat=c_course',
  '/signal/new?chat=c_markets',
  '/message-request/c_photo',
  '/user/u_layla?chatId=c_markets',
  '/group/c_robot_garage',
  '/group/c_studio_light',
  '/brand/evening_college',
  '/brand/new',
  '/brand/manage/br_darkroom',
  '/settings/companies',
  '/ads',
  '/room/g_rando',
  '/invites',
  '/i/unheard_of',
  '/join-form/c_night_school',
  '/join/c_studio_light',
  '/course/c_course',
  '/course/c_course?pick=1',
  '/course/lesson/ls_candles',
  '/qr?url=https://kelvor.example/c/weekend&title=Weekend',
  '/report?kind=message&target=3&chat=c_photo',
  '/academy/bayan_academy',
  '/academy/new',
  '/terms',
  '/nothing-here',
];
/** For whoever runs a community. */
const TEAM_SCREENS = [
  '/chats',
  '/private-requests',
  '/chat/private-requests/c_markets',
  '/chat/private-blocks/c_markets',
  '/chat/private-settings/c_markets',
  '/chat/security/c_course',
  '/chat/devices/c_course',
  '/chat/insights/c_course',
  '/course/questions/c_course',
  '/chat/audit/c_course',
  '/chat/info/c_markets',
  '/chat/reports/c_markets',
  '/chat/members/c_markets?add=1',
  '/chat/admin/c_markets?uid=u_omar&name=Omar',
  '/chat/invites/c_markets',
  '/chat/transfer/c_markets',
  '/chat/permissions/c_markets',
  '/chat/reactions/c_markets',
  '/chat/filters/c_markets',
  '/chat/join-form/c_course',
  '/chat/signals-settings/c_signals',
  '/chat/scheduled/c_markets',
  '/chat/paid/c_circle',
  '/chat/access/c_circle',
  '/academy/manage/ac_bayan',
  '/brand/manage/br_bayan',
  '/course/manage/c_course',
  '/course/links/c_course',
  '/course/edit/new?chat=c_course',
  '/course/edit/ls_candles?chat=c_course',
  '/earnings',
  '/wallet',
];
/** For the platform's staff. */
const STAFF_SCREENS = [
  '/settings',
  '/admin/reports',
  '/admin/search',
  '/admin/chat/c_markets?seq=100',
  '/admin/stats',
  '/admin/features',
  '/admin/devices',
  '/admin/verify',
  '/admin/provider/instagram',
  '/admin/provider/new',
  '/admin/rules/c_creators',
  '/admin/capture-programs',
  '/admin/device-changes',
  '/admin/money',
  '/admin/pricing',
  '/admin/storage',
  '/admin/ads',
];

for (const [locale, colorScheme] of [
  ['en', 'light'],
  ['ar', 'dark'],
] as const) {
  test.describe(`nothing is in the way of ears and keys, ${locale}, ${colorScheme}`, () => {
    test.use({ locale, colorScheme, world: 'lively' });

    test('while signed out', async ({ page, open }) => {
      await open();
      expect(await faults(page)).toEqual([]);
      await open('/email');
      expect(await faults(page)).toEqual([]);
    });

    for (const [user, screens] of [
      ['sam', SCREENS],
      ['layla', TEAM_SCREENS],
      ['ingrid', STAFF_SCREENS],
    ] as const) {
      test.describe(`signed in as ${user}`, () => {
        test.use({ user });

        for (const address of screens) {
          test(address, async ({ page, open }) => {
            await open(address);
            await expect(page.getByRole('main')).toBeVisible();
            expect(await faults(page)).toEqual([]);
          });
        }
      });
    }

    test.describe('signed in', () => {
      test.use({ user: 'sam' });

      test('with a window open', async ({ page, open }) => {
        await open('/chats');
        // The first rows are drawn before their list, and leave with the focus when that comes.
        await expect(async () => {
          await page.locator('#row-c_markets').press('ContextMenu');
          await expect(page.getByRole('dialog')).toBeVisible({ timeout: 3_000 });
        }).toPass();
        expect(await faults(page)).toEqual([]);
      });

      test('with the tools of a chat open', async ({ page, open }) => {
        await open('/chat/c_photo');
        for (const tool of [0, 1, 2]) {
          await page.getByRole('button', { name: /^(More options|خيارات أخرى)$/ }).click();
          await page.getByRole('menuitem').nth(tool).click();
          await expect(page.getByRole('dialog').getByRole('button').first()).toBeVisible();
          await page.keyboard.type('the'); // looked for, where there is a field
          expect(await faults(page)).toEqual([]);
          await page.keyboard.press('Escape');
          await expect(page.getByRole('dialog')).toBeHidden();
        }
      });
    });
  });
}
