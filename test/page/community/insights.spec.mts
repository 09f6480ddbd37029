/*
 * Opens a community's statistics as its owner, reads the charts through their text labels, and
 * checks that an answer arriving late can't replace the period chosen last.
 */
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

test('statistics show the period selected last, and are readable as numbers too', async ({
  page,
  server,
  open,
}) => {
  server.join('club', 'ann', { role: 'owner' });
  server.write('club', 'bob', 'hello');
  server.write('club', 'bob', 'again');
  await open('/chat/insights/club');
  const perDay = page.getByRole('img', { name: /^Messages per day: .+: 0, .+: 2$/ });
  await expect(perDay).toBeVisible();
  await expect(page.getByRole('img', { name: /^Peak times: 12 AM: \d, 1 AM: / })).toBeVisible();
  await expect(page.getByText('+2 over this period')).toBeVisible();

  // The answer for three months is held until the week is on the screen, and released only then.
  const held = server.hold('GET /chats/:id/insights');
  await page.getByRole('radio', { name: 'Last 3 months' }).click();
  await held.arrived;
  await page.getByRole('radio', { name: 'Last week' }).click();
  // Matches exactly seven pairs of day and digit, so the label of a longer period fails.
  const week = /^Messages per day: (?:[^:]+: \d(?:, )?){7}$/;
  await expect(page.getByRole('img', { name: week })).toBeVisible();
  held.release();
  // Without this wait the last check could pass before the late answer had arrived.
  await page.waitForLoadState('networkidle');
  await expect(page.getByRole('img', { name: week })).toBeVisible();

  server.join('club', 'ann', { role: 'member' });
  server.world.hub.toAccount('u_ann', { type: 'joined' });
  await expect(page.getByText('Messages per day')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Back' })).toBeVisible();
});
