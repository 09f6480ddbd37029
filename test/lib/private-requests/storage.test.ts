/*
 * Checks the queue of unsent private requests on the device: texts lie in the secure store, cut
 * into parts, and their rows in a database. The secure store is a map that outlasts a reload of
 * the modules, and the database lives in a temporary folder. Calling `start` again on that folder,
 * or on a copy of it, therefore acts as a restart of the app. Tests steer failures through
 * `mockFails`, and `beforeEach` resets the map, the failures and the folder.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type * as Database from '@/lib/db';

/** The device's secure store: what it holds, and which of its calls fail. */
const mockSecrets = new Map<string, string>();
let mockFails: (call: 'get' | 'set' | 'delete', name: string) => boolean = () => false;
// Jest moves this call above the imports and lets its factory use outer variables only if their
// names begin with `mock`. Each reloaded database module gets a new fake, but all of them share
// the one map.
jest.mock('expo-secure-store', () => {
  const call =
    (kind: 'get' | 'set' | 'delete', work: (name: string, value: string) => unknown) =>
    async (name: string, value: string) => {
      // Asked on every call and before the work, so a new `mockFails` counts at once, and a failed
      // call changes nothing in the map.
      if (mockFails(kind, name)) throw new Error(`no ${kind}`);
      return work(name, value);
    };
  return {
    WHEN_UNLOCKED_THIS_DEVICE_ONLY: 0,
    getItemAsync: call('get', (name) => mockSecrets.get(name) ?? null),
    setItemAsync: call('set', (name, value) => void mockSecrets.set(name, value)),
    deleteItemAsync: call('delete', (name) => void mockSecrets.delete(name)),
  };
});

const newFolder = () => fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-queue-'));

/**
 * Sets the folder before loading, so it is in place whenever the module reads it. The isolated
 * load shares no module state with earlier copies.
 */
function start(folder: string): typeof Database {
  process.env.KELVOR_TEST_DATABASES = folder;
  let db!: typeof Database;
  jest.isolateModules(() => {
    db = require('@/lib/db');
  });
  return db;
}

const request = (id: string, text = id, chatId = 'lobby') => ({ id, chatId, text, createdAt: 1 });
const texts = async (db: typeof Database, account = 'bob') =>
  (await db.loadPrivateRequestQueue(account)).map(({ text }) => text);

let folder: string;
let db: typeof Database;
beforeEach(() => {
  mockSecrets.clear();
  mockFails = () => false;
  folder = newFolder();
  db = start(folder);
});

// A part holds up to 400 whole characters: 400 fit in one, 401 need two, and 2,000 emoji make
// 2,000 / 400 = 5. Counted in UTF-16 units, the emoji would be 4,000 long and need ten.
test.each([
  [400, 'a', 1],
  [401, 'a', 2],
  [2_000, '😀', 5],
])(
  '%i times "%s" is stored only in the secure store, in %i parts',
  async (count, character, parts) => {
    const text = character.repeat(count);
    await db.addPrivateRequestQueue('bob', request('r', text));
    expect(mockSecrets.size).toBe(parts);
    // A cut through the middle of an emoji would leave half a surrogate pair, which does not
    // survive the way through UTF-8 and back.
    for (const part of mockSecrets.values()) expect(Buffer.from(part).toString()).toBe(part);
    expect(await texts(start(folder))).toEqual([text]);
    // Looks for ten in a row because a single 'a' may well occur in the rest of a row.
    const rows = await db.readRows('SELECT data FROM private_request_outbox');
    expect(JSON.stringify(rows)).not.toContain(character.repeat(10));
  },
);

test('a text that was half written when the app died is deleted by the next load of any account', async () => {
  await db.addPrivateRequestQueue('bob', request('whole'));
  let left = '';
  // Used as a hook, not to fail: 800 characters make the parts .0 and .1, so at the write of .1
  // the first part is stored and the disk is copied in exactly that state.
  mockFails = (call, name) => {
    if (call === 'set' && name.endsWith('.1')) {
      left = newFolder();
      fs.cpSync(folder, left, { recursive: true }); // the disk's state when the app is killed
    }
    return false;
  };
  await db.addPrivateRequestQueue('bob', request('half', 'x'.repeat(800)));
  const survivor = start(left);
  // Eve has no requests, yet her load has to remove the parts of bob's half-written text and leave
  // his whole one alone.
  expect(await texts(survivor, 'eve')).toEqual([]);
  expect([...mockSecrets.keys()]).toEqual(['private_request.whole.0']);
  expect(await texts(survivor)).toEqual(['whole']);
});

test('a text that can’t be stored is refused and leaves no parts', async () => {
  // The first part is stored by the time the second fails, so refusing the text also means taking
  // that first part back.
  mockFails = (call, name) => call === 'set' && name.endsWith('.1');
  const long = request('r', 'x'.repeat(800));
  await expect(db.addPrivateRequestQueue('bob', long)).rejects.toThrow('no set');
  expect(mockSecrets.size).toBe(0);
  mockFails = () => false;
  await db.addPrivateRequestQueue('bob', long);
  expect(await texts(db)).toHaveLength(1);
});

test('a load on a locked device fails without losing texts; a missing part drops only its request', async () => {
  await db.addPrivateRequestQueue('bob', request('a', 'x'.repeat(800)));
  await db.addPrivateRequestQueue('bob', request('b'));
  // An error on reading says nothing about whether the text exists. The load must therefore reject
  // and delete nothing.
  mockFails = (call) => call === 'get';
  await expect(texts(db)).rejects.toThrow('no get');
  mockFails = () => false;
  expect(await texts(db)).toHaveLength(2);
  // Now the store answers, but without the second part. The text can't be put together again, so
  // its request goes, along with the leftover part .0.
  mockSecrets.delete('private_request.a.1');
  expect(await texts(db)).toEqual(['b']);
  expect([...mockSecrets.keys()]).toEqual(['private_request.b.0']);
});

test('updates change only the account’s own requests and don’t restore deleted ones', async () => {
  for (const id of ['a', 'b']) await db.addPrivateRequestQueue('bob', request(id));
  await db.addPrivateRequestQueue('bob', request('c', 'c', 'other'));
  await db.addPrivateRequestQueue('eve', request('e'));
  // Bob asks to delete eve's request e as well; it stays because it isn't his.
  await db.updatePrivateRequestQueue('bob', [], ['a', 'e']);
  const changed = { ...request('a'), status: 'failed' };
  // The update for a comes after its deletion, as from a sending that ends late. It must not bring
  // the row back, while b takes the new status.
  await db.updatePrivateRequestQueue('bob', [changed, { ...request('b'), status: 'failed' }]);
  expect(await db.loadPrivateRequestQueue('bob')).toMatchObject([
    { text: 'b', status: 'failed' },
    { text: 'c' },
  ]);
  // With a chat given, all of bob's requests in it go. That leaves his c from another chat and
  // eve's e, one part each.
  await db.updatePrivateRequestQueue('bob', [], [], 'lobby');
  expect([await texts(db), await texts(db, 'eve')]).toEqual([['c'], ['e']]);
  expect(mockSecrets.size).toBe(2);
});

test('signing out clears every account; a part that can’t be deleted goes with the next load', async () => {
  for (const id of ['a', 'b']) await db.addPrivateRequestQueue(id, request(id));
  mockFails = (call, name) => call === 'delete' && name.includes('.a.');
  await db.clearAll();
  expect([...mockSecrets.keys()]).toEqual(['private_request.a.0']);
  mockFails = () => false;
  expect(await texts(db, 'a')).toEqual([]);
  expect(mockSecrets.size).toBe(0);
});

test('signing out deletes all texts even if the disk takes no change', async () => {
  for (const id of ['a', 'b']) await db.addPrivateRequestQueue('bob', request(id));
  const database = await db.prepareStorage();
  // The trigger aborts each deletion of a row, so the texts have to go from the secure store
  // without waiting for the database to succeed.
  await database!.execAsync(`CREATE TRIGGER full BEFORE DELETE ON private_request_outbox
    BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END`);
  await db.clearAll();
  expect(mockSecrets.size).toBe(0);
});
