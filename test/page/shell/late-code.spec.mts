import { expect, test } from '../app.mts';
import { button, en } from '../conversation.mts';

test.use({ user: 'bob' });

/** What conversations and other subjects share. It follows the first picture of the app. */
const SHARED = '**/shared-*.js';

test('a chat that is pressed before its code has come opens once that is there', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'hello');
  await page.route(SHARED, (route) => route.abort());
  await open('/chats');
  await page.getByText('lobby', { exact: true }).click();
  const again = button(page, en['common.tryAgain']);
  await expect(again).toBeVisible();

  let arrive = () => {};
  const isThere = new Promise<void>((settle) => (arrive = settle));
  await page.unroute(SHARED);
  await page.route(SHARED, async (route) => {
    await isThere;
    await route.continue();
  });
  await again.click();
  await expect(page.getByRole('progressbar').last()).toBeVisible();
  arrive();
  await expect(page.getByText('hello', { exact: true }).last()).toBeInViewport();
});

test('what is pressed without a connection, before its code has come, says why it stays away', async ({
  page,
  context,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  await page.route('**/MuteSheet-*.js', (route) => route.abort());
  await open('/chat/info/lobby');
  await expect(page.getByText('@bob_user')).toBeVisible();
  await context.setOffline(true);
  await button(page, 'Mute').click();
  await expect(page.getByText(en['api.offline'])).toBeVisible();
});
