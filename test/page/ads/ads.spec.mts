/*
 * Follows one ad whose creation gets a timeout from the server, through the search for its result,
 * to its late appearance. The page's clock is moved by hand so that the waiting takes no real
 * time, and campaigns are put straight into the server's world to play the slow server.
 */
import { addCampaign, campaignsOf } from '../../../server/api/ad';
import { bookInWallet } from '../../../server/api/wallet';
import { dollars } from '../../../src/lib/records/money';
import { expect, test } from '../app.mts';
import { button, en } from '../conversation.mts';

test.use({ user: 'ann' });

test('an ad that a slow server creates late is paid once, and its user is kept informed', async ({
  page,
  server,
  open,
}) => {
  server.world.features.ads = true;
  server.join('bees', 'ann', { role: 'owner' });
  // Both chats have the same title. The click on the radio button below needs exactly one match,
  // so it would fail if the private chat were offered too.
  server.chat('bees', { title: 'Beekeepers' });
  // Private, so it can't be advertised.
  server.chat('asked', { kind: 'support', title: 'Beekeepers' });
  server.join('asked', 'ann', { role: 'admin' });
  bookInWallet(server.world, 'u_ann', { kind: 'Top-up', amount: dollars(30) });
  // Has to come before the page opens, so that the app's timers run on this clock.
  await page.clock.install();
  await open('/ads');
  // Fills in nothing: the form must still hold the title and chat from the first attempt.
  const submit = async () => {
    await button(page, en['ads.newAdAds']).click();
    await expect(page.getByPlaceholder(en['ads.adTitleAds'])).toBeVisible();
    await button(page, en['ads.submitForReviewAds']).click();
  };
  // Each try moves the clock by two seconds and looks only briefly, so the app's repeated lookups
  // come round quickly.
  const told = (text: string) =>
    expect(async () => {
      await page.clock.fastForward(2_000);
      await expect(page.getByText(text).first()).toBeVisible({ timeout: 300 });
    }).toPass();

  await button(page, en['ads.newAdAds']).click();
  await page.getByPlaceholder(en['ads.adTitleAds']).fill('Honey');
  await page.getByRole('radio', { name: 'Beekeepers' }).click();
  // Nothing is created here, but a 504 can't tell the app so. It looks the ad up, finds none and
  // calls the result unclear.
  server.refuse('POST /ads', 504, 'server_error');
  await button(page, en['ads.submitForReviewAds']).click();
  await told(en['api.looking_up']);
  await told(en['api.unclear']);
  await expect(page.getByText(en['ads.youDontHaveAnyAdsYetAds'])).toBeVisible();

  const budget = dollars(10);
  // Now the slow server finishes: the same ad appears without another call from the page.
  addCampaign(server.world, { title: 'Honey', chat: 'bees', advertiser: 'u_ann', budget });
  await told(en['api.done_before']);
  await expect(page.getByText('Honey')).toBeVisible();
  // Sending the same ad again is answered with the existing one, so there is still a single
  // campaign.
  await submit();
  await expect(page.getByText(en['api.done_before']).first()).toBeVisible();
  expect(campaignsOf(server.world).size).toBe(1);
  await submit(); // the user has seen it, and wants another
  await expect(page.getByText('Honey')).toHaveCount(2);
});
