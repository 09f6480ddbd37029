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

  test('a text written with an older version, and one that is no record, keep nobody from reading', async () => {
    const folder = newFolder();
    const row = (id: string, data: string) => ({
      sql: 'INSERT INTO outbox (id, chat_id, data, created_at) VALUES (?, ?, ?, ?)',
      params: [id, 'c', data, 1],
    });
    const text = '{"id":"w","chat_id":"c","text":"mine","created_at":1}';
    await start(folder).writeNow(row('w', text), row('x', 'null'));
    const db = start(folder);
    await db.loadChats();
    const unsent = { id: 'w', chat_id: 'c', kind: 'text', text: 'mine', sender: { id: '' } };
    expect(db.outboxAll()).toMatchObject([unsent]);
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

  test('settings that can not be read any more take no unsent message along', async () => {
    const folder = newFolder();
    const file = path.join(folder, 'pondo.db');
    const before = start(folder);
    await before.outboxAdd({ id: 'w', chat_id: 'c', created_at: 1 } as never);
    const database = await before.prepareStorage();
    const query = "SELECT rootpage FROM sqlite_schema WHERE name = 'kv'";
    const { rootpage } = (await database.getFirstAsync<{ rootpage: number }>(query))!;
    await before.writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] });
    await database.closeAsync();
    fs.writeFileSync(
      file,
      fs.readFileSync(file).fill(0xaa, (rootpage - 1) * 4096, rootpage * 4096),
    );

    const db = start(folder);
    await db.loadChats();
    expect(db.outboxAll()).toMatchObject([{ id: 'w' }]);
  });

  test.each([
    ['in the middle', (bytes: Buffer) => bytes.fill(0xaa, 3 * 4096, 40 * 4096)],
    ['from its beginning', (bytes: Buffer) => bytes.fill(0xaa, 0, 4096)],
  ])('a file that is damaged %s gives way to a new one', async (_where, damage) => {
    const folder = newFolder();
    const file = path.join(folder, 'pondo.db');
    const before = start(folder);
    await before.writeNow(
      ...Array.from({ length: 400 }, (_, seq) => ({
        sql: 'INSERT INTO messages (id, chat_id, seq, data) VALUES (?, ?, ?, ?)',
        params: [`m${seq}`, 'c', seq, 'x'.repeat(500)],
      })),
    );
    await before.writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] });
    await (await before.prepareStorage()).closeAsync();
    fs.writeFileSync(file, damage(fs.readFileSync(file)));

    const db = start(folder);
    for (const id of ['w1', 'w2']) await db.outboxAdd({ id, chat_id: 'c', created_at: 1 } as never);
    await db.clearAll();
    await db.outboxAdd({ id: 'w3', chat_id: 'c', created_at: 1 } as never);
    const next = start(folder);
    await next.loadChats();
    expect(next.outboxAll()).toMatchObject([{ id: 'w3' }]);
  });
});
