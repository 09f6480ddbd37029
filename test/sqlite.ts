/** The native half of expo-sqlite over real SQLite; its TypeScript half runs as on a phone. */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { DatabaseSync, type StatementSyncInstance } from '@photostructure/sqlite';

type Database = InstanceType<typeof DatabaseSync>;

class NativeDatabase {
  /**
   * Set by initSync, which has to run before any other method.
   */
  db!: Database;
  constructor(public databasePath: string) {}
  initSync() {
    this.db = new DatabaseSync(this.databasePath);
  }
  closeSync() {
    this.db.close();
  }
  execSync(sql: string) {
    this.db.exec(sql);
  }
  isInTransactionSync() {
    return this.db.isTransaction;
  }
  prepareSync(statement: NativeStatement, sql: string) {
    statement.prepared = this.db.prepare(sql);
    // Rows come as plain arrays in column order, and getColumnNamesSync supplies the names
    // separately.
    statement.prepared.setReturnArrays(true);
  }
}

class NativeStatement {
  prepared!: StatementSyncInstance;
  rows?: IterableIterator<unknown[]>;
  runSync(_database: unknown, values: object, blobs: object, inOrder: boolean) {
    // Values and blobs arrive apart. Number-like keys are listed in rising order, so 0 and 2 from
    // one and 1 from the other fall into place as positional arguments. Named parameters go in as
    // one object.
    const all = { ...values, ...blobs };
    const args = inOrder ? Object.values(all) : [all];
    // Ends the rows of an earlier run, since a statement can be run again.
    this.finalizeSync();
    // A statement with columns yields rows. They are read lazily, and the first is taken here, so
    // getAllSync later returns only the rest.
    if (this.prepared.columns().length) {
      this.rows = this.prepared.iterate(...args) as unknown as IterableIterator<unknown[]>;
      return { lastInsertRowId: 0, changes: 0, firstRowValues: this.stepSync() ?? [] };
    }
    const done = this.prepared.run(...args);
    return {
      lastInsertRowId: Number(done.lastInsertRowid),
      changes: done.changes,
      firstRowValues: [],
    };
  }
  stepSync() {
    // Gives null before a run, after the last row and for statements without rows.
    const row = this.rows?.next();
    return row && !row.done ? row.value : null;
  }
  getAllSync() {
    return [...(this.rows ?? [])];
  }
  getColumnNamesSync() {
    return this.prepared.columns().map((column) => column.name);
  }
  finalizeSync() {
    // Closes the open iterator but keeps the prepared statement.
    this.rows?.return?.();
    this.rows = undefined;
  }
}

// expo-sqlite calls the asynchronous twins; on a phone they run on another thread.
type Methods = Record<string, (...args: unknown[]) => unknown>;
for (const prototype of [NativeDatabase.prototype, NativeStatement.prototype]) {
  const methods = prototype as unknown as Methods;
  // Methods of a class are not enumerable, so a for-in loop would miss them. "runSync" loses its
  // last four letters and gains a twin "runAsync".
  for (const name of Object.getOwnPropertyNames(prototype)) {
    if (!name.endsWith('Sync')) continue;
    // Being async, the twin turns an error thrown by SQLite into a rejected promise.
    methods[name.slice(0, -4) + 'Async'] = async function (this: Methods, ...args: unknown[]) {
      return this[name]!(...args);
    };
  }
}

export default {
  NativeDatabase,
  NativeStatement,
  bundledExtensions: {},
  defaultDatabaseDirectory:
    process.env.KELVOR_TEST_DATABASES ?? fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-')),
  ensureDatabasePathExistsAsync: async (file: string) =>
    void fs.mkdirSync(path.dirname(file), { recursive: true }),
  // SQLite may keep two side files next to the database, and leftovers must not meet a new one of
  // the same name. Files that don't exist are ignored.
  deleteDatabaseAsync: async (file: string) =>
    ['', '-wal', '-shm'].forEach((end) => fs.rmSync(file + end, { force: true })),
};

// There are no developer tools here.
export const registerDatabaseForDevToolsAsync = async () => undefined;
export const unregisterDatabaseForDevToolsAsync = async () => undefined;
