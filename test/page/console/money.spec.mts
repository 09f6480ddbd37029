/*
 * Checks the console's pages for withdrawals, storage, prices and ads, and the owner's own view of
 * a withdrawal, against a local server whose world the tests read and change directly. A test
 * first prepares that world, then drives the page, and finally compares what the page shows with
 * what the server holds or was asked. Held, delayed, refused and lost answers show how the page
 * behaves between a press and its result. Such a trap has to be set before the press that sends
 * the call, and a held call must be released before its result is awaited.
 */
import type { Page } from '@playwright/test';
import type { LocalServer } from '../../../server';
import { addCampaign } from '../../../server/api/ad';
import { cleanup } from '../../../server/api/admin-storage';
import { decidePayout, earn, payoutsOf, requestPayout, setKyc } from '../../../server/api/earnings';
import { walletBalance } from '../../../server/api/wallet';
import { cents, dollars } from '../../../src/lib/records/money';
import { loseOneAnswer } from '../app.mts';
import { expect, test } from '../people.mts';

const DAY = 86_400_000;

test.use({ user: 'eva' });
test.beforeEach(({ server }) => {
  server.user('eva', { platformAdmin: true });
  Object.assign(server.world.features, { payments: true, ads: true, storage_v2_ops: true });
});

/** A second tap right after another doesn't press what has just appeared, so this presses again. */
async function pressUntilGone(page: Page, name: string): Promise<void> {
  const button = page.getByRole('button', { name });
  // Without this wait, a button that hasn't rendered yet would count as gone, and the function
  // would return without pressing.
  await expect(button).toBeVisible();
  await expect(async () => {
    // A button that vanished after the last round is skipped, since a click on it would only time
    // out. A failed click or a button that is still there starts another round.
    if (await button.isVisible()) await button.click({ timeout: 1_000 });
    await expect(button).toHaveCount(0, { timeout: 1_000 });
  }).toPass();
}

/** An owner who has earned 180 dollars and requests 50 of them. */
function wantsMoney(server: LocalServer, name: string, method = 'bank') {
  const { world } = server;
  const { id } = server.user(name);
  const at = world.now() - 90 * DAY;
  // 20,000 cents are 200 dollars, of which 180 are the owner's share.
  earn(world, { owner: id, chat: 'x', payer: 'y', plan: 'once', amount: cents(20_000), at });
  setKyc(world, id, { full_name: name, country: '', payout_method: '', status: 'approved' });
  requestPayout(world, id, { amount: cents(5000), method, details: `IBAN of ${name}` });
}

test('an incomplete withdrawal moves the focus to the missing field', async ({
  server,
  visitAs,
}) => {
  wantsMoney(server, 'ann');
  const [payout] = payoutsOf(server.world);
  // The prepared request is settled first, so Ann's page opens with none pending.
  decidePayout(server.world, payout!.id, { paid: true, note: '' });
  const page = await visitAs('ann', '/earnings');
  await page.getByRole('button', { name: 'Request a withdrawal' }).click();
  const [name, iban] = ['Full name as shown on your ID', 'IBAN'].map((label) =>
    page.getByRole('textbox', { name: label }),
  );
  await name!.fill('Ann Baker');
  await page.getByRole('textbox', { name: 'Bank name' }).fill('First Bank');
  await iban!.press('Tab');
  const send = page.getByRole('button', { name: 'Request withdrawal' });
  await send.press('Enter');
  await expect(iban!).toBeFocused();
  await expect(iban!).toHaveAttribute('aria-invalid', 'true');
  // Typing clears the mark at once, but JO94 is far too short for an IBAN, so the next attempt
  // brings the focus back to the same field.
  await page.keyboard.type('JO94');
  await expect(iban!).not.toHaveAttribute('aria-invalid');
  await send.press('Enter');
  await expect(iban!).toBeFocused();
});

test('a withdrawal is decided with its own note, which the owner sees', async ({
  page,
  server,
  open,
  visitAs,
}) => {
  wantsMoney(server, 'ann');
  wantsMoney(server, 'cid');
  // The refusal is used up by one call: the first load fails, and the retry further down gets the
  // list. A failed load must not look like an empty list.
  server.refuse('GET /admin/payouts', 500, 'server_error');
  await open('/admin/money');
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect(retry).toBeVisible();
  await expect(page.getByText('No withdrawal requests')).toHaveCount(0);
  await retry.click();

  const note = page.getByPlaceholder('Note (optional)');
  // Repeats Escape until the note field is gone, so that a single ignored press doesn't fail the
  // test.
  const leaveSheet = () =>
    expect(async () => {
      await page.keyboard.press('Escape');
      await expect(note).toHaveCount(0, { timeout: 1_000 });
    }).toPass();
  const reject = (name: string) =>
    page.getByRole('button', { name: `Reject and return funds to balance: ${name}` }).click();
  // A draft belongs to its request. What is typed for Cid doesn't show up in Ann's sheet, and it
  // is back when Cid's is opened again, trailing space included.
  await reject('Cid');
  await note.fill('Wrong bank ');
  await leaveSheet();
  await reject('Ann');
  await expect(note).toHaveValue('');
  await leaveSheet();
  await reject('Cid');
  await expect(note).toHaveValue('Wrong bank ');

  const held = server.hold('POST /admin/payouts/:id');
  await page.getByRole('button', { name: 'Confirm', exact: true }).click();
  await held.arrived;
  // Counted and refused while the decision is still held, so the reload that follows the decision
  // can neither be missed by the count nor get past the refusal.
  const loaded = server.seen('GET /admin/payouts').length;
  server.refuse('GET /admin/payouts', 500, 'server_error');
  held.release();
  await expect(page.getByText('Done')).toBeVisible();
  // Without this wait, Ann's row could be checked before the reload was even requested, and would
  // prove nothing about a failed one.
  await expect.poll(() => server.seen('GET /admin/payouts').length).toBeGreaterThan(loaded);
  await expect(page.getByText('IBAN of ann')).toBeVisible(); // the list stays
  const cid = await visitAs('cid', '/earnings');
  await expect(cid.getByText('Wrong bank')).toBeVisible();
  // The rejection returns the 50 dollars, so the full 180 are shown again.
  await expect(cid.getByText('$180.00').first()).toBeVisible();
});

test('a settled withdrawal leaves the list, and no second confirmation is accepted', async ({
  page,
  server,
  open,
}) => {
  wantsMoney(server, 'ann');
  wantsMoney(server, 'cid', 'cash'); // without a fee
  await open('/admin/money');
  const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
  const settled = page.getByText('This request is no longer pending.').first();
  const transferTo = (name: string) =>
    page.getByRole('button', { name: `Confirm transfer completed: ${name}` });

  // Does nothing until the callback below replaces it, which happens once the decision's answer is
  // lost.
  let liftDelay = () => {};
  await loseOneAnswer(page, '**/admin/payouts/*', () => {
    // A hold that is released at once lets the first GET, the look-up, through without waiting.
    // The delay is then left for the next one, which loads the list.
    server.hold('GET /admin/payouts').release(); // the look-up of the result
    liftDelay = server.delay('GET /admin/payouts', 20_000); // the list comes late
  });
  await transferTo('Ann').click();
  await confirm.click();
  await expect(page.getByText('This has been decided, by you or').first()).toBeVisible();
  // The list is still held back by the delay, so the sheet has to close on the result of the
  // look-up alone.
  await expect(confirm).toHaveCount(0);
  // Lifted before the reload, or the fresh list would come late as well.
  liftDelay();
  await page.reload();
  await expect(transferTo('Ann')).toHaveCount(0);

  // A colleague confirms the same transfer. Both may have paid.
  await transferTo('Cid').click();
  // The sheet must be open before the colleague decides, so that the page still takes the request
  // for a pending one when Confirm is pressed.
  await expect(confirm).toBeVisible();
  const { id } = payoutsOf(server.world).find(({ details }) => details === 'IBAN of cid')!;
  decidePayout(server.world, id, { paid: true });
  await confirm.click();
  await expect(settled).toBeVisible();
  await expect(confirm).toHaveCount(0);
  await expect(page.getByText('Done')).toHaveCount(0);
});

test('pressing “Trusted” and right after it “Blocked” ends as blocked', async ({
  page,
  server,
  open,
}) => {
  wantsMoney(server, 'ann');
  await open('/admin/money');
  await page.getByRole('tab', { name: /^Verification/ }).click();
  const held = server.hold('POST /admin/owners/:uid/trust');
  await page.getByRole('radio', { name: 'Trusted' }).click();
  await held.arrived;
  const blocked = page.getByRole('radio', { name: 'Blocked' });
  // Pressed while the call for “Trusted” is held. The new choice is shown as busy, and the bodies
  // below prove that both calls are sent in the order of the presses, so the last press wins.
  await blocked.click();
  await expect(blocked).toHaveAttribute('aria-busy', 'true');
  held.release();
  await expect(blocked).toBeChecked();
  const levels = server.seen('POST /admin/owners/:uid/trust').map(({ body }) => body);
  expect(levels).toEqual([{ trust: 'trusted' }, { trust: 'blocked' }]);
});

/** A group with attachments older than a day. One batch deletes 30. */
function keepsFiles(server: LocalServer, count: number) {
  // Two days back is clearly past the limit of one day, so the files are eligible for cleanup.
  const at = server.world.now() - 2 * DAY;
  for (let i = 0; i < count; i += 1) {
    const media = { key: `m/file${i}.jpg`, size: 1000 };
    server.write('lobby', 'bob', '', { kind: 'image', media }).createdAt = at;
  }
  return server.chat('lobby').title;
}

test('attachments are deleted in batches while the page is open, after the exact name was typed', async ({
  page,
  server,
  open,
}) => {
  const title = keepsFiles(server, 95);
  // A purged message stays in the chat and has `expired` set on its media, so counting messages
  // alone would show no change. A message without media would count as left, but this chat has
  // none.
  const left = () => server.chat('lobby').messages.filter(({ media }) => !media?.expired).length;
  await open('/admin/storage');
  await page.getByRole('button', { name: new RegExp(`^${title}`) }).click();
  await page.getByRole('button', { name: 'Preview cleanup' }).click();
  await expect(page.getByText('Eligible files: 95')).toBeVisible();

  const name = page.getByLabel('Type the group name exactly');
  const review = page.getByRole('button', { name: 'Review deletion' });
  // A trailing space, other capitals and an empty field are all refused: the name is neither
  // trimmed nor compared without regard to case.
  for (const wrong of [`${title} `, title.toUpperCase(), '']) {
    await name.fill(wrong);
    await expect(review).toBeDisabled();
  }
  await name.fill(title);
  await review.click();
  // Opening the review deletes nothing yet.
  expect(left()).toBe(95);

  // The page is left while the first batch is held. That batch still takes effect, 95 − 30 = 65,
  // but no second one follows, because the batches go on only while the page is open.
  const first = server.hold('POST /admin/storage/purge');
  await pressUntilGone(page, 'Delete attachments permanently');
  await first.arrived;
  await page.getByRole('button', { name: 'Back' }).first().click(); // to the list
  first.release();
  await expect.poll(left).toBe(65);
  await page.getByRole('button', { name: new RegExp(`^${title}`) }).click();
  await page.getByRole('button', { name: 'Preview cleanup' }).click();
  await expect(page.getByText('Eligible files: 65')).toBeVisible();
  // The two previews use the same call as the deletion, so with the single batch that makes three.
  expect(server.seen('POST /admin/storage/purge')).toHaveLength(3);
});

test('files can be kept for ever again, though the answer to a shorter time was lost', async ({
  page,
  server,
  open,
}) => {
  const title = keepsFiles(server, 1);
  await open('/admin/storage');
  await page.getByRole('button', { name: new RegExp(`^${title}`) }).click();
  const days = page.getByLabel('Retention in days');
  const save = page.getByRole('button', { name: 'Save' });
  // The first PUT takes effect but its answer is lost, and further ones are refused until `lift`
  // is called. So the page can't find out that the server now has 7 days.
  server.loseAnswer('PUT /admin/storage/:id/retention');
  const broken = { times: Infinity };
  const lift = server.refuse('PUT /admin/storage/:id/retention', 502, 'bad_gateway', broken);
  await days.fill('7');
  await save.click();
  await expect(page.getByText('Something went wrong. Try again')).toBeVisible();
  lift();
  // An empty field stands for keeping files for ever. It has to be sent as null, since the server
  // may hold the 7 days whatever the page last loaded.
  await days.fill('');
  await save.click();
  await expect(page.getByText('Retention saved.')).toBeVisible();
  expect(server.seen('PUT /admin/storage/:id/retention').at(-1)?.body).toEqual({
    retention_days: null,
  });
});

test('a server in preview mode deletes nothing, and the page says so', async ({
  page,
  server,
  open,
}) => {
  const title = keepsFiles(server, 3);
  await open('/admin/storage');
  await page.getByRole('button', { name: new RegExp(`^${title}`) }).click();
  await page.getByRole('button', { name: 'Preview cleanup' }).click();
  await page.getByLabel('Type the group name exactly').fill(title);
  await page.getByRole('button', { name: 'Review deletion' }).click();
  // Changed only after the preview and the review, so the page has to learn of the mode from the
  // answer to the deletion itself.
  cleanup(server.world).mode = 'dry';
  await pressUntilGone(page, 'Delete attachments permanently');
  await expect(page.getByText('Manual cleanup is in preview mode.')).toHaveCount(2);
  await expect(page.getByLabel('Type the group name exactly')).toHaveCount(0);
});

test('prices are saved together, and typed ones survive a refusal', async ({
  page,
  server,
  open,
}) => {
  // A value that this test never touches on the page: it must still be 77 after the save.
  server.world.pricing.file_ttl_days = 77;
  await open('/admin/pricing');
  const fee = page.getByLabel('Kelvor’s subscription fee (%)');
  // A comma before a single digit is read as a decimal point and gives 12.5. The 1,000 typed below
  // could mean a thousand or one, so it is refused with a hint instead of being guessed.
  await fee.fill('12,5');
  const least = page.getByLabel('Minimum withdrawal amount ($)');
  const save = page.getByRole('button', { name: 'Save pricing' });
  await least.fill('1,000');
  await save.click();
  await expect(page.getByText('Write 1000 for a thousand, or 1.0000 for one')).toHaveCount(2);
  // An emptied minimum is saved as 0, as the comparison below shows.
  await least.fill('');
  await page.getByRole('switch', { name: 'USDT' }).click();
  server.refuse('PUT /admin/pricing', 400, 'refused');
  await save.click();
  await expect(page.getByText('Something went wrong. Try again')).toBeVisible();
  await expect(fee).toHaveValue('12.5');
  // The page still has the older ad price. The next save must not write that one back, so 7 has to
  // survive next to the new fee.
  server.world.pricing.ads_cpm_usd = dollars(7); // a colleague changes another price
  await save.click();
  await expect(page.getByText('Pricing saved')).toBeVisible();
  expect(server.world.pricing).toMatchObject({
    platform_fee_percent: 12.5,
    payout_min_usd: 0,
    file_ttl_days: 77,
    ads_cpm_usd: 7,
  });
  const offered = server.world.pricing.payout_methods.filter(({ enabled }) => enabled);
  expect(offered.map(({ key }) => key)).toEqual(['bank', 'spaceremit', 'cash']);
});

test('an ad can be approved, paused, and rejected with a refund', async ({
  page,
  server,
  open,
}) => {
  const { id: advertiser } = server.user('bob');
  const ad = { advertiser, title: 'Come in', chat: server.chat('lobby').id, budget: dollars(9) };
  const campaign = addCampaign(server.world, ad);
  await open('/admin/ads');
  await page.getByRole('button', { name: 'Approve and activate: Come in' }).click();
  await pressUntilGone(page, 'Pause: Come in');
  await expect(page.getByText('Paused')).toBeVisible();
  await pressUntilGone(page, 'Reject and refund the remaining balance: Come in');
  await expect(page.getByText('Rejected')).toBeVisible();
  await expect(page.getByRole('button', { name: /Come in/ })).toHaveCount(0);
  // `campaign` is the object that `addCampaign` returned before the page was opened, so its
  // changed status shows that the server works on this same object.
  expect(campaign.status).toBe('rejected');
  // Nothing was spent while the ad was active, so the refund is the whole budget of 9 dollars.
  expect(walletBalance(server.world, advertiser)).toBe(9);
});
