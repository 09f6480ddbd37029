/*
 * Checks the life of the app's single notice: how long it stays, what replaces it and what is
 * joined to it. Plain notices, results of background work and progress notices share one store,
 * and the tests move a fake clock to see which of them holds it.
 */
import { hideLeftNotices, toast, toastResult, toastWhile, useToast } from '@/lib/toast';

beforeEach(() => jest.useFakeTimers());
const shown = () => useToast.getState().notice?.text;

// A notice lasts 2,800 ms. The first one's timer would end 800 ms after the second appears, so it
// must not take the second away.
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

// Results join only other results: the first one replaces the plain notice. They outlive
// hideLeftNotices, and one error makes the joined notice an error.
test('a result of background work is added to those that are showing, also on the next screen', () => {
  toast('No connection', 'err');
  toastResult('Knots: too large', 'err');
  jest.advanceTimersByTime(1_000);
  hideLeftNotices();
  toastResult('Sails: uploaded');
  expect(useToast.getState().notice).toEqual({
    text: 'Knots: too large\nSails: uploaded',
    kind: 'err',
  });
  // The joined results have ended by now, so the next one starts afresh, without their text or
  // their error kind.
  jest.advanceTimersByTime(2_800);
  toastResult('Tides: uploaded');
  expect(useToast.getState().notice).toEqual({ text: 'Tides: uploaded', kind: 'ok' });
});

test('a progress notice shows when the current notice has ended, for as long as the work takes', async () => {
  const ends: (() => void)[] = [];
  // The promise's function runs at once, so ends[0] belongs to the second video and ends[1] to the
  // third.
  const goOn = (text: string) => toastWhile(text, new Promise<void>((end) => ends.push(end)));
  toast('The first video failed', 'err');
  const second = goOn('Checking the second');
  const third = goOn('Checking the third');
  expect(shown()).toBe('The first video failed');
  jest.advanceTimersByTime(2_800);
  expect(shown()).toBe('Checking the third');
  // The newest unfinished work is shown. When it ends, the older one comes back, as it is still
  // running.
  ends[1]!();
  await third;
  expect(shown()).toBe('Checking the second');
  // Leaving the screen hides progress, unlike results, though the work goes on.
  hideLeftNotices();
  expect(shown()).toBeUndefined();
  ends[0]!();
  await second;
});
