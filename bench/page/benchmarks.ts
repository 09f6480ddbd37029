/*
 * Exercises the app's storage, sync and live updates inside a page, in most cases beside the least
 * work that could give the same result: bare SQLite queries or a plain `JSON.parse`. `fill` and
 * `signIn` only prepare: the first writes the chats and messages that the reading benchmarks look
 * for, the second leaves a session. The repeatable ones hand two functions to `ratio`, which
 * alternates them and returns medians; the two `open...` ones time a single run. `unchangedSync`
 * and `liveEvents` also count how often the store publishes.
 */
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { openDatabase } from '@/platform/sqlite';
import { aChat, aMessage } from '../../test/records';
import { ratio } from './measure';

/**
 * `typeof import` leaves no code behind, so naming these types doesn't load the modules; the first
 * call of `db()` or `store()` does.
 */
type Database = typeof import('@/lib/db');
type Store = typeof import('@/lib/store');

// Loaded when a benchmark runs: the modules belong to the app, which isn't started here.
const db = (): Database => require('@/lib/db');
const store = (): Store => require('@/lib/store');

/**
 * Higher numbers are newer, by one ms each, and `last_read_seq` equals `last_seq`, so no chat has
 * unread messages.
 */
const chats = (count: number): ChatRecord[] =>
  Array.from({ length: count }, (_, index) =>
    aChat({
      id: `c_${index}`,
      title: `Community number ${index}`,
      last_text: 'What the newest message says, as long as people write',
      last_at: 1_700_000_000_000 + index,
      last_seq: index,
      last_read_seq: index,
    }),
  );

/**
 * `seq` starts at 1. The prefix keeps the rows of `writing` (w_1 to w_400) from sharing ids with
 * those of `fill` (m_1 to m_400).
 */
const messages = (count: number, prefix = 'm'): MessageRecord[] =>
  Array.from({ length: count }, (_, index) =>
    aMessage({
      id: `${prefix}_${index + 1}`,
      seq: index + 1,
      text: 'A sentence of the usual length, and one more.',
    }),
  );

const parsed = (rows: { data: string }[]) => rows.map((row) => JSON.parse(row.data) as unknown);

async function fill(): Promise<void> {
  const { saveChatChanges, saveMessages, flushWrites } = db();
  saveChatChanges(chats(1_000));
  saveMessages('c_1', messages(400));
  // The saves aren't awaited themselves; this waits for their writes, so a later benchmark finds
  // the rows on disk.
  await flushWrites();
}

/** Answers every request with this text; no network and no decoding of bytes is measured. */
function answerWith(text: string): () => void {
  const before = window.fetch;
  // Has just these three members: a request that reads headers or calls `json()` would fail here.
  const answer = { ok: true, status: 200, text: () => Promise.resolve(text) };
  window.fetch = () => Promise.resolve(answer as Response);
  return () => {
    window.fetch = before;
  };
}

export const benchmarks: Record<string, () => Promise<unknown>> = {
  fill,

  /** Not measured: leaves a session for those that are. */
  async signIn() {
    const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
    await db().prepareStorage();
    await setToken(new URLSearchParams(location.search).get('token'));
  },

  /** The app's way from nothing to the chat list in memory; once a page. */
  async openOurs() {
    // The clock starts before `db()`, so loading the module counts too if nothing on this page has
    // required it yet.
    const start = performance.now();
    const { chats: found } = await db().loadChats();
    return { ms: performance.now() - start, found: found.length };
  },

  // The floor for `openOurs`: one query and the parsing of its rows. Both return `found`, which
  // shows whether they read equally many chats.
  async openBare() {
    const start = performance.now();
    const database = await openDatabase('pondo.db');
    const rows = await database.getAllAsync<{ data: string }>('SELECT data FROM chats');
    const found = parsed(rows).length;
    return { ms: performance.now() - start, found };
  },

  async writing() {
    const { saveMessages, flushWrites, prepareStorage } = db();
    const rows = messages(400, 'w');
    const database = (await prepareStorage())!;
    const sql = 'INSERT OR REPLACE INTO messages (id, chat_id, seq, data) VALUES (?, ?, ?, ?)';
    // Each run writes the same 400 ids, so after the uncounted first run both sides replace rows
    // instead of adding them. The app's side includes `flushWrites`, as queueing alone would look
    // far too fast.
    return ratio(
      async () => {
        saveMessages('c_w', rows);
        await flushWrites();
      },
      () =>
        database.withTransactionAsync(async () => {
          const statement = await database.prepareAsync(sql);
          for (const row of rows) {
            await statement.executeAsync([row.id, 'c_w', row.seq, JSON.stringify(row)]);
          }
          await statement.finalizeAsync();
        }),
      5,
    );
  },

  async pageFromDisk() {
    const { loadBefore, prepareStorage } = db();
    const database = (await prepareStorage())!;
    const sql =
      'SELECT data FROM messages WHERE chat_id = ? AND seq < ? ORDER BY seq DESC LIMIT 40';
    // Needs `fill` first. With messages 1 to 400 stored, both sides ask for what lies before 300;
    // the bare query yields 299 down to 260.
    return ratio(
      () => loadBefore('c_1', 300),
      async () => parsed(await database.getAllAsync<{ data: string }>(sql, ['c_1', 300])),
      40,
    );
  },

  /** An unchanged list of 2,000 chats: parsed, compared, and nothing more. */
  async unchangedSync() {
    const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
    const { sync, useStore } = store();
    await setToken('bench');
    const text = JSON.stringify({ chats: chats(2_000), academies: {}, features: {} });
    const stopAnswering = answerWith(text);
    // Puts the chats in the store before anyone subscribes, so this first publish isn't counted
    // and the syncs below meet an unchanged list.
    await sync(true);
    let publishes = 0;
    const stop = useStore.subscribe(() => {
      publishes += 1;
    });
    const measured = await ratio(
      () => sync(true),
      () => JSON.parse(text) as unknown,
      15,
    );
    // Unsubscribes first, so that clearing the token can't add to `publishes`.
    stop();
    stopAnswering();
    await setToken(null);
    return { ...measured, publishes, chats: Object.keys(useStore.getState().chats).length };
  },

  /** 1,000 events over some frames: the screens hear of them once a frame at most. */
  async liveEvents() {
    const { useStore } = store();
    const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
    const { indexChats } =
      require('@/lib/store/chats/chat-index') as typeof import('@/lib/store/chats/chat-index');
    const { queueLiveEvent } =
      require('@/lib/store/live/live-events') as typeof import('@/lib/store/live/live-events');
    // Creates c_0 to c_99, the chats that `event % 100` goes through ten times below.
    publish(indexChats(chats(100)));
    let publishes = 0;
    const stop = useStore.subscribe(() => {
      publishes += 1;
    });
    let frames = 0;
    for (let event = 0; event < 1_000; event += 1) {
      // Starts above the chats' own `last_seq` (at most 99) and keeps rising, so each preview is
      // newer: c_7 gets 1007, 1107 and so on to 1907.
      const seq = 1_000 + event;
      queueLiveEvent(`c_${event % 100}`, {
        type: 'preview',
        mentionsMe: false,
        data: {
          seq,
          rev: 1,
          preview: `${event}`,
          sender: 'Ann',
          sender_id: 'u_ann',
          at: Date.now(),
        },
      });
      // Lets a frame pass after each 100 events, ten times in all.
      if (event % 100 === 99) {
        await new Promise(requestAnimationFrame);
        frames += 1;
      }
    }
    // Gives events that are still queued time to reach the store. The extra frame in the result
    // stands for this wait, so `publishes` is to be held against 11.
    await new Promise((done) => setTimeout(done, 50));
    stop();
    return { publishes, frames: frames + 1 };
  },
};
