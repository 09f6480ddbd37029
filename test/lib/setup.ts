Object.assign(globalThis, { WebSocket: require('ws').WebSocket }); // Node 20 has none
jest.mock('expo-crypto', () => ({ randomUUID: () => require('node:crypto').randomUUID() }));

// The device's files, pictures and secrets. They survive a restart of the app within a test file.
jest.mock('../../node_modules/expo-file-system/src/ExpoFileSystem', () =>
  require('../file-system'),
);
jest.mock('expo-image-manipulator', () => require('../pictures').imageManipulator);
jest.mock('expo-video-thumbnails', () => require('../pictures').videoThumbnails);
const mockSecrets = new Map<string, string>();
jest.mock('expo-secure-store', () => ({
  __esModule: true, // so that a test can replace one of them
  WHEN_UNLOCKED_THIS_DEVICE_ONLY: 0,
  getItemAsync: async (name: string) => mockSecrets.get(name) ?? null,
  setItemAsync: async (name: string, value: string) => void mockSecrets.set(name, value),
  deleteItemAsync: async (name: string) => void mockSecrets.delete(name),
}));

// No test phone gets push notifications, unless the test is about them.
jest.mock('@/platform/push', () => jest.requireActual('../../src/platform/push.ts'));

// Pending timers, such as the one that hides a notice, don't keep the tests running.
const startTimer = globalThis.setTimeout;
globalThis.setTimeout = ((...of: Parameters<typeof startTimer>) =>
  startTimer(...of).unref()) as typeof startTimer;
