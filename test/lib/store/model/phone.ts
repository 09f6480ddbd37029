import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { DatabaseSync, type StatementSyncInstance } from '@photostructure/sqlite';
import type { AppStateStatus } from 'react-native';
import type { LocalServer } from '../../../../server';
import type { Clockwork } from './clockwork';
import { Network } from './network';

const DATABASE = 'pondo.db';
const PAGE = 4096;

type Work = (...args: unknown[]) => unknown;
type Native = { [name: string]: Work };
interface Handle {
  db?: { isOpen: boolean; close(): void };
}

/** Loads the app as a start does: nothing of an earlier one is in its memory. */
const load = () => ({
  ...(require('@/lib/store') as typeof import('@/lib/store')),
  db: require('@/lib/db') as typeof import('@/lib/db'),
  getToken: (require('@/lib/api') as typeof import('@/lib/api')).getToken,
});

export type App = ReturnType<typeof load>;

/** A phone whose app can be killed between any two things it does, and started again on what the disk holds. */
export class Phone {
  app?: App;
  readonly network: Network;
  readonly secrets = new Map<string, string>();
  readonly #folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-model-'));
  /** How often the app was killed. Each life has a database folder of its own. */
  #deaths = 0;
  readonly #databases = new Set<Handle>();
  /** Whether the user looks at the app. */
  isSeen = true;
  #listeners = new Set<(next: AppStateStatus) => void>();
  #pictures = 0;
  /** No room for anything new: neither rows nor copies of files. */
  isFull = false;
  /** What was written meanwhile may still be in memory alone. */
  wasFull = false;

  constructor(
    private readonly world: Clockwork,
    private readonly server: LocalServer,
  ) {
    this.network = new Network(world, server, () => this.app!.getToken());
  }

  /** The app is loaded; whoever starts it decides whether the user signs in or comes back. */
  open(): App {
    this.world.rule();
    this.network.rule();
    process.env.KELVOR_TEST_DATABASES = this.#disk;
    process.env.KELVOR_TEST_FILES = this.#folder;
    jest.resetModules();
    jest.doMock('@/platform/push', () => jest.requireActual('../../../../src/platform/push.ts'));
    jest.doMock('expo-secure-store', () => this.#secureStore());
    this.#slowDown();
    (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = this.server.api;
    const { AppState } = require('react-native') as typeof import('react-native');
    const listeners = new Set<(next: AppStateStatus) => void>();
    this.#listeners = listeners;
    AppState.currentState = 'active';
    this.isSeen = true;
    AppState.addEventListener = (_event, listener) => {
      const heard = listener as (next: AppStateStatus) => void;
      listeners.add(heard);
      return { remove: () => listeners.delete(heard) } as never;
    };
    this.app = load();
    return this.app;
  }

  /** The user leaves the app or comes back. */
  goes(next: AppStateStatus) {
    const { AppState } = require('react-native') as typeof import('react-native');
    AppState.currentState = next;
    this.isSeen = next === 'active';
    for (const listener of this.#listeners) listener(next);
  }

  /** The system ends the app, whatever it is doing. */
  async kill() {
    this.world.forget();
    this.app = undefined;
    await this.network.die(() => this.world.chance() < 0.5);
    this.world.forget();
    this.#leaveDisk();
  }

  get #disk(): string {
    return path.join(this.#folder, `${this.#deaths}`);
  }

  /** The next start finds the database as it lies there now, in the middle of whatever was being written. */
  #leaveDisk() {
    const before = this.#disk;
    this.#deaths += 1;
    fs.mkdirSync(this.#disk);
    for (const name of [DATABASE, `${DATABASE}-wal`]) {
      const file = path.join(before, name);
      if (fs.existsSync(file)) fs.copyFileSync(file, path.join(this.#disk, name));
    }
    for (const { db } of this.#databases) if (db?.isOpen) db.close();
    this.#databases.clear();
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

  /** One page of the stored database can't be read any more. Never the first, which knows where all others are. */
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

  /** What the disk holds, whatever the app has in memory; nothing where that can't be read. */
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

  /** Whether the device has nothing left to write. */
  get isResting(): boolean {
    return ['database', 'files', 'secrets'].every((lane) => this.world.isIdle(lane));
  }

  /** Files kept for messages on their way. */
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

  /** On a phone, the database and the files work beside the app. */
  #slowDown() {
    const { world } = this;
    const databases = this.#databases;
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
          if (name === 'initAsync') databases.add(this as Handle);
          return world.later('database', () => {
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
