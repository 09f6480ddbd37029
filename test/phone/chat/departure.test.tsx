/*
 * Checks on a fake clock how long useDeparture stays true: three seconds from the start, all the
 * while offline, and three seconds after the connection returns.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useStore } from '@/lib/store';
import { useDeparture } from '@/ui/chat/use-departure';

jest.useFakeTimers();
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

test('unsent messages count as being sent right after the start, offline, and shortly after that', () => {
  const opened = renderHook(useDeparture).result;
  const goes = (online: boolean) => act(() => useStore.setState({ online }));
  expect(opened.current).toBe(true);
  pass(3_000);
  expect(opened.current).toBe(false);
  // A chat that is opened later shows failed messages at once.
  expect(renderHook(useDeparture).result.current).toBe(false);
  goes(false);
  // Ten seconds outlast the three-second limit, which shows that it does not run while offline.
  pass(10_000);
  expect(opened.current).toBe(true);
  goes(true);
  pass(2_900);
  expect(opened.current).toBe(true);
  pass(100);
  expect(opened.current).toBe(false);
});
