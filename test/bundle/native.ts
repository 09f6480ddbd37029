/** The native modules, as far as the app needs them to start and to show its screens. */
import { randomUUID } from 'node:crypto';
import files from '../file-system';
import sqlite from '../sqlite';
import type { Clocks } from './clocks';
import type { Gallery } from './gallery';
import { SharedObject } from './shared-object';
import type { Sockets } from './sockets';
import type { Sound } from './sound';

type Module = Record<string | symbol, unknown>;

export type Platform = 'android' | 'ios';

/**
 * Both sets of modules draw on the same device, so a headless task started through an Expo module
 * can be finished through a React Native one.
 */
export interface Device {
  /** The secure store, with the session's token. */
  secrets: Map<string, string>;
  /** The folder of the databases. */
  databases: string;
  sound: Sound;
  gallery: Gallery;
  clocks: Clocks;
  sockets: Sockets;
  /** Copies data into objects of the app's engine: libraries accept no others as plain objects. */
  copy: <Data>(data: Data) => Data;
  /** Called with every error that the app didn't catch, or that has replaced a screen. */
  onError: (error: unknown) => void;
}

/** A module with these members. Any other member exists too, but does nothing. */
const moduleOf = (known: object = {}): Module =>
  new Proxy({ getConstants: () => ({}), ...known } as Module, {
    get(module, name) {
      // A module must not seem to have a then method: await would call it and wait forever for an
      // answer.
      if (name in module || typeof name === 'symbol' || name === 'then') return module[name];
      // Capitalised names are taken for classes. Like the functions below, the class is stored in
      // the module, so that a second lookup returns the same one.
      if (/^[A-Z]/.test(name)) return (module[name] = class extends SharedObject {});
      // The ending decides what a caller gets: an unknown loadAsync returns a promise of
      // undefined, an unknown load returns undefined directly.
      return (module[name] = name.endsWith('Async') ? async () => undefined : () => undefined);
    },
  });

/** Stands in for anything that the animation libraries ask of their native halves. */
const anything = (): object =>
  new Proxy(function () {} as Module & (() => void), {
    get(target, name) {
      // Set by the library.
      if (name in target && !(name in Function.prototype)) return target[name];
      if (name === Symbol.toPrimitive) return () => 1;
      if (name === 'getBlocking') return () => false;
      if (name === Symbol.iterator) return () => [].values();
      return typeof name === 'symbol' || name === 'then' ? undefined : anything();
    },
    apply: anything,
    construct: anything,
  });

/** Modules of developers' builds or of other apps. */
const MISSING = new Set(
  'DevMenu EXDevLauncher ExpoAppMetrics ExpoGo ExpoObserve KelvorLan'.split(' '),
);

/** Finds any module by its name. */
const modules = (known: Record<string, object>) => {
  const made: Record<string, Module> = {};
  // Each module is made at its first lookup and then kept, so what it has stored stays. Null is
  // the answer for a module that isn't installed; a name that is merely unknown gets a module that
  // does nothing.
  return (name: string) => (MISSING.has(name) ? null : (made[name] ??= moduleOf(known[name])));
};

/**
 * The same size as the screen in drawing.ts. The density is Android's base of 160 times the scale:
 * 160 × 3 = 480.
 */
const screen = { width: 360, height: 780, scale: 3, fontScale: 1, densityDpi: 480 };

function reactNativeModules({ copy, clocks, sockets, sound, gallery }: Device) {
  // The values are copied at each call, so a caller that changes its constants doesn't affect the
  // next one.
  const constants = (values: object) => ({ getConstants: () => copy(values) });
  const linking = { getInitialURL: async () => null };
  // Grants whatever is asked: ['a', 'b'] gives { a: 'granted', b: 'granted' }.
  const granted = async (asked: string[]) =>
    copy(Object.fromEntries(asked.map((permission) => [permission, 'granted'])));
  return modules({
    AppState: {
      ...constants({ initialAppState: 'active' }),
      getCurrentAppState: (tell: (state: object) => void) => tell({ app_state: 'active' }),
    },
    Compressor: gallery.compressor,
    DeviceInfo: constants({
      Dimensions: {
        window: screen,
        screen,
        windowPhysicalPixels: screen,
        screenPhysicalPixels: screen,
      },
    }),
    HeadlessJsTaskSupport: { notifyTaskFinished: (task: number) => clocks.finishTask(task) },
    I18nManager: constants({ isRTL: false, localeIdentifier: 'en' }),
    InCallManager: sound.call,
    IntentAndroid: linking,
    LinkingManager: linking,
    NativeDOMCxx: {
      getBoundingClientRect: () => [0, 0, 360, 56],
      // The last two numbers are the position on the page. They must agree with measureInWindow,
      // which puts views at 0, 100 too.
      measure: (_view: unknown, tell: (...sizes: number[]) => void) => tell(0, 0, 360, 56, 0, 100),
      measureInWindow: (_view: unknown, tell: (...sizes: number[]) => void) =>
        tell(0, 100, 360, 56),
    },
    NativeIdleCallbacksCxx: {
      // The plus turns Node's timer object into a number, which clearTimeout accepts as well. This
      // timer bypasses the clocks, so it fires even while they stand still.
      requestIdleCallback: (task: (idle: object) => void) =>
        +setTimeout(task, 1, { timeRemaining: () => 5, didTimeout: false }),
      cancelIdleCallback: clearTimeout,
    },
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now: () => performance.now() },
    PermissionsAndroid: { requestPermission: async () => 'granted' },
    PlatformConstants: constants({
      Version: 34,
      osVersion: '18',
      interfaceIdiom: 'phone',
      reactNativeVersion: {},
    }),
    RTKRNPermissions: {
      available: { includes: () => true },
      request: async () => 'granted',
      check: async () => 'granted',
      requestMultiplePermissions: granted,
      checkMultiplePermissions: granted,
    },
    WebRTCModule: {
      requestPermission: async () => true,
      enumerateDevices: (tell: (devices: unknown[]) => void) => tell([]),
      getUserMedia: (_wish: unknown, tell: (stream: string, tracks: unknown[]) => void) =>
        tell('stream', copy([{ id: 'track', kind: 'audio', enabled: true, remote: false }])),
    },
    WebSocketModule: {
      connect: sockets.connect.bind(sockets),
      send: sockets.send.bind(sockets),
      close: sockets.close.bind(sockets),
    },
  });
}

/** The response of a request over Node's `fetch`, filled in when it arrives. */
class NativeResponse extends SharedObject {
  /**
   * Undefined until the request's fetch succeeds; until then the status is 0, the address empty
   * and the list of headers empty.
   */
  answer?: Response;
  get _rawHeaders() {
    return [...(this.answer?.headers ?? [])];
  }
  get status() {
    return this.answer?.status ?? 0;
  }
  get url() {
    return this.answer?.url ?? '';
  }
  /**
   * As with any fetch response, the body can be read only once, whether as text or as bytes.
   */
  text() {
    return this.answer?.text();
  }
  arrayBuffer() {
    return this.answer?.arrayBuffer();
  }
  /** Not really streamed: the whole response has arrived. */
  async startStreaming() {
    // Without an answer this gives an empty array instead of failing.
    return new Uint8Array((await this.answer?.arrayBuffer()) ?? []);
  }
}

class NativeRequest extends SharedObject {
  /**
   * The caller creates the response and passes it in; start fills in this same object and returns
   * it.
   */
  constructor(private readonly response: NativeResponse) {
    super();
  }
  async start(url: string, { method, headers }: RequestInit, body: Uint8Array | null) {
    // Of the options only the method and the headers are passed on. A null body stays null, as
    // fetch refuses a GET request with a body. If fetch fails, the caller gets the rejection and
    // the response stays unfilled.
    this.response.answer = await fetch(url, { method, headers, body: body && Buffer.from(body) });
    return this.response;
  }
}

function expoModules({ secrets, databases, sound, gallery, clocks }: Device) {
  let conversation = 0;
  return modules({
    ExpoAudio: sound.audio,
    ExpoCrypto: { randomUUID },
    ExpoFetchModule: { NativeRequest, NativeResponse },
    ExpoLocalization: { getLocales: () => [{ languageCode: 'en', languageTag: 'en' }] },
    ExpoSecureStore: {
      getValueWithKeyAsync: async (key: string) => secrets.get(key) ?? null,
      // The value comes before the key here, the reverse of the map's own order.
      setValueWithKeyAsync: async (value: string, key: string) => void secrets.set(key, value),
      deleteValueWithKeyAsync: async (key: string) => void secrets.delete(key),
    },
    ExpoSQLite: { ...sqlite, defaultDatabaseDirectory: databases },
    ExpoImageManipulator: gallery.manipulator,
    ExpoVideoThumbnails: gallery.thumbnails,
    ExponentImagePicker: gallery.picker,
    ExpoUpdates: { manifest: undefined, manifestString: undefined },
    ExponentConstants: { manifest: '{"scheme":"kelvor"}', executionEnvironment: 'bare' },
    FileSystem: files,
    PhoneConversation: {
      begin() {
        // Calls don't nest: a second begin starts nothing while the task runs, and a single end
        // finishes it.
        if (!clocks.isRunning(conversation)) conversation = clocks.startTask();
      },
      end: () => clocks.finishTask(conversation),
    },
    PhoneTimers: {
      async goOnForAsync(ms: number) {
        // Each call has its own task, so overlapping calls don't cut each other short: the timers
        // run until the last one is finished. The promise resolves at once, not after this time.
        const task = clocks.startTask();
        setTimeout(() => clocks.finishTask(task), ms);
      },
    },
    PhoneStart: { hasResult: () => gallery.hasAnswered },
  });
}

/** What the native side puts into the app's global object before any of its code runs. */
export function nativeGlobals(device: Device, manager: object): object {
  // Made once and used for both ways of finding modules below, so both return the same objects
  // with the same state.
  const reactNativeModule = reactNativeModules(device);
  const expoModule = expoModules(device);
  const byName = (find: (name: string) => unknown) =>
    new Proxy({}, { get: (_, name) => (typeof name === 'string' ? find(name) : undefined) });
  return {
    RN$Bridgeless: true,
    __turboModuleProxy: reactNativeModule,
    nativeModuleProxy: byName(reactNativeModule),
    nativeFabricUIManager: manager,
    nativePerformanceNow: () => performance.now(),
    nativeLoggingHook() {},
    RN$handleException(error: Error) {
      // Messages logged with console.error arrive here under this name and aren't counted as
      // failures of the app.
      if (error.name !== 'console.error') device.onError(error);
      // Tells React Native that the error has been handled, so that it doesn't report it again
      // itself.
      return true;
    },
    __workletsModuleProxy: anything(),
    __reanimatedModuleProxy: anything(),
    expo: {
      EventEmitter: SharedObject,
      SharedObject,
      SharedRef: SharedObject,
      NativeModule: SharedObject,
      modules: byName(expoModule),
      uuidv4: randomUUID,
      getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
      installOnUIRuntime() {},
    },
  };
}
