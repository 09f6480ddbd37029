import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { DatabaseSync, type StatementSyncInstance } from '@photostructure/sqlite';
import type { AppStateStatus } from 'react-native';
import type { LocalServer } from '../../../../server';
import { Browser } from './browser';
import type { Clockwork } from './clockwork';
import { Network } from './network';

const DATABASE = 'pondo.db';
const PAGE = 4096;

type Work = (...args: unknown[]) => unknown;
type Native = { [name: string]: Work };
interface Handle {
  db?: InstanceType<typeof DatabaseSync>;
}
type Look = (next: AppStateStatus) => void;

/** Loads the app with an empty memory, as a start does. */
const load = () => ({
  ...(require('@/lib/store') as typeof import('@/lib/store')),
  db: require('@/lib/db') as typeof import('@/lib/db'),
  getToken: (require('@/lib/api') as typeof import('@/lib/api')).getToken,
});

export type App = ReturnType<typeof load>;

/** One running app; a browser may have several. */
class Tab {
  app!: App;
  /** Whether the user looks at it. */
  isSeen = true;
  readonly listeners = new Set<Look>();
  #appState!: { currentState: AppStateStatus };

  /** Call it before the app is loaded. */
  openEyes() {
    const reactNative = require('react-native') as typeof import('react-native');
    const { AppState } = reactNative;
    // React Native looks it up at each use, and would give that of the tab that was loaded last.
    Object.defineProperty(reactNative, 'AppState', { value: AppState });
    this.#appState = AppState;
    AppState.currentState = 'active';
    AppState.addEventListener = (_event, listener) => {
      this.listeners.add(listener as Look);
      return { remove: () => this.listeners.delete(listener as Look) } as never;
    };
  }

  goes(next: AppStateStatus) {
    this.#appState.currentState = next;
    this.isSeen = next === 'active';
    for (const listener of this.listeners) listener(next);
  }
}

/**
 * A phone whose app can be killed between any two steps, and started again on what the disk holds.
 * Or a browser, where the app may be open in several tabs.
 */
export class Phone {
  tabs: Tab[] = [];
  readonly #browser?: Browser;
  readonly network: Network;
  readonly secrets = new Map<string, string>();
  readonly #folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-model-'));
  /** Counts kills. Each start has a database folder of its own. */
  #deaths = 0;
  readonly #databases = new Map<Handle, object | undefined>();
  #pictures = 0;
  /** No room for anything new: neither rows nor copies of files. */
  isFull = false;
  /** Some data may still be in memory alone, because the disk was full. */
  wasFull = false;

  constructor(
    private readonly world: Clockwork,
    private readonly server: LocalServer,
    /** Reloads a tab of the browser; undefined for a phone. */
    reload?: (tab: object) => void,
  ) {
    this.network = new Network(world, server, () => this.app!.getToken());
    if (reload) this.#browser = new Browser(world, reload, (tab) => this.#isOpenBeside(tab));
  }

  get isBrowser(): boolean {
    return !!this.#browser;
  }

  /** The tab that the user looks at. */
  get tab(): Tab | undefined {
    return this.tabs.at(-1);
  }

  get app(): App | undefined {
    return this.tab?.app;
  }

  get isSeen(): boolean {
    return !!this.tab?.isSeen;
  }

  /** Loads the app, in a browser as a new tab in front. The caller starts it. */
  open(): App {
    const tab = new Tab();
    this.tab?.goes('background');
    this.world.as(tab, () => this.#load(tab));
    this.tabs.push(tab);
    return tab.app;
  }

  #load(tab: Tab) {
    this.world.rule();
    this.network.rule();
    process.env.KELVOR_TEST_DATABASES = this.#disk;
    process.env.KELVOR_TEST_FILES = this.#folder;
    jest.resetModules();
    jest.doMock('@/platform/push', () => jest.requireActual('../../../../src/platform/push.ts'));
    jest.doMock('expo-secure-store', () => this.#secureStore());
    this.#browser?.rule();
    const ending = this.#browser ? 'ts' : 'native.ts';
    for (const name of ['sqlite-tabs', 'tab-claims', 'tab-news']) {
      jest.doMock(`@/platform/${name}`, () =>
        jest.requireActual(`../../../../src/platform/${name}.${ending}`),
      );
    }
    this.#slowDown();
    (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = this.server.api;
    tab.openEyes();
    tab.app = load();
  }

  /** Does something as the user, in the tab in front. */
  does<Result>(work: () => Result): Result {
    return this.world.as(this.tab, work);
  }

  /** The user leaves the app or comes back. */
  goes(next: AppStateStatus) {
    this.does(() => this.tab!.goes(next));
  }

  /** The user looks at another tab. */
  turn() {
    this.goes('background');
    this.tabs.unshift(this.tabs.pop()!);
    this.goes('active');
  }

  /** Closes a tab, whatever it is doing. */
  async close(tab: Tab) {
    this.tabs = this.tabs.filter((other) => other !== tab);
    this.world.forget(tab);
    await this.network.die(() => this.world.chance() < 0.5, tab);
    this.world.forget(tab);
    for (const [handle, owner] of this.#databases) if (owner === tab) this.#shut(handle);
    this.#browser!.leave(tab);
  }

  #isOpenBeside(tab: object | undefined): boolean {
    return [...this.#databases].some(([{ db }, owner]) => !!db?.isOpen && owner !== tab);
  }

  #shut(handle: Handle) {
    this.#databases.delete(handle);
    if (!handle.db?.isOpen) return;
    if (handle.db.isTransaction) handle.db.exec('ROLLBACK'); // or it would lock the others out
    handle.db.close();
  }

  /** Ends the app as the system does, whatever it is doing. */
  async kill() {
    const { tabs } = this;
    this.world.forget();
    this.tabs = [];
    await this.network.die(() => this.world.chance() < 0.5);
    this.network.delays = [];
    this.world.forget();
    for (const tab of tabs) this.#browser?.leave(tab);
    this.world.forget();
    this.#leaveDisk();
  }

  get #disk(): string {
    return path.join(this.#folder, `${this.#deaths}`);
  }

  /** Copies the database for the next start as it is now, perhaps in the middle of a write. */
  #leaveDisk() {
    const before = this.#disk;
    this.#deaths += 1;
    fs.mkdirSync(this.#disk);
    for (const name of [DATABASE, `${DATABASE}-wal`]) {
      const file = path.join(before, name);
      if (fs.existsSync(file)) fs.copyFileSync(file, path.join(this.#disk, name));
    }
    for (const handle of this.#databases.keys()) this.#shut(handle);
  }

  /** The unsent messages that can be read from the disk, found by the table or by its index. */
  unsentIds(): string[] {
    const places = ['NOT INDEXED', 'ORDER BY id'].flatMap((way) =>
      this.rows<{ place: number }>(`SELECT rowid AS place FROM outbox ${way}`),
    );
    const found = places.flatMap(({ place }) =>
      this.rows<{ id: string }>(`SELECT * FROM outbox WHERE rowid = ${place}`),
    );
    return found.map(({ id }) => id);
  }

  /** Makes a page of the stored database unreadable, but not the first, which knows the others. */
  damage(chance: () => number) {
    const file = path.join(this.#disk, DATABASE);
    if (!fs.existsSync(file)) return;
    const database = new DatabaseSync(file);
    try {
      database.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    } finally {
      database.close();
    }
    const bytes = fs.readFileSync(file);
    const page = 1 + Math.floor(chance() * (bytes.length / PAGE - 1));
    fs.writeFileSync(file, bytes.fill(0xaa, page * PAGE, (page + 1) * PAGE));
  }

  throwAway() {
    fs.rmSync(this.#folder, { recursive: true, force: true });
  }

  /** Reads the disk, whatever the app has in memory. Returns nothing if it can't be read. */
  rows<Row = Record<string, unknown>>(query: string): Row[] {
    const file = path.join(this.#disk, DATABASE);
    if (!fs.existsSync(file)) return [];
    const database = new DatabaseSync(file, { readOnly: true });
    try {
      return database.prepare(query).all() as Row[];
    } catch (error) {
      if (/malformed|no such table/.test(String(error))) return [];
      throw error;
    } finally {
      database.close();
    }
  }

  /** The rows of a kept map, as text. */
  kept(map: string): string {
    const rows = this.rows<{ k: string; v: string }>(`SELECT k, v FROM kv WHERE k LIKE '${map}:%'`);
    return rows.map(({ k, v }) => `${k} ${v}`).join('\n');
  }

  /** Whether the device has nothing left to write. */
  get isResting(): boolean {
    const lanes = ['database', 'files', 'secrets', 'locks', 'channel kelvor-storage'];
    return lanes.every((lane) => this.world.isIdle(lane));
  }

  /** Files of unsent messages. */
  keptFiles(): string[] {
    return ['outgoing-video-v1', 'outgoing-file-v1'].flatMap((name) => {
      const kept = path.join(this.#folder, 'documents', name);
      return fs.existsSync(kept) ? fs.readdirSync(kept) : [];
    });
  }

  /** A picture as the device's picker hands it over. */
  picture(): string {
    this.#pictures += 1;
    const file = path.join(this.#folder, 'cache', `picked-${this.#pictures}.jpg`);
    fs.writeFileSync(file, '4000x3000');
    return pathToFileURL(file).href;
  }

  #secureStore() {
    const { secrets } = this;
    const later = <Result>(work: () => Result) => this.world.later('secrets', work);
    return {
      WHEN_UNLOCKED_THIS_DEVICE_ONLY: 0,
      getItemAsync: (name: string) => later(() => secrets.get(name) ?? null),
      setItemAsync: (name: string, value: string) => later(() => void secrets.set(name, value)),
      deleteItemAsync: (name: string) => later(() => void secrets.delete(name)),
    };
  }

  /** Moves the work of database and files into the clockwork: on a phone it runs beside the app. */
  #slowDown() {
    const { world } = this;
    const databases = this.#databases;
    const isOpenBeside = (tab: object | undefined) => this.#isOpenBeside(tab);
    const checkRoom = () => {
      if (this.isFull) throw new Error('database or disk is full');
    };
    const writes = (statement: object) =>
      (statement as { prepared: StatementSyncInstance }).prepared.columns().length === 0;
    const sqlite = require('../../../sqlite').default as Record<string, { prototype: Native }>;
    for (const { prototype } of [sqlite.NativeDatabase!, sqlite.NativeStatement!]) {
      for (const name of Object.getOwnPropertyNames(prototype)) {
        const work = prototype[name]!;
        if (!name.endsWith('Async')) continue;
        prototype[name] = function (this: Native, ...args: unknown[]) {
          return world.later('database', () => {
            if (name === 'initAsync') {
              if (isOpenBeside(world.owner)) throw new Error('open in another tab');
              databases.set(this as Handle, world.owner);
            }
            if (name === 'runAsync' && writes(this)) checkRoom();
            return work.apply(this, args);
          });
        };
      }
    }
    const native = require('../../../sqlite').default as Native;
    const remove = native.deleteDatabaseAsync!;
    native.deleteDatabaseAsync = (...args) => {
      this.isFull = false; // a new file fits where the old one was
      return world.later('database', () => remove(...args));
    };
    const { FileSystemFile } = require('../../../file-system').default as {
      FileSystemFile: { prototype: Native };
    };
    const { copy } = Object.getPrototypeOf(FileSystemFile.prototype) as Native;
    FileSystemFile.prototype.copy = function (this: Native, ...args: unknown[]) {
      return world.later('files', () => {
        checkRoom();
        return copy!.apply(this, args);
      });
    };
  }
}
