/*
 * Plays course lessons in a real browser page and checks how far the video got, what the page
 * reports and what ends up in the chat. The page and the test share one local server: the page
 * talks to it over HTTP, while the test changes or reads `server.world` directly and holds,
 * refuses, delays or cuts off requests. A fault has to be set before the step that sends the
 * request. Playback runs in real time, so positions are polled with long timeouts instead of being
 * read once.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { addLesson } from '../../../server/api/course';
import { streamSettings } from '../../../server/api/lesson-stream';
import { expect, test } from '../app.mts';
import { button, en, leaveUnclear, message } from '../conversation.mts';

test.use({ user: 'sam', world: 'lively' });

const video = (page: Page) => page.locator('video');
/**
 * Looks the element up again on each call, so it keeps working if the page replaces its `video`
 * while a stream is renewed or retried.
 */
const position = (page: Page) =>
  video(page).evaluate((element: HTMLVideoElement) => element.currentTime);
/**
 * A string name matches part of the label, so the button is found even if its label holds more
 * than the title.
 */
const lesson = (page: Page, title: string) => page.getByRole('button', { name: title });

test('only the watched time counts, and the course shows the progress at once', async ({
  page,
  server,
  open,
}) => {
  await open('/course/c_studio');
  await lesson(page, 'Three lamps').click();
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(4);
  // Read just before the jump. What plays between this read and the pause is covered by the
  // tolerance of 1.5 seconds below.
  const watched = await position(page);
  // Pausing and jumping in one call leaves no moment of playback at the new place. A little over 4
  // seconds have been played by now, so a report that took the position for watched time would say
  // about 90 and fail.
  await video(page).evaluate((element: HTMLVideoElement) => {
    element.pause();
    element.currentTime = 90;
  });
  await expect(page.getByText(/1:30 of .?3:00/)).toBeVisible();

  // Leaving the lesson sends the report, so the hold has to be in place before the press on Back.
  // Until `release` the page has no answer and can show only what it worked out itself, here 90 /
  // 180 = 50%.
  const held = server.hold('PUT /lessons/:id/progress');
  await button(page, en['common.back']).last().click();
  await held.arrived;
  const [report] = server.seen('PUT /lessons/:id/progress').map(({ body }) => body);
  expect(report).toMatchObject({ pos: 90, duration: 180, done: false });
  const seconds = (report as { watched: number }).watched;
  expect(Math.abs(seconds - watched)).toBeLessThan(1.5);
  // Half of the picture's edge, before the server has answered.
  const strip = lesson(page, 'Three lamps').locator('[style*="width: 50%"]');
  await expect(strip).toBeVisible();
  held.release();
});

test('a protected lesson in a single file plays', async ({ page, server, open }) => {
  const video = { id: 'v', status: 'ready' as const, progress: 100, duration: 180, size: 1 };
  const file = { title: 'One lamp', video: { ...video, renditions: ['360'] } };
  // Added straight to the server's world before the page opens. `360` is the only rendition, so
  // the request counted below can be for no other file.
  const { id } = addLesson(server.world, server.chat('c_studio'), file);
  await open(`/course/lesson/${id}`);
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(3);
  // A second request for the same file would fail here, even if the video played.
  expect(server.seen('GET /stream/:id/360.mp4')).toHaveLength(1);
});

test('an expiring stream is renewed, and the video continues from its place', async ({
  page,
  server,
  open,
}) => {
  streamSettings(server.world).lastsMs = 24_000; // four seconds longer than the renewal's lead
  await open('/course/c_studio');
  await lesson(page, 'Soft and hard light').click();
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(1);
  // Changed only once the video plays. Set earlier, the first stream would also last ten minutes
  // and no renewal would come within the test. Left at 24 seconds, the renewed stream would soon
  // need renewing again.
  streamSettings(server.world).lastsMs = 600_000;
  // The first request starts the lesson, so a count above one means that the stream was renewed.
  const plays = () => server.seen('GET /lessons/:id/play').length;
  await expect.poll(plays, { timeout: 20_000 }).toBeGreaterThan(1);
  const before = await position(page);
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(before + 2);
  // The check above proves that the video moves on after the renewal, and this limit that it
  // didn't jump far ahead.
  expect(await position(page)).toBeLessThan(60);
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeHidden();
});

test('a stream that couldn’t be renewed offline continues from its place by itself', async ({
  page,
  server,
  open,
}) => {
  streamSettings(server.world).lastsMs = 28_000; // renewed after eight seconds
  await open('/course/c_studio');
  await lesson(page, 'Soft and hard light').click();
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(1);
  const before = await position(page);
  // Has to come before the eight seconds are over, so that the renewal falls into the time without
  // a connection.
  server.disconnect();
  await expect(button(page, en['security.retry'])).toBeVisible();
  // Set before the connection returns, so that the stream fetched then lasts for the rest of the
  // test.
  streamSettings(server.world).lastsMs = 600_000;
  server.reconnect();
  // The retry button is deliberately not pressed: the page has to bring the video back without
  // help.
  await expect(video(page)).toBeVisible({ timeout: 40_000 });
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(before);
});

test('a video that loads late doesn’t play while a question is being written', async ({
  page,
  server,
  open,
}) => {
  // Set before the lesson opens, so that the question can be started while the file is still on
  // its way.
  const held = server.hold('GET /stream/:id/:file');
  await open('/course/c_studio');
  await lesson(page, 'Three lamps').click();
  await held.arrived;
  await page.getByRole('button', { name: en['course.lesson.askAboutThisMomentLid'] }).click();
  held.release();
  // A `readyState` above 1 means that there is a picture for the current position. Without this
  // check, a video that never loaded would also stand at 0 and pass.
  const isThere = () => video(page).evaluate(({ readyState }: HTMLVideoElement) => readyState > 1);
  await expect.poll(isThere, { timeout: 20_000 }).toBe(true);
  // Gives a video that wrongly starts by itself the time to move away from 0.
  await page.waitForTimeout(500);
  expect(await position(page)).toBe(0);
});

test('a video that failed to load starts again on a retry', async ({ page, server, open }) => {
  // As many as 100 refusals, so that requests the player repeats by itself fail too and the error
  // stays until the faults are lifted.
  server.refuse('GET /stream/:id/:file', 403, 'stream_expired', { times: 100 });
  await open('/course/c_studio');
  await lesson(page, 'Three lamps').click();
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeVisible();
  server.liftFaults();
  await button(page, en['security.retry']).click();
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeHidden();
  await expect
    .poll(() => video(page).evaluate(({ readyState }: HTMLVideoElement) => readyState))
    .toBeGreaterThan(1);
});

test('a video continues from the selected place when the connection returns', async ({
  page,
  server,
  open,
}) => {
  server.delay('GET /stream/:id/:file', 1_000); // so that little of it is buffered
  await open('/course/c_studio');
  await lesson(page, 'Three lamps').click();
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(0);
  server.disconnect();
  // The place is chosen while offline and lies far beyond what has been loaded, so playing from it
  // needs the connection: 170 seconds is the 2:50 of the 3:00 shown.
  await video(page).evaluate((element: HTMLVideoElement) => {
    element.currentTime = 170;
  });
  await expect(page.getByText(/2:50 of .?3:00/)).toBeVisible();
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeVisible();
  server.reconnect();
  // The element reports 170 as soon as it is told to jump, so only a position beyond 171 proves
  // that it plays from there.
  await expect.poll(() => position(page), { timeout: 20_000 }).toBeGreaterThan(171);
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeHidden();
});

test('an external video that broke off starts again when the connection returns', async ({
  page,
  server,
  open,
}) => {
  const source_url = 'https://films.example/lamp.mp4';
  addLesson(server.world, server.chat('c_studio'), {
    title: 'A visit',
    source: 'link',
    source_url,
  });
  // The route reads this on each request, so the test can bring the film back without registering
  // the route again.
  let isReachable = false;
  // The path is relative to the working directory, so the tests have to be started from the folder
  // that contains `server`.
  const body = readFileSync('server/lively/lesson-360.mp4');
  await page.route(source_url, (route) =>
    isReachable ? route.fulfill({ contentType: 'video/mp4', body }) : route.abort(),
  );
  await open('/course/c_studio');
  await lesson(page, 'A visit').click();
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeVisible();
  // Listened for before the connection is cut, or the event could be missed. Waiting for it makes
  // sure the page has noticed the loss; otherwise there would be no return for it to react to.
  const isNoticed = page.waitForEvent('websocket'); // its attempt to reconnect
  server.disconnect();
  await isNoticed;
  // Comes before `reconnect`, or the attempt made on the connection's return would be aborted like
  // the first.
  isReachable = true;
  server.reconnect();
  await expect.poll(() => position(page), { timeout: 40_000 }).toBeGreaterThan(0);
  await expect(page.getByText(en['course.lesson.cannotPlaySource'])).toBeHidden();
});

test('a question whose answer was lost is posted once, with its later correction', async ({
  page,
  server,
  open,
}) => {
  await open('/course/lesson/ls_light_1');
  await page.getByRole('button', { name: en['course.lesson.askAboutThisMomentLid'] }).click();
  await page.getByRole('textbox').fill('Why one lamp?');
  const send = button(page, en['course.lesson.sendQuestionLid']);
  await leaveUnclear(page, server, '**/questions', 'GET /chats/:id/messages', send);
  await page.getByRole('textbox').fill('Why two lamps?');
  await send.click();
  await expect(send).toBeHidden();
  const { messages } = server.chat('c_studio');
  // Read from the server's own messages. A list of exactly one text rules out both a second
  // question and the uncorrected first one.
  const asked = messages.filter(({ text }) => text.startsWith('Why '));
  expect(asked.map(({ text }) => text)).toEqual(['Why two lamps?']);
});

test('a lesson sent offline shows in the chat at once and is sent once', async ({
  page,
  context,
  server,
  open,
}) => {
  await open('/chat/c_studio');
  await button(page, en['chatErgonomics.sendMedia']).click();
  await page.getByRole('tab', { name: en['attachments.lesson'] }).click();
  await button(page, en['chat.lessonFromTheCourseId']).click();
  await expect(lesson(page, 'Retouching skin')).toBeVisible();
  // Only now, because the list of lessons has to be loaded from the server first.
  await context.setOffline(true);
  await lesson(page, 'Retouching skin').click();
  await page.getByLabel(en['course.minutes']).fill('2');
  // 2 minutes and 75 seconds make 195 seconds, yet the message has to arrive with `t` at 179: a
  // time that is too late is lowered, not refused.
  await page.getByLabel(en['course.seconds']).fill('75');
  await page.getByPlaceholder(en['course.messageWithTheLinkOptionalId']).fill('Look at this');
  await button(page, en['course.sendToChatId']).click();
  await expect(message(page, 'Look at this')).toBeVisible();
  await context.setOffline(false);
  const sent = () =>
    server.world.chats.get('c_studio')!.messages.filter(({ text }) => text === 'Look at this');
  await expect.poll(() => sent().length, { timeout: 20_000 }).toBe(1);
  // A count of one may be reached before a duplicate arrives, so the messages are looked at again
  // a second later.
  await page.waitForTimeout(1_000);
  expect(sent()).toMatchObject([{ kind: 'lesson', media: { t: 179, lesson_id: 'ls_light_4' } }]);
});

/** Counts scroll events that are still far from the end. */
function watchLongWays() {
  // This function is sent to the page as text and can use nothing from this module. The count is
  // kept on `window`, where a later `evaluate` finds it.
  const counted = window as never as { longWays: number };
  counted.longWays = 0;
  const look = ({ target }: Event) => {
    const { scrollHeight, scrollTop, clientHeight } = target as Element;
    // At the very end the difference equals one `clientHeight`, so up to one further screen is
    // tolerated. In a list 600 high with 3000 of content, a `scrollTop` of 1000 leaves 2000, more
    // than 1200, and counts.
    if (scrollHeight - scrollTop > 2 * clientHeight) counted.longWays += 1;
  };
  // Scroll events of elements don't bubble, so the listener has to catch them in the capture
  // phase.
  document.addEventListener('scroll', look, true);
}

test('sending a lesson returns to the end of the chat without visible scrolling', async ({
  page,
  open,
}) => {
  await open('/chat/c_course');
  await button(page, en['chatErgonomics.sendMedia']).click();
  await page.getByRole('tab', { name: en['attachments.lesson'] }).click();
  await button(page, en['chat.lessonFromTheCourseId']).click();
  await lesson(page, 'إدارة المخاطر').click();
  await page.getByPlaceholder(en['course.messageWithTheLinkOptionalId']).fill('Look at this');
  // Starts after the chat has been opened, so that scrolling on the way in isn't counted.
  await page.evaluate(watchLongWays);
  await button(page, en['course.sendToChatId']).click();
  await expect(message(page, 'Look at this')).toBeInViewport();
  await page.waitForTimeout(500); // for a list that follows late
  expect(await page.evaluate('longWays')).toBe(0);
});

/** Sends messages from its frame as YouTube's player does. */
const PLAYER = `<script>
  let timer, currentTime = 5;
  const say = (info) => parent.postMessage(JSON.stringify({ event: 'infoDelivery', info }), '*');
  addEventListener('message', ({ data }) => {
    const { event, func } = JSON.parse(data);
    // As a press on its title does.
    if (event === 'listening') open('https://www.youtube.com/watch');
    if (event === 'listening')
      timer ??= setInterval(() => say({ currentTime: ++currentTime, duration: 600, playerState: 1 }), 200);
    if (func === 'pauseVideo') {
      clearInterval(timer);
      say({ playerState: 2 });
    }
  });
</script>`;

test('a lesson in a provider’s player is tracked, and pauses while a question is being written', async ({
  page,
  server,
  open,
}) => {
  // Answers for the provider's whole site, so the frame loads `PLAYER` and the test needs no
  // outside network.
  await page.route('https://www.youtube.com/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: PLAYER }),
  );
  await open('/course/lesson/ls_tube');
  // The player counts up from 5 by one each 200 ms, so 0:10 is reached after five ticks, or one
  // second. The pattern matches up to 0:59, about ten seconds more.
  await expect(page.getByText(/0:[1-5]\d of .?10:00/)).toBeVisible();
  await page.getByRole('button', { name: en['course.lesson.askAboutThisMomentLid'] }).click();
  const beats = () => server.seen('PUT /lessons/:id/heartbeat').map(({ body }) => body);
  // The exact list also shows that the many position messages in between cause no further
  // heartbeats.
  await expect.poll(beats).toEqual([{ playing: true }, { playing: false }]);
  // The player calls `open` as soon as it is listened to, and this must not produce a second page.
  expect(page.context().pages()).toHaveLength(1);
});
