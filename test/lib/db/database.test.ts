import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type * as Database from '@/lib/db';
import { databaseCases } from '../../database-cases';

/** A fresh start of the app's storage on the files that an earlier start left. */
function start(folder: string): typeof Database {
  process.env.KELVOR_TEST_DATABASES = folder;
  let db!: typeof Database;
  jest.isolateModules(() => {
    db = require('@/lib/db');
  });
  return db;
}

const newFolder = () => fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-db-'));

describe('the database', () => {
  test.each(databaseCases)('$name', async ({ steps }) => {
    const folder = newFolder();
    for (const step of steps) await step(start(folder));
  });

  test('a kill after any write leaves a database that opens, with every confirmed entry', async () => {
    const folder = newFolder();
    const db = start(folder);
    for (let count = 1; count <= 5; count += 1) {
      db.kvSet('count', count);
      void db.flushWrites();
      await db.outboxAdd({ id: `w${count}`, chat_id: 'c_1', created_at: count } as never);
      const copy = newFolder();
      fs.cpSync(folder, copy, { recursive: true }); // what the disk holds as the app dies
      const survivor = start(copy);
      await survivor.loadChats();
      expect(survivor.outboxAll()).toHaveLength(count);
      expect([count, count - 1, null]).toContain(survivor.kvGet('count'));
    }
  });

  test('an open that failed is tried again', async () => {
    const folder = newFolder();
    const file = path.join(folder, 'pondo.db');
    fs.mkdirSync(file);
    const db = start(folder);
    await expect(db.prepareStorage()).rejects.toThrow();
    fs.rmdirSync(file);
    await expect(
      db.outboxAdd({ id: 'w', chat_id: 'c', created_at: 1 } as never),
    ).resolves.toBeUndefined();
  });
});
