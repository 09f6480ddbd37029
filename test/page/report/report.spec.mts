/*
 * Sends reports through the form and compares what the page says with the list of reports that
 * reach the platform. That list is read directly from the server's world, so it also shows reports
 * that are missing or counted twice. Other tests cover unusable addresses, the keyboard and the
 * width of the form.
 */
import { platformReports } from '../../../server/api/report';
import { expect, test } from '../app.mts';
import { en } from '../conversation.mts';

test.use({ user: 'bob' });

test('a report goes to the chat’s team, but one about child safety only to the platform', async ({
  page,
  server,
  open,
}) => {
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  const { seq } = server.write('team', 'ann', 'hello');
  // Without a reason the form is sent with the choice that it starts with.
  const report = async (reason?: string) => {
    await open(`/report?kind=message&target=${seq}&chat=team`);
    if (reason) await page.getByRole('radio', { name: reason }).click();
    await page.getByRole('button', { name: 'Submit report' }).click();
  };
  await report();
  await expect(page.getByText('Your report was sent to the community admins.')).toBeVisible();
  // Checked before the second report, so that the single entry expected later can only come from
  // that one.
  expect(platformReports(server.world)).toEqual([]);

  await report('Child safety');
  await expect(page.getByText(/We received your report/)).toBeVisible();
  expect(platformReports(server.world)).toMatchObject([
    { reason: 'child_safety', forTeam: false, target: { kind: 'message', chat: 'team', seq } },
  ]);
});

test('a report without a valid subject can’t be written', async ({ page, open }) => {
  // In turn these lack everything, lack a target, have a target that isn't a number, and lack the
  // chat of the message.
  for (const spoilt of [
    '',
    '?kind=user',
    '?kind=message&target=x&chat=team',
    '?kind=message&target=1',
  ]) {
    await open(`/report${spoilt}`);
    await expect(page.getByText(en['i.invalidLinkToken'])).toBeVisible();
  }
});

test('with keys, the reported reason is the one that the arrows have selected', async ({
  page,
  server,
  open,
}) => {
  server.user('eve');
  await open('/report?kind=user&target=u_eve');
  await page.getByRole('radio').first().focus();
  // The arrows of a radio group move the focus and the selection together. Five steps from the
  // first reason lead to the sixth, which must be both focused and checked.
  for (let i = 0; i < 5; i += 1) await page.keyboard.press('ArrowDown');
  const reason = page.locator(':focus');
  await expect(reason).toBeChecked();
  await expect(reason).toHaveText('Scam');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await expect(page.locator(':focus')).toHaveText('Submit report');
  await page.keyboard.press('Enter');
  await expect.poll(() => platformReports(server.world)).toMatchObject([{ reason: 'scam' }]);
});

test('a report whose answer was lost counts once when it is sent again', async ({
  page,
  server,
  open,
}) => {
  server.user('eve');
  // The browser repeats the call by itself.
  const lift = server.loseAnswer('POST /reports', Infinity);
  await open('/report?kind=user&target=u_eve');
  const submit = page.getByRole('button', { name: 'Submit report' });
  await submit.click();
  await expect(page.getByText(en['api.looking_up'])).toBeVisible();
  // Lifted only once the page shows that it is still waiting, so at least one answer has been lost
  // by then. The repeated call has to be recognized, which leaves one report.
  lift();
  await expect(page.getByText(/We received your report/)).toBeVisible();
  expect(platformReports(server.world)).toHaveLength(1);
});

test('without visible scrollbars the reasons are as wide as the phone', async ({ page, open }) => {
  await open('/report?kind=user&target=u_eve');
  // A row that starts at 0 and is 390 wide leaves no room for a scrollbar on either side.
  expect(await page.getByRole('radio').first().boundingBox()).toMatchObject({ x: 0, width: 390 });
});
