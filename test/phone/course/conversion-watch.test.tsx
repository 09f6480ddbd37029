/*
 * Follows a video's conversion on fake timers, with useLoad fetching the course and
 * useConversionWatch making it load again while a lesson is processing. The second load never gets
 * an answer, and the watch has to go on to a third regardless.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { useConversionWatch } from '@/ui/course/manage/use-conversion-watch';
import { useLoad } from '@/ui/kit';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const courseAt = (status: 'processing' | 'ready') =>
  ({ lessons: [{ id: 'knots', video: { status } } as LessonRecord] }) as CourseRecord;

test('a lost answer doesn’t freeze the state of a video’s conversion', async () => {
  const lost = new Promise<CourseRecord>(() => {});
  const answers = [Promise.resolve(courseAt('processing')), lost];
  const load = jest.fn(() => answers.shift() ?? Promise.resolve(courseAt('ready')));
  const { result } = renderHook(() => {
    const held = useLoad('sailing', load);
    const lessons = held.loaded.kind === 'ready' ? held.loaded.value.lessons : [];
    useConversionWatch(lessons, held);
    return lessons[0]?.video?.status;
  });
  const pass = async (ms: number) => {
    await act(() => jest.advanceTimersByTimeAsync(ms));
    await act(async () => undefined); // lets the answers arrive
  };
  await pass(0);
  await pass(5_000);
  expect(load).toHaveBeenCalledTimes(2);
  expect(result.current).toBe('processing');
  await pass(10_000);
  expect(result.current).toBe('ready');

  // The loads fall at 0 s, by 5 s and within the next 10 s. The third says ready, so a further
  // minute must bring no fourth.
  await pass(60_000);
  expect(load).toHaveBeenCalledTimes(3);
});
