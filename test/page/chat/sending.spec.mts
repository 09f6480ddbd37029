/*
 * Sends photos, videos and files as bob and checks what the server stores, what ann's browser
 * shows and what remains in the text field. Most tests pick files through one helper and then
 * disturb the sending at a chosen moment: a blocked disk, a refusing server, a held upload part or
 * a lost connection. They read the server's lobby directly, polling because the page sends in the
 * background. The tests for a large video share one temporary file.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { FileChooser, Page } from '@playwright/test';
import type { LocalServer } from '../../../server';
import { landscape } from '../../../server/lively/drawing';
import { expect, signIn, test } from '../app.mts';
import { button, en, field, message, POST } from '../conversation.mts';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

/**
 * Taken from the file chooser's own parameter, so both paths and files made in memory are
 * accepted.
 */
type Files = Parameters<FileChooser['setFiles']>[0];

/** Picks an entry of the attach sheet, and then the files. */
async function attach(page: Page, tab: string | null, entry: string, files: Files): Promise<void> {
  await button(page, en['chatErgonomics.sendMedia']).click();
  if (tab) await page.getByRole('tab', { name: tab }).click();
  // The wait has to begin before the click, or the chooser could open before anything listens for
  // it.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    button(page, entry).click(),
  ]);
  await chooser.setFiles(files);
}

const photo = (seed: number, name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(landscape(seed, 90, 60)),
});
const clip = 'server/lively/clip.webm';

test('photos, a video and a file reach another browser', async ({
  page,
  browser,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await field(page).fill('our day');
  await attach(page, null, en['chat.photoFromGalleryId'], [photo(1, 'a.png'), photo(2, 'b.png')]);
  await expect(field(page)).toHaveValue('');
  await attach(page, null, en['chat.videoFromGalleryId'], clip);
  // Waiting for the third message before attaching the file fixes the order that is compared
  // below.
  await expect.poll(() => server.chat('lobby').messages.length).toBe(3);
  await attach(page, en['attachments.file'], en['chat.fileOrDocumentId'], {
    name: 'plan.txt',
    mimeType: 'text/plain',
    buffer: Buffer.from('at noon'),
  });
  await expect.poll(() => server.chat('lobby').messages.length).toBe(4);
  // The trim removes the space left by an empty text, so a photo without words becomes just
  // "image". The typed text goes with the first photo only.
  const sent = server.chat('lobby').messages.map(({ kind, text }) => `${kind} ${text}`.trim());
  expect(sent).toEqual(['image our day', 'image', 'video', 'file']);

  // A new context shares no cookies or storage with bob's, so everything it shows has come from
  // the server.
  const other = await (await browser.newContext()).newPage();
  await signIn(other, server, 'ann');
  await other.goto(`${server.url}/chat/lobby`);
  await expect(message(other, 'plan.txt')).toBeVisible();
  await expect(message(other, 'our day')).toBeVisible();
  await expect(other.getByText('0:05').last()).toBeVisible();
  // An image that hasn't loaded has a natural width of 0, so only pictures whose bytes arrived are
  // counted.
  const pictures = () =>
    other
      .locator('img')
      .evaluateAll((all: HTMLImageElement[]) => all.filter((img) => img.naturalWidth > 40).length);
  await expect.poll(pictures).toBeGreaterThanOrEqual(3);
});

test('closing the page before photos are stored asks for confirmation', async ({ page, open }) => {
  await open('/chat/lobby');
  await page.evaluate(() => {
    // The disk takes no copy of the photos until the test calls `freeDisk`.
    const disk = FileSystemDirectoryHandle.prototype;
    // The original method is kept before it is replaced. It needs the directory handle as its
    // receiver, hence the call with "this" below.
    const take = Object.getOwnPropertyDescriptor(disk, 'getFileHandle')?.value;
    // Puts the promise's resolver on the window, where the test can call it by name; until then
    // every request for a file handle waits.
    const isFree = new Promise<void>((free) => Object.assign(window, { freeDisk: free }));
    disk.getFileHandle = async function (...file) {
      await isFree;
      return take.apply(this, file);
    };
  });
  const photos = [photo(1, 'a.png'), photo(2, 'b.png')];
  await attach(page, null, en['chat.photoFromGalleryId'], photos);
  const shown = page.getByRole('button', { name: /^Photo/ });
  // Both photos are already in the chat while their copies are still waiting, which is the moment
  // when a reload would lose them.
  await expect(shown).toHaveCount(2);
  const asked = page.waitForEvent('dialog');
  // Not awaited, because the reload can't finish before the question is answered. Dismissing it
  // keeps the page, and the error of the abandoned reload is swallowed.
  void page.reload().catch(() => undefined);
  const question = await asked;
  expect(question.type()).toBe('beforeunload');
  await question.dismiss();
  await page.evaluate('freeDisk()');
  const sent = page.getByRole('button', { name: /Photo.*, Sent,/ });
  await expect(sent).toHaveCount(2);
  await page.reload(); // without a question
  await expect(sent).toHaveCount(2);
});

test('a sent video doesn’t contain its location', async ({ page, server, open }) => {
  // Builds an MP4 box: four bytes for the whole size, four letters for the kind, then the content.
  // With "ftyp" and "mp42" the size is 8 + 4 = 12. Latin-1 keeps one character per byte, so a
  // finished box can be the content of another.
  const box = (kind: string, content: string) => {
    const head = Buffer.alloc(8);
    head.writeUInt32BE(8 + content.length);
    head.write(kind, 4);
    return head.toString('latin1') + content;
  };
  const film = (about: string) => Buffer.from(box('ftyp', 'mp42') + box('moov', about), 'latin1');
  await open('/chat/lobby');
  await attach(page, en['attachments.file'], en['chat.fileOrDocumentId'], {
    name: 'walk.mp4',
    mimeType: 'video/mp4',
    buffer: film(box('udta', '+48.8577+002.2951/')),
  });
  await expect.poll(() => server.chat('lobby').messages.length).toBe(1);
  const sent = [...server.world.files.values()].filter(({ type }) => type === 'video/mp4');
  // The location has 18 characters, so its box is 26 bytes long. The expected result is a "free"
  // box of the same 26 bytes with zeros inside, which leaves the film's length and the position of
  // everything else unchanged.
  expect(sent.map(({ bytes }) => bytes)).toEqual([film(box('free', '\0'.repeat(18)))]);
});

test('a message received offline counts as read when the user’s own ones hide it', async ({
  page,
  server,
  open,
}) => {
  server.write('lobby', 'ann', 'hello');
  await open('/chat/lobby');
  await expect(message(page, 'hello')).toBeVisible();
  // Every attempt to send is answered with 503 until the returned function is called.
  const goOnline = server.refuse(POST, 503, 'busy', { times: Infinity });
  const photos = [1, 2, 3, 4, 5, 6].map((seed) => photo(seed, `${seed}.png`));
  await attach(page, null, en['chat.photoFromGalleryId'], photos);
  // Ann may write only after the photos have failed; that way her message gets number 2 and the
  // photos come after it.
  await expect(page.getByText(en['Bubble.couldntSendTapToRetryBubble']).last()).toBeVisible();
  server.write('lobby', 'ann', 'where are you?');
  goOnline();
  server.cutSockets(); // unsent messages leave with the next connection
  // Both are taken once and polled afterwards, which works only because the server changes this
  // same array and map in place.
  const { messages, members } = server.chat('lobby');
  await expect.poll(() => messages.length, { timeout: 20_000 }).toBe(8);
  // Ann's two messages and six photos make 8. A read mark of 8 includes her number 2, although
  // bob's photos 3 to 8 stand below it.
  await expect.poll(() => members.get(server.user('bob').id)?.lastRead).toBe(8);
});

test.describe('a large video', () => {
  const MIB = 1024 * 1024;
  const parts = 20;
  // The process number keeps test workers that run side by side from sharing, or deleting, each
  // other's film.
  const film = path.join(os.tmpdir(), `film-${process.pid}.mp4`);

  test.beforeAll(() => {
    fs.writeFileSync(film, '');
    // Stretches the empty file with zeros to 19 times 5 MiB plus one byte. In parts of 5 MiB that
    // makes twenty, the last holding a single byte.
    fs.truncateSync(film, (parts - 1) * 5 * MIB + 1);
  });
  test.afterAll(() => fs.rmSync(film));

  /** Uploads the film up to this part, which is held until the returned function is called. */
  async function sendUpTo(part: number, page: Page, server: LocalServer): Promise<() => void> {
    await field(page).fill('the whole film');
    // The hold must be in place before the film is chosen, or the part could slip through.
    const held = server.hold(`PUT /media/uploads/:id/parts/${part}`);
    await attach(page, null, en['chat.videoFromGalleryId'], film);
    await held.arrived;
    return held.release;
  }

  test('pauses when the connection is lost, and resumes with the missing parts', async ({
    page,
    server,
    open,
  }) => {
    await open('/chat/lobby');
    const release = await sendUpTo(7, page, server);
    // The connection goes before the part is released, so no answer for part 7 can reach the page
    // and only six parts are known to be done.
    server.disconnect();
    release();
    await expect(page.getByText(en['media.uploadPaused'])).toBeVisible({ timeout: 15_000 });
    const bar = page.getByRole('progressbar');
    // Six of twenty parts are 30 percent; the pattern accepts 30 to 39.
    await expect(bar).toHaveAttribute('aria-valuenow', /^3\d$/);
    expect(server.chat('lobby').messages).toEqual([]);

    server.reconnect();
    await button(page, en['media.resumeUpload']).click();
    await expect.poll(() => server.textsIn('lobby')).toEqual(['the whole film']);
    await expect(message(page, 'the whole film')).toBeVisible();
    await expect(field(page)).toHaveValue('');
    // Resuming asks for the upload again with an equal body. Its id is also the id of the finished
    // message, so the second request doesn't lead to a second message.
    const [created, again] = server.seen('POST /media/uploads').map(({ body }) => body);
    expect(again).toEqual(created);
    expect(created).toMatchObject({ id: server.chat('lobby').messages[0]!.id });
    const numbers = server
      .seen('PUT /media/uploads/:id/parts/:n')
      .map((call) => Number(path.basename(call.path)));
    // The set ignores repeats, since part 7 may be sent twice, and shows that all twenty parts
    // were sent.
    expect([...new Set(numbers)]).toHaveLength(parts);
    // This list keeps repeats, so six entries below 7 mean that parts 1 to 6 were each sent just
    // once.
    expect(numbers.filter((n) => n < 7)).toHaveLength(6);
  });

  test('that is cancelled leaves nothing on the server, and the text in the field', async ({
    page,
    server,
    open,
  }) => {
    await open('/chat/lobby');
    const release = await sendUpTo(3, page, server);
    expect(server.unfinishedUploads()).toHaveLength(1);
    const asked = page.waitForEvent('dialog'); // closing the page would cancel it too
    void page.reload().catch(() => undefined);
    await (await asked).dismiss();
    await button(page, en['common.cancel']).click();
    // Released only after the cancelling, so a part that was still on its way must not leave an
    // unfinished upload behind.
    release();
    await expect.poll(() => server.unfinishedUploads()).toEqual([]);
    await expect(page.getByRole('dialog')).toBeHidden();
    await expect(field(page)).toHaveValue('the whole film');
    await expect(page.getByText(en['api.somethingWentWrongTryAgain'])).toBeHidden();
  });
});

test('a member who can’t send media is offered none', async ({ page, server, open }) => {
  const { memberPerms } = server.chat('lobby');
  // Copies the other permissions, so that media is the only one taken away.
  server.chat('lobby', { memberPerms: { ...memberPerms, media: false } });
  await open('/chat/lobby');
  await button(page, en['chatErgonomics.sendMedia']).click();
  // A list of texts is compared in number and order, so one more tab would fail here.
  await expect(page.getByRole('tab')).toHaveText([
    en['attachments.poll'],
    en['attachments.schedule'],
  ]);
});

test('in the desktop shell files can be dropped onto the window', async ({
  page,
  server,
  open,
}) => {
  // Runs before the page's own scripts, so the app finds the shell's mark and the changed fetch
  // when it starts.
  await page.addInitScript(() => {
    const ask = window.fetch.bind(window);
    const shell = 'kelvor-app://desktop/__api'; // the shell answers there for the server
    // Only addresses given as strings are rewritten: the shell's address followed by "/chats"
    // becomes "/api/chats". The original is bound to the window because fetch fails with another
    // receiver.
    window.fetch = (url, init) =>
      ask(typeof url === 'string' ? url.replace(shell, '/api') : url, init);
    Object.assign(window, { kelvorDesktop: {} });
  });
  await open('/chat/lobby');
  await field(page).fill('both');
  const drag = (type: string) =>
    page.evaluate((name) => {
      const dataTransfer = new DataTransfer();
      dataTransfer.items.add(new File(['at noon'], 'plan.txt', { type: 'text/plain' }));
      dataTransfer.items.add(new File(['at one'], 'other.txt', { type: 'text/plain' }));
      // Only a cancelable event lets dispatchEvent return false, which is how the test learns that
      // the app prevented the browser's default.
      const event = new DragEvent(name, { dataTransfer, bubbles: true, cancelable: true });
      return document.body.dispatchEvent(event);
    }, type);
  await drag('dragover');
  await expect(page.getByText(en['chat.fileOrDocumentId'])).toBeVisible();
  expect(await drag('drop')).toBe(false); // the window doesn't open the file instead of the app
  await expect(page.getByText(en['chat.fileOrDocumentId'])).toBeHidden();
  // Each file becomes a message of its own, and the typed text goes with the first.
  await expect
    .poll(() => server.chat('lobby').messages.map(({ text, media }) => [text, media?.name]))
    .toEqual([
      ['both', 'plan.txt'],
      ['', 'other.txt'],
    ]);
});
