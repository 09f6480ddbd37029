import { toast, useToast } from '@/lib/toast';

test('a notice replaces the one before it and stays its full time', () => {
  jest.useFakeTimers();
  const shown = () => useToast.getState().notice;
  toast('Saved');
  jest.advanceTimersByTime(2_000);
  toast('No connection', 'err');
  expect(shown()).toEqual({ text: 'No connection', kind: 'err' });
  jest.advanceTimersByTime(2_799);
  expect(shown()).not.toBeNull();
  jest.advanceTimersByTime(1);
  expect(shown()).toBeNull();
});
