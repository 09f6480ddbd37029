/*
 * Plays two voice messages of the showroom one after the other and follows them through their
 * buttons and clocks.
 */
import { expect, test } from '../app.mts';
import { watchForText } from '../conversation.mts';

test('one voice message plays at a time, to its end, and again from the start', async ({
  page,
  open,
}) => {
  await open('/showroom?part=content');
  const [own, others] = ['voice mine', 'voice theirs'].map((name) => page.getByTestId(name));
  const play = { name: /^Play/ };
  const pause = { name: /^Pause/ };
  // The watch begins before the key is pressed, since a clock value is shown only briefly and
  // could be missed afterwards.
  const isHeard = await watchForText(own!, '0:01');
  await own!.getByRole('button', play).press('Enter');
  await expect(own!.getByRole('button', pause)).toBeFocused(); // the same key pauses
  await isHeard();

  const goesOn = await watchForText(others!, '0:02');
  await others!.getByRole('button', play).click();
  await expect(others!.getByRole('button', pause)).toBeVisible();
  // Starting the second message has to stop the first, whose button offers to play again.
  await expect(own!.getByRole('button', play)).toBeVisible();
  await goesOn();
  await expect(others!.getByRole('button', play)).toBeVisible();
  await expect(others!.getByText('0:03')).toBeVisible();

  await others!.getByRole('button', play).click();
  await expect(others!.getByText(/^0:0[0-2]$/)).toBeVisible();
  await others!.getByRole('button', pause).click();
  // A paused message shows 0:03 again, not the place it had reached.
  await expect(others!.getByText('0:03')).toBeVisible();
});
