/*
 * Types into the message field with a real keyboard and compares what stays in it with what the
 * server stores. With `kelvorDesktop` on the window the return key sends, and without it the key
 * breaks the line.
 */
import { expect, test } from './app.mts';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

test('in the desktop shell the return key sends and the field stays ready', async ({
  page,
  server,
  open,
}) => {
  // Init scripts run before the page's own ones, so the app finds both the flag and the wrapped
  // `fetch` when it starts.
  await page.addInitScript(() => {
    const ask = window.fetch.bind(window);
    const shell = 'kelvor-app://desktop/__api'; // the shell answers there in the server's name
    window.fetch = (url, init) =>
      ask(typeof url === 'string' ? url.replace(shell, '/api') : url, init);
    Object.assign(window, { kelvorDesktop: {} });
  });
  await open('/chat/lobby');
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.click();
  // The measure for both later checks: two lines must add over 15 pixels, and sending must bring
  // back exactly this height.
  const { height: empty } = (await field.boundingBox())!;
  await page.keyboard.type('two');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('lines');
  const { height: full } = (await field.boundingBox())!;
  expect(full).toBeGreaterThan(empty + 15);
  await page.keyboard.press('Enter');
  await page.keyboard.type('and more');
  await expect(field).toHaveValue('and more');
  await page.getByRole('button', { name: 'Send message' }).click();
  await page.keyboard.type('.');
  await expect(field).toHaveValue('.');
  expect((await field.boundingBox())!.height).toBe(empty);
  await expect.poll(() => server.textsIn('lobby')).toEqual(['two\nlines', 'and more']);
});

test('in a browser the return key breaks the line', async ({ page, server, open }) => {
  await open('/chat/lobby');
  const field = page.getByRole('textbox', { name: 'Write a message' });
  await field.click();
  await page.keyboard.type('one');
  await page.keyboard.press('Enter');
  await expect(field).toHaveValue('one\n');
  expect(server.textsIn('lobby')).toEqual([]);
});
