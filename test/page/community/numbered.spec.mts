/*
 * Decides one of two similar items in four places: reports, access keys, instructors and payments.
 * Each round prepares its pair, acts on one item in the page, and then checks that the other is
 * unchanged, so a mixed-up id shows at once.
 */
import { addAcademy } from '../../../server/api/academy';
import { earn, paymentsOf } from '../../../server/api/earnings';
import { report } from '../../../server/api/report';
import { cents } from '../../../src/lib/records/money';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

/** The server has numbers as ids here. Each decision must reach the right item. */
test('of two reports, keys, coaches and payments, the selected one is decided', async ({
  page,
  server,
  open,
}) => {
  const { world } = server;
  // Where several buttons match, the last is pressed.
  const press = (name: string | RegExp) =>
    page.getByRole('button', { name }).last().click({ timeout: 15_000 });
  const confirm = (name: string) =>
    page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
  server.join('club', 'ann', { role: 'owner' });
  const ann = server.user('ann', { platformAdmin: true });
  Object.assign(world.features, { payments: true, integrations_external: true });

  for (const name of ['bob', 'cid']) {
    const { seq } = server.write('club', name, `spam of ${name}`);
    const target = { kind: 'message', id: String(seq), chat: 'club', seq } as const;
    report(world, { id: name, by: 'u_eve', reason: 'spam', comment: '', target, forTeam: true });
  }
  await open('/chat/reports/club');
  await press(/^Resolved: .*Cid/);
  await expect(page.getByRole('button', { name: /^Reopen report: .*Cid/ })).toBeVisible();
  // Bob's report must still be open after Cid's was resolved.
  await expect(page.getByRole('button', { name: /^Resolved: .*Bob/ })).toBeVisible();

  for (const _ of ['one', 'another']) {
    await open('/chat/access/club');
    await press('Create a key');
    await expect(page.getByText(/^kv_\w{20,}$/)).toBeVisible();
  }
  await open('/chat/access/club');
  const revoke = page.getByRole('button', { name: 'Revoke key' });
  await expect(revoke).toHaveCount(2);
  await revoke.first().click();
  await confirm('Delete');
  // Exactly one key may go; a count of 0 would mean that both were revoked.
  await expect(revoke).toHaveCount(1);

  const academy = addAcademy(world, ann, { name: 'Harbour', handle: 'harbour' }, 'Captain');
  for (const nickname of ['Mira', 'Noor'])
    academy.staff.push({ id: nickname, nickname, email: '', role: 'coach', courses: [] });
  await open(`/academy/manage/${academy.id}`);
  await press(/Noor/);
  await press('Remove instructor');
  // The academy starts with one entry in its staff, which slice(1) skips. Of the two coaches added
  // above, only Mira may remain.
  await expect.poll(() => academy.staff.map(({ id }) => id).slice(1)).toEqual(['Mira']);

  const at = world.now();
  // The amounts are in cents, so the second payment is the one shown as $9.00 on its button.
  for (const amount of [700, 900].map(cents))
    earn(world, {
      owner: 'u_bob',
      chat: 'x',
      payer: 'y',
      plan: 'year',
      amount,
      at,
      flags: ['refunded'],
    });
  await open('/admin/money');
  await page.getByRole('tab', { name: /^Payments on hold/ }).click();
  await press('Place payment on hold: $9.00');
  // The double negation turns a missing mark into false. The expected order is the one in which
  // the payments were earned: 7.00 stays free and 9.00 is held.
  await expect.poll(() => paymentsOf(world).map(({ isHeld }) => !!isHeld)).toEqual([false, true]);
});
