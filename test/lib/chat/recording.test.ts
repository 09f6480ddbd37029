/*
 * Drives a voice recording with a fake microphone and fake timers. openMicrophone stays pending
 * until mockAllow resolves it, which stands for the user granting the permission. The listener
 * then learns of the state through show, of the finished note through take and of a cancelled
 * recording through end.
 */
import { AppState } from 'react-native';
import { takeMediaFocus } from '@/lib/media-focus';
import { beginRecording } from '@/ui/chat/composer/voice/recording';

const mockMicrophone = {
  start: jest.fn(async () => undefined),
  stop: jest.fn(async () => ({ uri: 'note', mime: 'audio/mp4' })),
  close: jest.fn(async () => undefined),
  sample: jest.fn(() => ({ elapsed: 2_000, decibels: -20 })),
};
/**
 * Jest lifts the mock below above the other code and lets its factory use outer variables only if
 * their names begin with "mock".
 */
let mockAllow: () => void;
jest.mock('@/platform/recorder', () => ({
  openMicrophone: () => new Promise((done) => (mockAllow = () => done(mockMicrophone))),
}));

const listener = { show: jest.fn(), take: jest.fn(() => true), end: jest.fn() };
const settle = () => jest.advanceTimersByTimeAsync(100);
const isHeld = () => listener.show.mock.lastCall?.[0].kind === 'held';

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  // clearAllMocks keeps return values, so the long elapsed time set in the last test would
  // otherwise reach its next case.
  mockMicrophone.sample.mockReturnValue({ elapsed: 2_000, decibels: -20 });
});

test('leaving the chat stops the microphone, keeps the note and lets other media play', async () => {
  const recording = beginRecording(listener);
  mockAllow();
  await settle();
  recording.rest();
  await settle();
  recording.rest(); // the user leaves again
  await settle();
  expect(isHeld()).toBe(true);
  expect(mockMicrophone.close).toHaveBeenCalled();
  expect(takeMediaFocus({ pause: jest.fn() })).toBe(true);
  expect(listener.take).not.toHaveBeenCalled();
  recording.finish();
  expect(listener.take).toHaveBeenCalledTimes(1);
});

test('leaving the chat while the permission is asked cancels the recording', async () => {
  const recording = beginRecording(listener);
  recording.rest();
  expect(listener.end).toHaveBeenCalled();
  // The permission comes after the end, so the microphone that opens late is closed without having
  // started.
  mockAllow();
  await settle();
  expect(mockMicrophone.start).not.toHaveBeenCalled();
  expect(mockMicrophone.close).toHaveBeenCalled();
});

test.each([
  ['active', 1],
  ['background', 0],
] as const)('at its longest, with the app %s, it is sent %i times', async (state, times) => {
  // The state has to be set before the time runs out: an active app hands the note over once, one
  // in the background holds it.
  AppState.currentState = state;
  beginRecording(listener);
  mockAllow();
  mockMicrophone.sample.mockReturnValue({ elapsed: 600_100, decibels: -20 });
  await settle();
  await settle();
  expect(listener.take).toHaveBeenCalledTimes(times);
  expect(isHeld()).toBe(times === 0);
});
