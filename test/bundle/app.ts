import fs from 'node:fs';
import { SourceMap, type SourceMapping } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { en } from '../../src/i18n/texts/en';
import { Clocks } from './clocks';
import { Drawing, textsIn } from './drawing';
import { startEngine } from './engine';
import { Gallery } from './gallery';
import { nativeGlobals, type Platform } from './native';
import { Sockets } from './sockets';
import { Sound } from './sound';

/** The code that a phone runs, with its source map. */
export class Bundle {
  readonly code: string;
  /** The modules' numbers by file. */
  readonly modules = new Map<string, number>();
  readonly #map: SourceMap;

  constructor(
    folder: string,
    readonly platform: Platform,
  ) {
    const scripts = path.join(folder, '_expo/static/js', platform);
    const file = fs.readdirSync(scripts).find((name) => name.endsWith('.js'))!;
    const read = (name: string) => fs.readFileSync(path.join(scripts, name), 'utf8');
    this.code = read(file);
    this.#map = new SourceMap(JSON.parse(read(`${file}.map`)));
    for (const [index, line] of this.code.split('\n').entries()) {
      const id = /^\},(\d+),\[/.exec(line)?.[1];
      if (id) this.modules.set(this.#place(index, 0).file, Number(id));
    }
  }

  #place(line: number, column: number) {
    const found = this.#map.findEntry(line, column) as Partial<SourceMapping>;
    return { file: found.originalSource ?? '', line: (found.originalLine ?? 0) + 1 };
  }

  /** The error's stack, with its places in the source. */
  describe(error: unknown): string {
    const stack = String((error as Error | undefined)?.stack ?? error);
    return stack.replace(/app\.js:(\d+):(\d+)/g, (_, line, column) => {
      const place = this.#place(line - 1, column - 1);
      return `${place.file}:${place.line}`;
    });
  }
}

const QUIET_MS = 250;
/** Long enough for a window to open or close, even if it waits for another one to close. */
const WINDOW_MS = 800;

/** The app as phones run it: the built code in an engine like theirs, on a mocked native side. */
export class PhoneApp {
  readonly sound: Sound;
  readonly sockets: Sockets;
  /** The faults since `takeFaults` was last called. */
  #faults = new Set<string>();
  readonly #clocks: Clocks;
  readonly #engine;
  readonly #drawing: Drawing;
  /** The modules that the native side may call, by name. */
  readonly #callable: Record<string, () => any> = {};

  constructor(
    readonly bundle: Bundle,
    private readonly api: string,
    private readonly token?: string,
    readonly gallery = new Gallery(),
    private readonly databases = fs.mkdtempSync(path.join(tmpdir(), 'kelvor-')),
  ) {
    this.#clocks = new Clocks(bundle.platform === 'android', (task, key) =>
      this.#callable.AppRegistry!().startHeadlessTask(task, key, {}),
    );
    this.#engine = startEngine(this.#clocks, (error) => this.#fail(error));
    this.#drawing = new Drawing(bundle.platform, this.#engine.copy, (fault) =>
      this.#faults.add(fault),
    );
    this.sound = new Sound(bundle.platform);
    this.sockets = new Sockets((...event) => this.#emit(...event));
    const { phone, run, copy } = this.#engine;
    const device = {
      secrets: new Map(token ? [['pondo_token', token]] : []),
      databases,
      sound: this.sound,
      gallery,
      clocks: this.#clocks,
      sockets: this.sockets,
      copy,
      onError: (error: unknown) => this.#fail(error),
    };
    Object.assign(phone, nativeGlobals(device, this.#drawing.manager), {
      RN$registerCallableModule: (name: string, find: () => any) => (this.#callable[name] = find),
    });
    run(bundle.code.replace('http://${machine}:8090/api', api), 'app.js');
    phone.RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {} }, 1);
  }

  /** Sends React Native an event. */
  #emit(event: string, payload: object) {
    this.#callable.RCTDeviceEventEmitter!().emit(event, this.#engine.copy(payload));
  }

  #fail(error: unknown) {
    this.#faults.add(this.bundle.describe(error));
  }

  get texts() {
    return textsIn(this.#drawing.views);
  }

  /** A module of the app, by its file. */
  load(file: string): any {
    return this.#engine.phone.__r(this.bundle.modules.get(file));
  }

  /** Runs a hook of the app in an empty component, and returns its result. */
  async use<Answer>(hook: () => Answer): Promise<Answer> {
    const { AppRegistry } = this.load('/node_modules/react-native/index.js');
    return new Promise((resolve) => {
      AppRegistry.registerComponent('hook', () => () => {
        resolve(hook());
        return null;
      });
      AppRegistry.runApplication('hook', { rootTag: 11, initialProps: {} });
    });
  }

  /** Loads all modules, even those that load only when they are needed. */
  loadAll() {
    for (const file of this.bundle.modules.keys()) if (file.startsWith('/src/')) this.load(file);
  }

  /** Waits until nothing has changed on the screen for a while. */
  async settle() {
    const end = performance.now() + 20_000;
    const isChanging = () =>
      !this.texts.length || performance.now() < this.#drawing.changedAt + QUIET_MS;
    while (isChanging() && performance.now() < end) await wait(50);
    if (!this.texts.length) this.#faults.add('Nothing is drawn.');
    if (this.texts.includes(en['chats.waitingForConnectionChats'])) {
      this.#faults.add('No answer of the server is understood.');
    }
  }

  /** Opens a screen and goes back. */
  async visit(address: string) {
    const { router } = this.load('/src/lib/navigation.ts');
    router.push(address);
    await wait(100);
    await this.settle();
    await this.#openWindows();
    router.back();
    await this.settle();
  }

  /** Opens the screen's menu, then its first entry, and closes both in quick succession. */
  async #openWindows() {
    if (!this.#drawing.press('More options')) return;
    await wait(WINDOW_MS);
    this.#drawing.press();
    await wait(WINDOW_MS);
    for (let left = 3; left && this.#drawing.closeWindow(); left--) await wait(WINDOW_MS);
  }

  /** Shows a dialog, and another one as soon as the first is answered. */
  async askTwice() {
    const { showDialog } = this.load('/src/ui/kit/windows/Dialog.tsx');
    void showDialog('First').then(() => showDialog('Second'));
    for (let dialog = 0; dialog < 2; dialog++) {
      await wait(WINDOW_MS);
      this.#drawing.press();
    }
    await wait(WINDOW_MS);
  }

  /** Puts another app in front, or locks the phone. */
  leave() {
    this.#emit('appStateDidChange', { app_state: 'background' });
    this.#clocks.comeToFront(false);
  }

  /** Ends all background work, as some phones do. */
  standStill() {
    this.#clocks.finishTasks();
  }

  /** Returns to the app, which hears of it before its timers go on with the next frame. */
  comeBack() {
    this.#emit('appStateDidChange', { app_state: 'active' });
    this.#clocks.comeToFront(true);
  }

  stop() {
    this.#engine.stop();
  }

  /** Starts the app again, as after the system has closed it. */
  restart(): PhoneApp {
    this.stop();
    return new PhoneApp(this.bundle, this.api, this.token, this.gallery, this.databases);
  }

  takeFaults(): string[] {
    const faults = [...this.#faults];
    this.#faults.clear();
    return faults;
  }
}
