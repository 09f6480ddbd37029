/*
 * Starts the app in a right-to-left layout although its language is English, and holds the reload
 * that should correct it. Until the reload fails, nothing may be drawn or started.
 */
import { act, screen, waitFor } from '@testing-library/react-native';
import { kvSet, readRows } from '@/lib/db';
import { serverForAll } from '../../local-server';
import { address, appStore, openApp } from '../whole-app';

jest.mock('@/platform/layout', () => ({
  nativeLayout: { isRTL: true, swapsLeftAndRight: true },
  setRightToLeft: jest.fn(),
}));

let mockFail = (_error: Error) => {};
/**
 * The promise stays open, as a reload under way would; calling mockFail rejects it.
 */
const mockReload = jest.fn(() => new Promise<void>((_done, fail) => (mockFail = fail)));
jest.mock('@/platform/reload', () => ({ reloadApp: () => mockReload() }));

const server = serverForAll();

test('a wrong layout direction reloads the app before anything starts; if that fails, the app opens as it is', async () => {
  kvSet('draft', 'kept');
  openApp(server);
  await waitFor(() => expect(mockReload).toHaveBeenCalled());
  // The pending write is already stored, so a reload wouldn't lose it.
  expect(await readRows('SELECT v FROM kv')).toEqual([{ v: '"kept"' }]);
  expect(appStore().useStore.getState().ready).toBe(false);
  expect(screen.toJSON()).toBeNull();

  act(() => mockFail(new Error('no reload')));
  await waitFor(() => expect(address()).toBe('/welcome'));
});
