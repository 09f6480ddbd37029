/*
 * Checks that stored data outlives restarts, kills, damaged files and older databases. Every call
 * of `start` loads a separate copy of the storage module, which stands for a new start of the app,
 * so data passes between copies only through the files in their folder. The tests write through
 * one copy, then open another and await a load before they use the synchronous reads. Each test
 * works in a folder of its own.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { DatabaseSync } from '@photostructure/sqlite';
import type * as Database from '@/lib/db';
import { databaseCases } from '../../database-cases';
import { aChat, aMessage } from '../../records';

/** Loads the storage module again, on the files that an earlier start left. */
function start(folder: string): typeof Database {
  // Set before the module loads, so that the new copy opens this folder. The variable belongs to
  // the whole process, but a copy that has already opened its database stays with its own folder.
  process.env.KELVOR_TEST_DATABASES = folder;
  // The callback of `isolateModules` runs synchronously, so `db` is set by the time it is
  // returned.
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
    // Each step gets a new start on the same files, so it sees only what the steps before it
    // really stored.
    for (const step of steps) await step(start(folder));
  });

  test('a kill after any write leaves a database that opens, with every confirmed entry', async () => {
    const folder = newFolder();
    const db = start(folder);
    for (let count = 1; count <= 5; count += 1) {
      db.kvSet('count', count);
      // Deliberately not awaited: the setting is still unconfirmed when the files are copied,
      // while the outbox entry is confirmed.
      void db.flushWrites();
      await db.outboxAdd({ id: `w${count}`, chat_id: 'c_1', created_at: count } as never);
      const copy = newFolder();
      fs.cpSync(folder, copy, { recursive: true }); // the disk's state when the app is killed
      const survivor = start(copy);
      await survivor.loadChats();
      expect(survivor.outboxAll()).toHaveLength(count);
      // An unconfirmed setting may be new, one write behind or absent, but nothing else. The
      // outbox above has no such freedom.
      expect([count, count - 1, null]).toContain(survivor.kvGet('count'));
    }
  });

  test('an unsent text from an older version loads, and an invalid record is skipped', async () => {
    const folder = newFolder();
    // Writes the row directly, past the module's own saving, to get data that this version
    // wouldn't write itself.
    const row = (id: string, data: string) => ({
      sql: 'INSERT INTO outbox (id, chat_id, data, created_at) VALUES (?, ?, ?, ?)',
      params: [id, 'c', data, 1],
    });
    const text = '{"id":"w","chat_id":"c","text":"mine","created_at":1}';
    // 'null' is valid JSON but no record. It must not keep the good row beside it from loading,
    // which gets the kind and sender it lacks.
    await start(folder).writeNow(row('w', text), row('x', 'null'));
    const db = start(folder);
    await db.loadChats();
    const unsent = { id: 'w', chat_id: 'c', kind: 'text', text: 'mine', sender: { id: '' } };
    expect(db.outboxAll()).toMatchObject([unsent]);
  });

  test('a failed opening of the database is retried', async () => {
    const folder = newFolder();
    const file = path.join(folder, 'pondo.db');
    // A folder in the place of the file makes the opening fail. Once it is gone the same copy of
    // the module must succeed, so it can't hold on to the failed attempt.
    fs.mkdirSync(file);
    const db = start(folder);
    await expect(db.prepareStorage()).rejects.toThrow();
    fs.rmdirSync(file);
    await expect(db.outboxAdd({ id: 'w', chat_id: 'c', created_at: 1 } as never)).resolves.toBe(
      true,
    );
  });

  // The numbers are the fewest unsent messages and chats that must survive out of 40. Only the
  // kind whose page is damaged may lose up to 10; the other must be complete.
  test.each([
    ['settings', 'the words of 20', 40, 40],
    ['the chat list', 'the chat 20', 40, 30],
    ['unsent messages', 'the text 20', 30, 40],
  ])(
    'a damaged page of %s loses only the entries on it',
    async (_what, onPage, fewestUnsent, fewestChats) => {
      const folder = newFolder();
      const file = path.join(folder, 'pondo.db');
      const before = start(folder);
      // Makes the entries long enough to spread over many pages, so that one damaged page holds
      // just a few of them.
      const long = 'x'.repeat(700);
      for (let at = 1; at <= 40; at += 1) {
        const unsent = {
          id: `w${at}`,
          chat_id: 'c',
          created_at: at,
          text: `the text ${at} ${long}`,
        };
        await before.outboxAdd(unsent as never);
        before.saveChat(aChat({ id: `c${at}`, title: `the chat ${at} ${long}` }));
        before.kvSet(`setting ${at}`, `the words of ${at} ${long}`);
      }
      await before.flushWrites();
      // Moves everything from the write-ahead log into the main file and empties the log.
      // Otherwise the text might not be found in the file, or the log could still supply an intact
      // copy of the page.
      await before.writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] });
      await (await before.prepareStorage())!.closeAsync();
      const bytes = fs.readFileSync(file);
      // Rounds down to the start of the page: text found at byte 9000 lies on the page from 8192
      // up to 12288.
      const page = Math.floor(bytes.indexOf(onPage) / 4096) * 4096;
      fs.writeFileSync(file, bytes.fill(0xaa, page, page + 4096));

      const db = start(folder);
      const { chats } = await db.loadChats();
      expect(db.outboxAll().length).toBeGreaterThanOrEqual(fewestUnsent);
      expect(chats.length).toBeGreaterThanOrEqual(fewestChats);
      // Entry 20 is the damaged one, so settings 1 and 40, at the two ends, must still be readable
      // on either side of it.
      expect([db.kvGet('setting 1'), db.kvGet('setting 40')]).not.toContain(null);
      await db.outboxAdd({ id: 'new', chat_id: 'c', created_at: 99 } as never);
      const next = start(folder);
      await next.loadChats();
      const ids = [next, db].map((one) => one.outboxAll().map(({ id }) => id));
      // A further start finds the same messages, the new one included, so the rescued state is in
      // the file and not just in memory.
      expect(ids[0]).toEqual(ids[1]);
    },
  );

  test('the database of an already installed app takes this version’s data', async () => {
    const folder = newFolder();
    // Creates the tables by hand, without the storage module, so the first start has to cope with
    // a database that it didn't set up.
    const installed = new DatabaseSync(path.join(folder, 'pondo.db'));
    installed.exec(`
CREATE TABLE kv (k TEXT PRIMARY KEY, v TEXT);
CREATE TABLE chats (id TEXT PRIMARY KEY, data TEXT NOT NULL);
CREATE TABLE messages (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, seq INTEGER, data TEXT NOT NULL);
CREATE TABLE outbox (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL);
CREATE TABLE private_request_outbox (id TEXT PRIMARY KEY, account_id TEXT NOT NULL, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL, parts INTEGER NOT NULL, ready INTEGER NOT NULL);
`);
    installed.close();
    const db = start(folder);
    db.kvSet('theme', 'dark');
    db.saveChat(aChat({ id: 'c' }));
    db.saveMessages('c', [aMessage({ id: 'm', seq: 1 })]);
    await db.flushWrites();
    await db.outboxAdd({ ...aMessage({ id: 'w', seq: null }), chat_id: 'c' });
    await db.addPrivateRequestQueue('u', { id: 'rq', chatId: 'c', createdAt: 1, text: 'hello' });
    // Reads through a new copy, so the entries must come from the file. Message w has no `seq`
    // because it is unsent; it is loaded from the outbox and follows m.
    const next = start(folder);
    const { chats } = await next.loadChats();
    const messages = await next.loadMessages('c');
    const requests = await next.loadPrivateRequestQueue('u');
    expect(next.kvGet('theme')).toBe('dark');
    expect([chats, messages, requests].map((all) => all.map(({ id }) => id))).toEqual([
      ['c'],
      ['m', 'w'],
      ['rq'],
    ]);
  });

  // The first damage spares the file's header and first three pages, so the database may open and
  // fail only later. The second destroys the header, and with it the opening itself.
  test.each([
    ['in the middle', (bytes: Buffer) => bytes.fill(0xaa, 3 * 4096, 40 * 4096)],
    ['from its beginning', (bytes: Buffer) => bytes.fill(0xaa, 0, 4096)],
  ])('a database damaged %s is replaced by a new one', async (_where, damage) => {
    const folder = newFolder();
    const file = path.join(folder, 'pondo.db');
    const before = start(folder);
    // 400 rows of 500 characters take about 200,000 bytes, so the damaged range, which ends at
    // byte 163,840, lies inside the file.
    await before.writeNow(
      ...Array.from({ length: 400 }, (_, seq) => ({
        sql: 'INSERT INTO messages (id, chat_id, seq, data) VALUES (?, ?, ?, ?)',
        params: [`m${seq}`, 'c', seq, 'x'.repeat(500)],
      })),
    );
    await before.writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] });
    await (await before.prepareStorage())!.closeAsync();
    fs.writeFileSync(file, damage(fs.readFileSync(file)));

    const db = start(folder);
    // No load comes first: a write alone must get past the damage.
    for (const id of ['w1', 'w2']) await db.outboxAdd({ id, chat_id: 'c', created_at: 1 } as never);
    await db.clearAll();
    await db.outboxAdd({ id: 'w3', chat_id: 'c', created_at: 1 } as never);
    const next = start(folder);
    await next.loadChats();
    // Only w3 is left, so `clearAll` also works on the replacement, and what is written after it
    // lasts until the next start.
    expect(next.outboxAll()).toMatchObject([{ id: 'w3' }]);
  });
});
