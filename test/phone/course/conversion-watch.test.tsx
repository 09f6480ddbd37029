import { act, renderHook } from '@testing-library/react-native';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { useConversionWatch } from '@/ui/course/edit/use-conversion-watch';
import { useLoad } from '@/ui/kit';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const courseAt = (status: 'processing' | 'ready') =>
  ({ lessons: [{ id: 'knots', video: { status } } as LessonRecord] }) as CourseRecord;

test('a lost answer does not keep the state of a video standing', async () => {
  const lost = new Promise<CourseRecord>(() => {});
  const answers = [Promise.resolve(courseAt('processing')), lost];
  const load = jest.fn(() => answers.shift() ?? Promise.resolve(courseAt('ready')));
  const { result } = renderHook(() => {
    const held = useLoad('sailing', load);
    const course = held.loaded.kind === 'ready' ? held.loaded.value : null;
    return useConversionWatch(course?.lessons[0], held);
  });
  const pass = async (ms: number) => {
    await act(() => jest.advanceTimersByTimeAsync(ms));
    await act(async () => undefined); // what was asked for then is answered
  };
  await pass(0);
  await pass(5_000);
  expect(load).toHaveBeenCalledTimes(2);
  expect(result.current).toBe(true);
  await pass(10_000);
  expect(result.current).toBe(false);

  await pass(60_000);
  expect(load).toHaveBeenCalledTimes(3);
});
