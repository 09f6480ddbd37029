/*
 * Runs a course as its owner: uploading films, deleting and sorting lessons, and turning lists of
 * links into lessons. `teach` prepares a community on the local server and returns its course,
 * which the tests compare with what the page shows. Uploads go through `chooseFilm`, whose film
 * needs three parts, so holding or refusing one part stops an upload at a known point, and
 * `partsSent` tells how far it came. Faults and holds are set before the press that causes the
 * request.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { addLesson, courseOf } from '../../../server/api/course';
import type { LocalServer } from '../../../server/index';
import { expect, test } from '../app.mts';
import { button, en, leaveUnclear } from '../conversation.mts';

test.use({ user: 'ann' });

/** A community whose course Ann runs. */
function teach(server: LocalServer, ...titles: string[]) {
  server.join('sailing', 'ann', { role: 'owner' });
  const chat = server.chat('sailing', { kind: 'community', title: 'Sailing', course: true });
  titles.forEach((title) => addLesson(server.world, chat, { title }));
  // This is the server's own course, not a snapshot: its `lessons` reflect what the page saves
  // later, so tests can read them at the end.
  return courseOf(server.world, chat);
}

/** Picks a film that uploads in three parts: a short one, filled up with zeros. */
async function chooseFilm(page: Page) {
  // The film has to stay smaller than 2.5 × 1024² = 2,621,440 bytes, because `Buffer.alloc` throws
  // on a negative size. The zeros follow the film's own data, and the page still reads its length
  // and quality.
  const film = readFileSync('server/lively/lesson-360.mp4');
  // Waits for the chooser before the press that opens it, and is awaited only afterwards; the
  // other way round, the event could be missed.
  const chooser = page.waitForEvent('filechooser');
  await button(page, en['course.edit.chooseAVideoFromYourDeviceLid']).click();
  await (
    await chooser
  ).setFiles({
    name: 'knots.mp4',
    mimeType: 'video/mp4',
    buffer: Buffer.concat([film, Buffer.alloc(2.5 * 1024 ** 2 - film.length)]),
  });
}

/**
 * The part numbers as strings, in the order of arrival and with repeats: a path ending in
 * `/parts/2` gives '2'. Refused parts are included.
 */
const partsSent = (server: LocalServer) =>
  server.seen('PUT /videos/:id/parts/:n').map(({ path }) => path.split('/').at(-1));

test('a lesson is created once with its video, a lost part is sent again, and the page shows when it is ready', async ({
  page,
  server,
  open,
}) => {
  const course = teach(server);
  server.world.options.videoMs = 6_000;
  await open('/course/edit/new?chat=sailing');
  await page.getByLabel(en['course.edit.lessonTitleLid']).fill('Knots');
  await chooseFilm(page);
  await expect(page.getByText(/^Selected video: 3 MB · 3:00 · 360p$/)).toBeVisible();
  // The film is only 360p, so a higher quality can't be chosen.
  await expect(page.getByRole('checkbox', { name: /^720p/ })).toBeDisabled();

  // Saving and uploading are pressed right after each other, and both need the lesson to exist.
  // The delay keeps its creation unanswered during the second press, which must not create another
  // 'Knots'.
  server.delay('POST /chats/:id/lessons', 500);
  server.refuse('PUT /videos/:id/parts/2', 500, 'server_error');
  // The browser repeats the call, and the second answer is a refusal.
  server.loseAnswer('POST /videos/:id/complete');
  await button(page, en['course.edit.saveLessonLid']).click();
  await button(page, en['course.edit.uploadVideoLid']).click();
  await expect(page.getByText(/^Preparing video quality levels/)).toBeVisible();
  // The second part appears twice because its first attempt was refused. The parts before and
  // after it are sent once.
  expect(partsSent(server)).toEqual(['1', '2', '2', '3']);
  expect(course.lessons.map(({ title }) => title)).toEqual(['Knots']);
  // The address changes from `new` to the created lesson's own.
  await expect(page).toHaveURL(/\/course\/edit\/ls_/);

  // One failed look at the course must not stop the page from finding out that the video is ready.
  server.refuse('GET /chats/:id/course', 500, 'server_error');
  await expect(page.getByText(/^Ready · 3:00 · 3 MB · 360p$/)).toBeVisible({ timeout: 60_000 });
});

test('an upload keeps the page open until it is cancelled, which ends it after the current part', async ({
  page,
  server,
  open,
}) => {
  const [lesson] = teach(server, 'Knots').lessons;
  await open(`/course/edit/${lesson!.id}?chat=sailing`);
  await chooseFilm(page);
  // Stops the upload in the middle: the first part is stored, the second is on its way and the
  // third hasn't been sent.
  const part = server.hold('PUT /videos/:id/parts/2');
  await button(page, en['course.edit.uploadVideoLid']).click();
  await part.arrived;
  const asked = page.waitForEvent('dialog');
  // Not awaited, because the reload can't finish while the question is open. It is given up when
  // the question is dismissed, so its rejection is swallowed.
  void page.reload().catch(() => undefined);
  const question = await asked;
  expect(question.type()).toBe('beforeunload');
  await question.dismiss();
  // Cancelled while the second part is still held. That part may finish after the release, but a
  // third must not follow, and the server is told once to drop the upload.
  await button(page, en['course.edit.cancelUploadLid']).click();
  part.release();
  await expect(button(page, en['course.edit.uploadVideoLid'])).toBeVisible();
  await expect(page.getByText(en['api.somethingWentWrongTryAgain'])).toBeHidden();
  expect(partsSent(server)).toEqual(['1', '2']);
  expect(server.seen('POST /videos/:id/abort')).toHaveLength(1);
  await page.reload(); // without a question
});

test('videos upload one after another, and a failure shows a notice on any page', async ({
  page,
  server,
  open,
}) => {
  const { lessons } = teach(server, 'Knots', 'Sails');
  server.world.options.videoMs = 3_000;
  await open('/course/manage/sailing');
  // Starts an upload and leaves the lesson again. The button for cancelling has to show before
  // Back is pressed, as the sign that the page has taken the upload on, even if it still has to
  // wait.
  const send = async (title: string) => {
    await page.getByRole('button', { name: new RegExp(`^.?\\d\\. ${title}`) }).click();
    await chooseFilm(page);
    await button(page, en['course.edit.uploadVideoLid']).click();
    await expect(button(page, en['course.edit.cancelUploadLid'])).toBeVisible();
    await button(page, en['common.back']).last().click();
  };
  const part = server.hold('PUT /videos/:id/parts/2');
  await send('Knots');
  await part.arrived;
  await send('Sails');
  // One of three parts has arrived while the second is held: 1 / 3 gives 33%.
  await expect(page.getByText('Uploading 33% · Keep the app open')).toBeVisible();
  await expect(page.getByText(en['course.edit.uploadWaits'])).toBeVisible();
  // Both uploads have been started, but only the first has asked the server for a place. The
  // second does so when its turn comes.
  expect(server.seen('POST /lessons/:id/upload')).toHaveLength(1);

  // A single refusal is made up for by sending the part again, so it takes three in a row for the
  // upload of 'Knots' to fail.
  server.refuse('PUT /videos/:id/parts/3', 500, 'server_error', { times: 3 });
  // Set before the first upload can end. It keeps the second from going on until the notice about
  // 'Knots' has been seen.
  const next = server.hold('POST /lessons/:id/upload');
  part.release();
  await expect(page.getByText(/^Knots: /)).toBeVisible();
  next.release();
  await expect(page.getByText(/Sails: Video uploaded/)).toBeVisible();
  await expect(page.getByText(/^Ready · /)).toBeVisible();
  // The failed upload leaves its lesson without a video, and doesn't keep the next one from
  // becoming ready.
  expect(lessons.map(({ video }) => video?.status)).toEqual([undefined, 'ready']);
});

test('deleting a lesson ends its upload without a notice', async ({ page, server, open }) => {
  const [lesson] = teach(server, 'Knots').lessons;
  await open('/course/manage/sailing');
  await page.getByRole('button', { name: /^.?1\. Knots/ }).click();
  await chooseFilm(page);
  // The lesson is deleted while this part is on its way, so the upload learns of the deletion in
  // the middle of its work.
  const part = server.hold('PUT /videos/:id/parts/2');
  await button(page, en['course.edit.uploadVideoLid']).click();
  await part.arrived;
  await button(page, en['common.back']).last().click();
  await button(page, `Delete: ${lesson!.title}`).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(button(page, `Delete: ${lesson!.title}`)).toBeHidden();
  part.release();
  await page.waitForTimeout(2_000); // a failed part is sent again after 1.5 s
  expect(partsSent(server)).toEqual(['1', '2']);
  // Unlike a cancelled upload, one whose lesson is gone sends no request to abort.
  expect(server.seen('POST /videos/:id/abort')).toEqual([]);
  await expect(page.getByText(/^Knots: /)).toHaveCount(0);
});

test('deleting a lesson succeeds even if the browser has repeated the call', async ({
  page,
  server,
  open,
}) => {
  const course = teach(server, 'Knots', 'Sails');
  await open('/course/manage/sailing');
  // The server deletes the lesson but its answer gets lost, so the repeated call finds no lesson
  // any more.
  server.loseAnswer('DELETE /lessons/:id');
  await button(page, 'Delete: Knots').click();
  // Not a tap, which would have to wait.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).press('Enter');
  await expect(button(page, 'Delete: Knots')).toBeHidden();
  await expect(page.getByText(en['api.lesson_not_found'])).toBeHidden();
  // Proves that the repeated call was really made and refused. Without it, the test would also
  // pass if nothing had been repeated.
  expect(server.log.map(({ code }) => code)).toEqual(['lesson_not_found']);
  expect(course.lessons.map(({ title }) => title)).toEqual(['Sails']);
});

test('lessons are sorted in the order of the presses, and a refusal restores the server’s order', async ({
  page,
  server,
  open,
}) => {
  const course = teach(server, 'Knots', 'Sails', 'Winds');
  const titles = () => course.lessons.map(({ title }) => title);
  // Reads the order from the page: '1. Knots' is split at the space and gives 'Knots'.
  const shown = async () =>
    (await page.getByText(/^.?\d\. \w+$/).allTextContents()).map((text) => text.split(' ')[1]);
  await open('/course/manage/sailing');
  const down = button(page, `${en['settings.moveDownFolders']}: Knots`);
  server.delay('PUT /chats/:id/lessons/order', 400, 2);
  // The first press makes it Sails, Knots, Winds and the second Sails, Winds, Knots. The delay
  // lets the second press come before the first is answered, so a late answer must not undo it.
  await down.click();
  await down.click();
  await expect.poll(shown).toEqual(['Sails', 'Winds', 'Knots']);
  await expect.poll(titles).toEqual(['Sails', 'Winds', 'Knots']);

  server.refuse('PUT /chats/:id/lessons/order', 400, 'bad_lesson');
  await button(page, `${en['settings.moveUpFolders']}: Knots`).click();
  await expect(page.getByText(en['api.bad_lesson'])).toBeVisible();
  // The refused press would have put Knots before Winds. The page has to go back to the order the
  // server still has.
  await expect.poll(shown).toEqual(['Sails', 'Winds', 'Knots']);
});

test('a list of links is previewed before it becomes lessons', async ({ page, server, open }) => {
  const course = teach(server);
  await open('/course/links/sailing');
  await page.getByRole('radio', { name: en['course.links.pasteList'] }).click();
  // The radio button and the text field share this label, and the field is the last of them.
  const list = page.getByLabel(en['course.links.pasteList'], { exact: true }).last();
  const first = 'https://example.com/knots.mp4 Knots | How to tie them';
  await list.fill(`${first}\n\nhttp://example.com/page Sails`);
  await button(page, en['course.links.preview']).click();
  await expect(page.getByText('Line 3 · Sails')).toBeVisible();
  await expect(page.getByText(en['course.links.invalidUrl'])).toBeVisible();
  await expect(button(page, en['course.links.save'])).toBeDisabled();

  // A change to the list makes its preview outdated, so saving disappears until the list is
  // previewed again.
  await list.fill(first);
  await expect(button(page, en['course.links.save'])).toBeHidden();
  await button(page, en['course.links.preview']).click();
  await button(page, en['course.links.save']).click();
  await expect(page.getByText('Lessons saved (1).')).toBeVisible();
  expect(course.lessons).toMatchObject([
    { title: 'Knots', about: 'How to tie them', source_url: 'https://example.com/knots.mp4' },
  ]);
});

test('lessons whose answer was lost aren’t created again: corrections are saved, and only new ones are sent', async ({
  page,
  server,
  open,
}) => {
  const course = teach(server, 'Knots');
  await open('/course/links/sailing');
  await page.getByRole('radio', { name: en['course.links.pasteList'] }).click();
  const list = page.getByLabel(en['course.links.pasteList'], { exact: true }).last();
  const lines = Array.from({ length: 20 }, (_, i) => `https://example.com/${i}.mp4 Knot ${i}`);
  const save = button(page, en['course.links.save']);
  const preview = async (written: string[]) => {
    await list.fill(written.join('\n'));
    await button(page, en['course.links.preview']).click();
  };
  await preview(lines);
  await leaveUnclear(page, server, '**/bulk', 'GET /chats/:id/course', save);
  // `with` returns a copy, so `lines` keeps the original titles for the comparison at the end.
  const corrected = lines.with(7, 'https://example.com/7.mp4 Bowline');
  await preview([...corrected, 'https://example.com/20.mp4 Knot 20']);
  await save.click();
  // The 20 lessons from the unclear attempt and the new one make 21; 'Knots' was there before and
  // isn't counted.
  await expect(page.getByText('Lessons saved (21).')).toBeVisible();
  const titles = course.lessons.map(({ title }) => title);
  expect(titles).toEqual([
    'Knots',
    ...lines.map((_, i) => (i === 7 ? 'Bowline' : `Knot ${i}`)),
    'Knot 20',
  ]);
  // Of the 20 lessons already created only number 7 has changed, so a single correction is sent.
  expect(server.seen('PATCH /lessons/:id')).toHaveLength(1);
});
