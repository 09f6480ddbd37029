import { leaveNotices, toast, toastWhile, useToast } from '@/lib/toast';

beforeEach(() => jest.useFakeTimers());
const shown = () => useToast.getState().notice?.text;

test('a notice replaces the one before it and stays its full time', () => {
  toast('Saved');
  jest.advanceTimersByTime(2_000);
  toast('No connection', 'err');
  expect(useToast.getState().notice).toEqual({ text: 'No connection', kind: 'err' });
  jest.advanceTimersByTime(2_799);
  expect(shown()).toBe('No connection');
  jest.advanceTimersByTime(1);
  expect(shown()).toBeUndefined();
});

test('a progress notice shows when the current notice has ended, for as long as the work takes', async () => {
  const ends: (() => void)[] = [];
  const goOn = (text: string) => toastWhile(text, new Promise<void>((end) => ends.push(end)));
  toast('The first video failed', 'err');
  const second = goOn('Checking the second');
  const third = goOn('Checking the third');
  expect(shown()).toBe('The first video failed');
  jest.advanceTimersByTime(2_800);
  expect(shown()).toBe('Checking the third');
  ends[1]!();
  await third;
  expect(shown()).toBe('Checking the second');
  leaveNotices();
  expect(shown()).toBeUndefined();
  ends[0]!();
  await second;
});
