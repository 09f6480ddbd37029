/*
 * Stores an HTML file directly in the test server's files and opens its address: the title stays
 * "quiet" only if the script inside didn't run.
 */
import { expect, test } from '../app.mts';

test('an HTML page sent as a file can’t run scripts at the app’s address', async ({
  page,
  server,
}) => {
  const html = '<title>quiet</title><script>document.title = localStorage.length + "!"</script>';
  const key = 'c/lobby/page.html';
  server.world.files.set(key, {
    key,
    type: 'text/html',
    bytes: Buffer.from(html),
    chat: null,
    owner: '',
    at: 0,
  });
  await page.goto(`${server.api}/m/${key}`);
  await expect(page).toHaveTitle('quiet');
});
