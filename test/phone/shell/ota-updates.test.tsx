/*
 * Checks when the app asks to reopen for a downloaded update. The component is rendered alone, and
 * updates reach it through a mocked store that the test fills. A recording holds the question
 * back, and also a reopening that was already agreed to.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { ExpoRoot } from 'expo-router';
import { getMockContext } from 'expo-router/build/testing-library/mock-config';
import { AppState } from 'react-native';
import type { StoreApi } from 'zustand';
import { flushWrites, kvSet } from '@/lib/db';
import { setPrefs } from '@/lib/prefs';
import { holdOtaRecording } from '@/lib/shell/script-updates';
import type { DownloadedUpdate } from '@/platform/updates';
import { OtaUpdates } from '@/ui/shell/OtaUpdates';

const mockReopen = jest.fn(async () => undefined);
jest.mock('@/platform/updates', () => ({
  updateChannel: 'android-play',
  downloadUpdate: async () => undefined,
  useDownloadedUpdate: require('zustand').create(() => ({})),
  reopenWithUpdate: () => mockReopen(),
}));
/**
 * The same store that the component reads, as the mocked module is loaded only once.
 */
const waiting = require('@/platform/updates').useDownloadedUpdate as StoreApi<DownloadedUpdate>;

AppState.currentState = 'active';

const arrives = (update: DownloadedUpdate) => act(() => waiting.setState(update));
/**
 * Begins a recording and returns the function that ends it. It is handed out through a variable
 * because act doesn't pass on what its callback returns synchronously.
 */
const record = () => {
  let release = () => {};
  act(() => {
    release = holdOtaRecording();
  });
  return release;
};
const asks = () => screen.queryByText('Update ready') !== null;

test('a critical update asks to reopen the app, but never interrupts a recording', async () => {
  // The checks below look for the dialog right after a press, without waiting for it to move.
  setPrefs({ reduceMotion: true });
  render(<ExpoRoot context={getMockContext({ index: OtaUpdates })} location="/" />);
  arrives({ id: 'one', isCritical: false });
  expect(asks()).toBe(false);

  let release = record();
  arrives({ id: 'two', isCritical: true });
  expect(asks()).toBe(false);
  act(release);
  expect(asks()).toBe(true);
  fireEvent.press(screen.getByText('Later'));
  expect(asks()).toBe(false);

  // “Later” postpones only that update. Here a recording begins while the last settings are being
  // written.
  arrives({ id: 'three', isCritical: true });
  // Leaves a write pending, so that Reopen has something to wait for.
  kvSet('draft', 'kept');
  fireEvent.press(await screen.findByText('Reopen'));
  // The recording begins after the press but before the write is done, so it has to be checked for
  // again after the wait.
  release = record();
  await act(flushWrites);
  expect(mockReopen).not.toHaveBeenCalled();

  act(release);
  // The earlier press isn't carried out late: the user is asked anew, and only this press reopens
  // the app.
  fireEvent.press(await screen.findByText('Reopen'));
  await waitFor(() => expect(mockReopen).toHaveBeenCalledTimes(1));
});
