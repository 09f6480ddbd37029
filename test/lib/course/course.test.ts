/*
 * Checks the helpers behind a course's outline and a lesson's page: status, progress, start times,
 * the stream with its session header, the provider's embedded player and the watermark. Two
 * builders give complete records, and each case overrides only the fields it is about. The stream
 * cases depend on state in the API module, whose token has to be set before they run; the other
 * helpers get what they need as arguments.
 */
import { BRAND } from '@/lib/brand';
import type { LessonPlayRecord, LessonRecord } from '@/lib/records';
import { isPlayable, lessonDuration } from '@/lib/records/course';
import { embedPage, readMessage } from '@/ui/course/lesson/embed-page';
import { startOf, streamOf, watermarkText } from '@/ui/course/lesson/stream';
import { courseProgress, groupLessons, lessonStatus, typedMoment } from '@/ui/course/outline';

const { API, setToken } = require('@/lib/api') as typeof import('@/lib/api');

const aLesson = (fields: Partial<LessonRecord> = {}): LessonRecord => ({
  id: 'light',
  title: 'Light',
  section: '',
  about: '',
  ...fields,
});
const aVideo = (fields: Partial<NonNullable<LessonRecord['video']>> = {}) => ({
  id: 'v',
  status: 'ready' as const,
  progress: 0,
  duration: 60,
  size: 1,
  renditions: [],
  ...fields,
});

// The first row has no `ready` field, so a ready video alone makes a lesson playable. A lesson
// without a video is playable once `ready` is true, and its status is then its own text or, when
// finished, "Watched".
test.each<[string, Partial<LessonRecord>, boolean]>([
  ['Ready', { video: aVideo() }, true],
  [
    'Processing 40%',
    { ready: false, video: aVideo({ status: 'processing', progress: 40 }) },
    false,
  ],
  ['Video conversion failed', { video: aVideo({ status: 'failed' }) }, false],
  ['No video', {}, false],
  ['One lamp', { ready: true, about: 'One lamp' }, true],
  ['Watched', { ready: true, progress: { done: true, pos: 5, duration: 5 } }, true],
])('the status of a lesson is "%s"', (status, fields, playable) => {
  expect([lessonStatus(aLesson(fields)), isPlayable(aLesson(fields))]).toEqual([status, playable]);
});

test('lessons are grouped by runs of one section; only playable ones count in the progress', () => {
  const done = { done: true, pos: 5, duration: 5 };
  // Lesson 2 has a ready video, but its `ready: false` wins and keeps it out of the count. Lesson
  // 4 returns to section A after B, so it starts a third group instead of joining the first.
  const lessons = [
    aLesson({ id: '1', section: 'A', ready: true, progress: done }),
    aLesson({ id: '2', section: 'A', ready: false, video: aVideo() }),
    aLesson({ id: '3', section: 'B', ready: true }),
    aLesson({ id: '4', section: 'A', ready: true }),
  ];
  expect(groupLessons(lessons).map((group) => group.lessons.length)).toEqual([2, 1, 1]);
  // One of three playable lessons is done, so 33 percent. `next` skips lesson 2, which can't be
  // played, and lands on lesson 3.
  expect(courseProgress(lessons)).toEqual({ done: 1, of: 3, percent: 33, next: lessons[2] });
  // With no playable lesson the percentage is 0, not the NaN of a division by zero.
  expect(courseProgress([lessons[1]!])).toMatchObject({ done: 0, of: 0, percent: 0 });
  // A lesson's own duration of 0 counts as unknown, and the video's 60 seconds are taken.
  expect(lessonDuration(aLesson({ duration: 0, video: aVideo() }))).toBe(60);
});

// Seconds above 59 simply add up: 2 × 60 + 75 = 179. Empty fields count as 0.
test.each([
  ['2', '75', 179],
  ['', '', 0],
  ['1', '5', 65],
])('the typed time %s:%s is second %i', (minutes, seconds, moment) => {
  expect(typedMoment({ minutes, seconds })).toBe(moment);
});

// A linked time wins over the place where the student stopped, even when it can't be read or is
// negative; then the lesson begins at 0 and not at 300.
test.each([
  ['90', 300, 90],
  [undefined, 300, 300],
  ['soon', 300, 0],
  ['-5', 300, 0],
])('a lesson linked at %s and stopped at %i begins at %i', (asked, stopped, start) => {
  expect(startOf(asked, stopped)).toBe(start);
});

describe('the session is sent only to videos on the API’s own server', () => {
  // Built from the configured API address, so that the origins match wherever the tests run.
  const own = `${new URL(API).origin}/stream/1.m3u8`;
  const play = (fields: Partial<LessonPlayRecord>): LessonPlayRecord => ({
    lesson: { id: 'light', chat_id: 'school', title: '', section: '', about: '' },
    position: 0,
    duration: 0,
    ...fields,
  });
  beforeAll(() => setToken('secret'));
  const elsewhere = 'https://cdn.example/1.m3u8';
  // Leaves the `headers` key out when there is no authorization, as expected of a stream that is
  // open to all.
  const stream = (uri: string, authorization?: string) => ({
    uri,
    contentType: 'hls',
    ...(authorization && { headers: { Authorization: authorization } }),
  });
  // A video that needs the session but lies on another server gives null instead of a stream
  // without the header. A media ticket replaces the session's token. The look-alike host would
  // pass a mere comparison of how the addresses begin.
  test.each<[string, Partial<LessonPlayRecord>, object | null]>([
    ['own', { hls: own, session_required: true }, stream(own, 'Bearer secret')],
    [
      'own, with a ticket',
      { url: own, session_required: true, media_authorization: 'Ticket 7' },
      stream(own, 'Ticket 7'),
    ],
    ['elsewhere', { url: elsewhere, session_required: true }, null],
    [
      'a host whose name only begins the same',
      { url: 'http://localhost.example/1', session_required: true },
      null,
    ],
    ['no address at all', { url: 'nowhere', session_required: true }, null],
    ['open to all', { url: elsewhere }, stream(elsewhere)],
  ])('%s', (_case, fields, expected) => {
    expect(streamOf(play(fields))).toEqual(expected);
  });
});

describe("the provider's player", () => {
  const youtube = { provider: 'youtube', id: 'abc_DEF-123', startAt: 42.9 } as const;
  const vimeo = { provider: 'vimeo', id: '76979871', startAt: -1 } as const;

  test('gets only valid video ids', () => {
    expect(embedPage(youtube, null)).toMatchObject({
      base: `https://${BRAND.package}/`,
      start: 42,
    });
    expect(embedPage(youtube, null).html).toContain('videoId: "abc_DEF-123"');
    // One character too few, one too many, a character outside the allowed set, and a quote that
    // would end the string in the page's script: each id is replaced by an empty one.
    for (const id of ['abc_DEF-12', 'abc_DEF-1234', 'abc/DEF-123', '"});alert(1']) {
      expect(embedPage({ ...youtube, id }, null).html).toContain('videoId: ""');
    }
    expect(embedPage({ ...vimeo, hash: 'a1b2' }, null).address).toMatch(/76979871\?dnt=1&h=a1b2$/);
    // The `$` shows that an invalid hash drops the whole parameter, not just its value. The
    // negative start adds nothing to the address either.
    expect(embedPage({ ...vimeo, hash: 'a.b' }, null).address).toMatch(/76979871\?dnt=1$/);
    expect(embedPage({ ...vimeo, id: '7a' }, null).address).toMatch(/video\/\?dnt=1$/);
  });

  test('loads no other address', () => {
    const { mayLoad } = embedPage(youtube, 'app.test');
    const place = 'https://www.youtube.com/embed/';
    expect(
      ['https://app.test/', 'about:blank', `${place}abc_DEF-123?start=4`].map(mayLoad),
    ).toEqual([true, true, true]);
    // The bare embed path, another video's id and the site's ordinary watch page are all refused,
    // though they share the host with the permitted address.
    const others = [place, `${place}another_one`, 'https://www.youtube.com/watch?v=abc_DEF-123'];
    expect(others.some(mayLoad)).toBe(false);
    // An invalid id is emptied, which leaves the bare embed path as the player's address; that
    // must not become a prefix that lets every video through.
    const broken = embedPage({ ...youtube, id: '../watch' }, 'app.test');
    expect([place, `${place}../watch`].some(broken.mayLoad)).toBe(false);
  });

  // Only a real `true` counts as playing, so "yes" gives false, and a missing `done` is false too.
  // Without a duration the whole message is dropped, just like JSON null or text that isn't JSON.
  test.each([
    [
      '{"position":1,"duration":9,"playing":"yes"}',
      { position: 1, duration: 9, playing: false, done: false },
    ],
    ['{"position":1}', null],
    ['{"error":true}', 'error'],
    ['null', null],
    ['hello', null],
  ])('has its message %s read', (text, expected) => {
    expect(readMessage(text)).toEqual(expected);
  });
});

// Own text replaces everything else; otherwise the username comes before the name, which is used
// when the username is empty.
test.each([
  [{ username: 'sam', name: 'Sam', code: '7F' }, '@sam · 7F'],
  [{ username: '', name: 'Sam', code: '7F' }, 'Sam · 7F'],
  [{ text: 'Own words', username: 'sam' }, 'Own words'],
])('the watermark of %j', (watermark, expected) => {
  expect(watermarkText(watermark)).toBe(expected);
});
