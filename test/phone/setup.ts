import fs from 'node:fs';
import path from 'node:path';
import '../lib/setup';

// Native classes that the preset does not know: an empty one stands in for each.
jest.mock('expo-modules-core', () => {
  const core = jest.requireActual('expo-modules-core');
  const get = (module: Record<string | symbol, unknown>, key: string | symbol) =>
    module[key] ?? (/^[A-Z]/.test(String(key)) ? (module[key] = class {}) : undefined);
  return {
    ...core,
    requireNativeModule: (name: string) =>
      new Proxy(core.requireOptionalNativeModule(name) ?? {}, { get }),
  };
});
jest.mock('expo-localization', () => ({
  getLocales: () => [{ languageCode: 'en', languageTag: 'en' }],
}));
jest.mock('react-native-keyboard-controller', () =>
  require('react-native-keyboard-controller/jest'),
);
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('@cloudflare/realtimekit-react-native', () => ({ useRealtimeKitClient: () => [] }));
jest.mock('react-native-worklets', () => require('react-native-worklets/src/mock'));

// The icons come as ES modules, which don't run here; each has a twin that does.
const twins = path.resolve('node_modules/lucide-react-native/dist/cjs/icons');
const kitIcons = fs.readFileSync('src/ui/kit/look/icons.tsx', 'utf8');
for (const [icon, name] of kitIcons.matchAll(/lucide-react-native\/icons\/([\w-]+)/g)) {
  jest.doMock(icon, () => require(path.join(twins, `${name}.js`)));
}

// Text outside <Text> crashes a phone, but neither this renderer nor the page.
// This hook must come before the library's own.
type Drawn = string | { type?: string; children?: Drawn[] | null } | Drawn[] | null;
const loose = (node: Drawn, inText = false): string[] => {
  if (typeof node === 'string') return inText ? [] : [node];
  if (!node) return [];
  if (Array.isArray(node)) return node.flatMap((child) => loose(child));
  return (node.children ?? []).flatMap((child) => loose(child, node.type === 'Text'));
};
afterEach(() => {
  if (!native.screen.isDetached) expect(loose(native.screen.toJSON() as Drawn)).toEqual([]);
});

// Timeouts pass in steps, so that a standstill counts as one step only: while a busy machine
// compiles code, perhaps for a minute, nothing else runs.
const STEPS = 20;
const clock = globalThis.setTimeout;
globalThis.setTimeout = ((end: () => void, ms = 0) => {
  let left = STEPS;
  const timer = clock(() => {
    left -= 1;
    if (left > 0) timer.refresh();
    else end();
  }, ms / STEPS);
  return timer;
}) as typeof setTimeout;
const native: typeof import('@testing-library/react-native') = require('@testing-library/react-native');
globalThis.setTimeout = clock;

// Screens change whenever the server answers, and tests poll for the result. So changes outside of
// act() are no fault.
beforeEach(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false }));

// Nothing has a height here, so a timeline can't find its place, and the list's library warns of
// that.
const { warn } = console;
console.warn = (...said: unknown[]) => {
  if (!String(said[0]).includes('bootstrap initial scroll aborted')) warn(...said);
};

// Only a wait that fails takes this long.
native.configure({ asyncUtilTimeout: 60_000 });

// A phone as most are, with its text at the usual size.
const { Dimensions } = require('react-native') as typeof import('react-native');
const phone = { width: 390, height: 844, scale: 3, fontScale: 1 };
Dimensions.set({ window: phone, screen: phone });
