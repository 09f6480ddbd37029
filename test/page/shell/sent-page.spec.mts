import { expect, test } from '../app.mts';

test('a page that was sent as a file runs nothing at the address of the app', async ({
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
