/*
 * Plays a lesson in simulated time and checks the heartbeats and progress reports that reach the
 * server. `watch` plays the part of the video player: it feeds states to `followLesson`, moving
 * the position and a mocked clock together. Progress is told to a local store at once and to the
 * server afterwards. The tests share one server, lesson, clock and store, so each waits for its
 * own calls before it ends.
 */
import { BRAND } from '@/lib/brand';
import * as time from '@/platform/time';
import { type LocalServer, startServer } from '../../../server';
import { addLesson } from '../../../server/api/course';
import { eventually } from '../eventually';

let server: LocalServer;
/**
 * Moves only while a test plays and is never set back, so time runs on from one test to the next.
 */
let now = 1_000_000;

beforeAll(async () => {
  server = await startServer();
  BRAND.api = server.api; // the app reads it once, as its modules load
  server.join('school', 'ann');
  const video = { id: 'v', status: 'ready', progress: 100, duration: 600 } as const;
  addLesson(server.world, server.chat('school', { course: true }), {
    id: 'light',
    title: 'Light',
    video: { ...video, size: 1, renditions: [] },
  });
  jest.spyOn(time, 'steadyNow').mockImplementation(() => now);
  await app().setToken(server.signIn('ann'));
});
afterAll(() => server.close());
beforeEach(() => server.calls.splice(0));

/**
 * Requires the modules on demand, because they must not load before the server's address is set in
 * `beforeAll`. Calls share the modules, and with them the token and the told progress.
 */
const app = () => ({
  ...(require('@/lib/api') as typeof import('@/lib/api')),
  ...(require('@/ui/course/lesson/watching') as typeof import('@/ui/course/lesson/watching')),
  ...(require('@/ui/course/progress') as typeof import('@/ui/course/progress')),
});

/** A student who watches the lesson from the second `from`. */
function watch(from: number) {
  const start = { position: from, duration: 0, playing: false, done: false };
  const watching = app().followLesson('light', { ...start, duration: 600 });
  let position = from;
  const tell = (change: { playing?: boolean; done?: boolean }, isInFront = true) =>
    watching.take({ position, duration: 600, playing: true, done: false, ...change }, isInFront);
  return {
    ...watching,
    tell,
    // Position and clock advance by the same second, which is what makes it count as watched.
    play(seconds: number) {
      tell({});
      for (let i = 0; i < seconds; i += 1) {
        position += 1;
        now += 1000;
        tell({});
      }
    },
    // Moves the position while the clock stands still, so the skipped seconds aren't counted. It
    // also tells that the lesson is playing.
    jump(to: number) {
      position = to;
      tell({});
    },
  };
}

const beats = () =>
  server
    .seen('PUT /lessons/:id/heartbeat')
    .map(({ body }) => (body as { playing: boolean }).playing);
const reports = () => server.seen('PUT /lessons/:id/progress').map(({ body }) => body);

test('only played seconds count as watched, and the course shows the progress at once', async () => {
  const lesson = watch(100);
  // 8 seconds up to 108, a jump of 60 to 168, then 4 more: 12 are watched, though the position has
  // moved much further.
  lesson.play(8);
  lesson.jump(168);
  lesson.play(4);
  lesson.tell({ playing: false });
  // This jump tells of playing again after the pause, hence the third heartbeat below.
  lesson.jump(30);
  lesson.report();

  const progress = { pos: 30, duration: 600, done: false };
  // Read without waiting: the store has the progress before the server has answered.
  expect(app().useTold.getState().light).toMatchObject(progress);
  await eventually(() => expect(reports()).toEqual([{ ...progress, watched: 12 }]));

  lesson.report(); // nothing has moved since
  const { lessons } = await app().loadCourse('school');
  expect(lessons[0]!.progress).toEqual(progress);
  expect(reports()).toHaveLength(1);
  // Else the next test would get them.
  await eventually(() => expect(beats()).toEqual([true, false, true]));
});

test('the server gets a heartbeat on play, on pause and every 30 seconds between', async () => {
  const lesson = watch(0);
  // A pause before any play sends nothing.
  lesson.tell({ playing: false });
  // 65 seconds give heartbeats at 0, 30 and 60. The first `rest` sends the pause and the second
  // nothing, and playing on behind another app doesn't start the heartbeats again.
  lesson.play(65);
  lesson.rest();
  lesson.rest();
  lesson.tell({}, false); // plays on behind another app
  await eventually(() => expect(beats()).toEqual([true, true, true, false]));
});

test('the end of a lesson is reported at once, and rewatching doesn’t undo it', async () => {
  const lesson = watch(595);
  lesson.play(5);
  // No `report` is called here; the end alone triggers it.
  lesson.tell({ playing: false, done: true });
  await eventually(() =>
    expect(reports()).toEqual([{ pos: 600, duration: 600, watched: 5, done: true }]),
  );
  const again = watch(600);
  again.jump(0);
  again.play(3);
  again.report();
  await eventually(() => expect(reports()).toHaveLength(2));
  const { useTold, withTold, loadCourse } = app();
  const course = withTold(await loadCourse('school'), useTold.getState());
  // The position follows the rewatching back to 3, but `done` stays true once it has been reached.
  expect(course.lessons[0]!.progress).toMatchObject({ pos: 3, done: true });
});

test('a lost report of a lesson’s end is sent again, even if the lesson is rewatched meanwhile', async () => {
  // A 500 is worth another attempt, unlike the 404 in the next test.
  server.refuse('PUT /lessons/:id/progress', 500, 'server_error', { times: 2 });
  const lesson = watch(595);
  lesson.play(5);
  lesson.tell({ playing: false, done: true });
  await eventually(() => expect(reports()).toHaveLength(1));
  const again = watch(600);
  again.jump(0);
  again.play(3);
  again.report();
  // The lost end isn't sent again with its old position: `done` is carried over into the newer
  // reports at second 3. The last one has 0 watched seconds, as the 3 were already sent.
  const progress = { pos: 3, duration: 600, done: true };
  await eventually(() =>
    expect(reports()).toEqual([
      { pos: 600, duration: 600, watched: 5, done: true },
      { ...progress, watched: 3 },
      { ...progress, watched: 0 },
    ]),
  );
});

test('a refused progress report is dropped', async () => {
  server.refuse('PUT /lessons/:id/progress', 404, 'lesson_not_found');
  const lesson = watch(200);
  lesson.play(5);
  lesson.report();
  // The told progress is withdrawn as well, or the course would go on showing what the server
  // doesn't have.
  await eventually(() => expect(app().useTold.getState().light).toBeUndefined());
});
