/**
 * What the device's database must do, as cases that run on SQLite in Node and in the page. Each
 * step of a case runs in an app that has just started; between two steps the app is killed.
 */
import type * as Database from '@/lib/db';
import type { ChatRecord, MessageRecord, OutboxEntryRecord } from '@/lib/records';
import { sameJson } from '@/lib/same-json';
import { aChat, aMessage } from './records';

/**
 * Only what has reached the disk passes from one step to the next, so a step that prepares data
 * for the next one awaits flushWrites or the promise of the write itself.
 */
type Step = (db: typeof Database) => Promise<void>;

export interface DatabaseCase {
  name: string;
  steps: Step[];
}

/**
 * Throws a plain Error instead of using a test library's matcher, so a case fails in the same way
 * wherever it runs. The message shows both values, as there is no other report.
 */
function same(actual: unknown, expected: unknown): void {
  if (!sameJson(actual, expected)) {
    throw new Error(`Expected ${JSON.stringify(expected)}, got ${JSON.stringify(actual)}`);
  }
}

/**
 * Derives the fields from the number, so expected rows can be written as briefly as stored ones:
 * message(3) has the id 'm3', the text '3' and created_at 3. message(null) is an unsent one with
 * created_at 0. The given fields replace the derived ones.
 */
const message = (seq: number | null, fields: Partial<MessageRecord> = {}) =>
  aMessage({ id: `m${seq}`, seq, text: `${seq}`, created_at: seq ?? 0, ...fields });

/**
 * Has a preview text from the start, so a case can tell whether the preview was stored or dropped.
 */
const chat = (id: string, fields: Partial<ChatRecord> = {}) =>
  aChat({ id, last_text: 'hello', last_sender: 'Ann', ...fields });

/**
 * An outbox entry: a message without a number, with a local file. Its created_at decides the place
 * in the outbox.
 */
const waiting = (id: string, chat_id: string, created_at = 1) =>
  ({ ...message(null), id, chat_id, created_at, local_uri: 'file:///a.jpg' }) as OutboxEntryRecord;

const seqs = (messages: MessageRecord[]) => messages.map((row) => row.seq);
const ids = (rows: { id: string }[]) => rows.map((row) => row.id);

/**
 * Ids that break careless storage: '__proto__' gets lost as a key of a plain object, 'c:1'
 * contains the separator of the row keys, and the quotes and the % would spoil SQL that is put
 * together without parameters.
 */
const ANY_IDS = ['c', 'c:1', '', '__proto__', `ad "ü" in 'c' %`];

const half = { text: 'half', ents: [], reply: message(3) };
const edit = { text: 'better', ents: [], message: message(4) };
const attempt = (id: string, sendAt: number) => ({ id, text: 'later', reply: null, sendAt });

/**
 * Each name was one setting that held a whole map. Attempts were listed under their chat, and a
 * half-written text and a half-finished edit shared one entry in halfTexts.
 */
const OLD_MAPS = {
  discards: { m_1: { chatId: 'c', after: 3 } },
  doubts: { 'an ad': { before: [], sent: [{}], at: 1 } },
  edits: { 'c:4': { id: '1', text: 'better' } },
  removals: { 'c u_eve': { chatId: 'c', uid: 'u_eve' } },
  scheduling: { c: [attempt('a1', 1), attempt('a2', 2)], d: [attempt('a3', 3)] },
  halfTexts: { c: { ...half, edit, others: [edit] }, d: { text: '', ents: [], edit } },
};

/**
 * The same data after the migration, as the [id, value] pairs that all() returns. Attempts are now
 * keyed by their own id and carry the chat: a2 from the list of c becomes ['a2', { …, chatId: 'c'
 * }]. The old halfTexts is split: the edits of c and d go to halfEdits, and only c keeps an entry
 * in halfTexts.
 */
const TAKEN_OVER = {
  discards: [['m_1', { chatId: 'c', after: 3 }]],
  doubts: [['an ad', { before: [], sent: [{}], at: 1 }]],
  edits: [['c:4', { id: '1', text: 'better' }]],
  removals: [['c u_eve', { chatId: 'c', uid: 'u_eve' }]],
  scheduling: [
    ['a1', { ...attempt('a1', 1), chatId: 'c' }],
    ['a2', { ...attempt('a2', 2), chatId: 'c' }],
    ['a3', { ...attempt('a3', 3), chatId: 'd' }],
  ],
  halfTexts: [['c', half]],
  halfEdits: [
    ['c', { edit, others: [edit] }],
    ['d', { edit }],
  ],
};

/**
 * Goes by the names in TAKEN_OVER, not OLD_MAPS, because halfEdits exists only after the
 * migration.
 */
const entriesIn = (db: typeof Database) =>
  Object.fromEntries(Object.keys(TAKEN_OVER).map((name) => [name, db.keptMap(name).all()]));

export const databaseCases: DatabaseCase[] = [
  {
    name: 'a stored setting survives a restart, and one set while the storage opens replaces it',
    steps: [
      async (db) => {
        db.kvSet('theme', 'dark');
        db.kvSet('prefs', { textSize: 17 });
        // Set and removed before anything is flushed: the removal must win over the write that
        // came just before it.
        db.kvSet('gone', 1);
        db.kvSet('gone', null);
        await db.flushWrites();
      },
      async (db) => {
        same(db.kvGet('theme'), null); // not open yet
        // Not awaited yet, so that 'light' is set while the stored 'dark' is still on its way. An
        // opening that simply copied all rows into memory would bring 'dark' back.
        const opening = db.prepareStorage();
        db.kvSet('theme', 'light');
        await opening;
        same(
          [db.kvGet('theme'), db.kvGet('prefs'), db.kvGet('gone')],
          ['light', { textSize: 17 }, null],
        );
      },
    ],
  },
  {
    name: 'a map accepts any id, and deletes the rows of removed entries',
    steps: [
      async (db) => {
        const map = db.keptMap<{ n: number }>('map');
        ANY_IDS.forEach((id, n) => map.put(id, { n }));
        // A plain setting with the same name as the map. Its key has no colon, and it must not
        // turn up among the map's entries.
        db.kvSet('map', 'another setting');
        await db.flushWrites();
        // Nothing flushes the changes from here on, so the next step expects the map as it was at
        // the flush above.
        map.put('gone', { n: 9 });
        map.forget('gone');
        map.forget('');
      },
      async (db) => {
        await db.prepareStorage();
        const map = db.keptMap<{ n: number }>('map');
        // n is the position in ANY_IDS, so sorting by it makes the test independent of the order
        // in which all() lists the entries.
        same(
          map.all().sort(([, a], [, b]) => a.n - b.n),
          ANY_IDS.map((id, n) => [id, { n }]),
        );
        map.forget('__proto__');
        await db.flushWrites();
        // 'toString' was never put. A lookup in a plain object would find the inherited function
        // instead of nothing.
        same([map.get('__proto__'), map.get('toString')], [null, null]);
        const rows = await db.readRows<{ k: string }>("SELECT k FROM kv WHERE k LIKE 'map:%'");
        // The pattern needs the colon, so the plain setting 'map' isn't counted: 5 ids less the
        // forgotten one leave 4 rows.
        same(rows.length, ANY_IDS.length - 1);
      },
    ],
  },
  {
    name: 'maps that earlier builds stored as one setting are migrated, also after such a build has run again',
    steps: [
      async (db) => {
        for (const [name, map] of Object.entries(OLD_MAPS)) db.kvSet(name, map);
        await db.flushWrites();
      },
      async (db) => {
        await db.prepareStorage();
        same(entriesIn(db), TAKEN_OVER);
        await db.flushWrites();
        const names = Object.keys(OLD_MAPS).map((name) => `'${name}'`);
        // The old settings must be gone after the migration. One that stayed would be migrated
        // again at the next start and undo newer changes, such as the removal of m_1 below.
        same(await db.readRows(`SELECT k FROM kv WHERE k IN (${names.join()})`), []);
        db.keptMap('discards').forget('m_1');
        await db.flushWrites();
      },
      async (db) => {
        // This step plays the earlier build, which knows nothing of the separate rows and writes
        // whole maps as settings again. It leaves no value for edits and a piece of cut-off JSON
        // for doubts.
        db.kvSet('discards', { m_2: { chatId: 'c', after: 5 } });
        db.kvSet('halfTexts', { c: { text: 'half a thought', ents: [] } });
        db.kvSet('edits', null);
        await db.writeNow({ sql: `INSERT INTO kv VALUES ('doubts', '{"an')`, params: [] });
        await db.flushWrites();
      },
      async (db) => {
        await db.prepareStorage();
        // What the earlier build stored last counts for discards and halfTexts. The null and the
        // unreadable setting change nothing, so edits and doubts stay as first migrated. halfEdits
        // stays too, since the new halfTexts contains no edit.
        same(entriesIn(db), {
          ...TAKEN_OVER,
          discards: [['m_2', { chatId: 'c', after: 5 }]],
          halfTexts: [['c', { text: 'half a thought', ents: [] }]],
        });
        // Changed after the second migration: the next start must find this text and not the one
        // from the setting.
        db.keptMap('halfTexts').put('c', { text: 'now whole', ents: [] });
        await db.flushWrites();
      },
      async (db) => {
        await db.prepareStorage();
        same(db.keptMap('halfTexts').get('c'), { text: 'now whole', ents: [] });
      },
    ],
  },
  {
    name: 'stored history is never read across a gap',
    steps: [
      async (db) => {
        // Two runs with a gap: 13 to 19 aren't stored, but may well exist on the server. Showing
        // 12 and 20 next to each other would hide that.
        db.saveMessages(
          'c_1',
          [10, 11, 12, 20, 21].map((seq) => message(seq)),
        );
        await db.flushWrites();
      },
      async (db) => {
        // Without a position, reading starts at the newest message and stops at the gap.
        same(seqs(await db.loadMessages('c_1')), [20, 21]);
        same(seqs(await db.loadMessages('c_1', 1)), [21]);
        // 12 directly precedes 13, so its run can be shown before 13, although 13 itself isn't
        // stored. Before 20 comes 19, which is missing, so the next call returns nothing rather
        // than 12.
        same(seqs(await db.loadBefore('c_1', 13)), [10, 11, 12]);
        same(seqs(await db.loadBefore('c_1', 20)), []);
        same(seqs(await db.loadAfter('c_1', 10, 1)), [11]);
        same(seqs(await db.loadAround('c_1', 11, 5, 20)), [10, 11, 12]);
        // 13 isn't stored, so there is nothing to read around, even though 12 is next to it.
        same(seqs(await db.loadAround('c_1', 13, 5, 20)), []);
      },
    ],
  },
  {
    name: 'private and unsent messages are never stored, and an update adds no message',
    steps: [
      async (db) => {
        // Only the first of these five may be stored. The others are marked as private, carry or
        // answer a number from 2 ** 52 upwards, or have no number.
        db.saveMessages('c_1', [
          message(1, { status: 'failed', local_uri: 'file:///a' }),
          message(2, { private: true }),
          message(3, { reply_to: 2 ** 52 + 4 }),
          message(2 ** 52),
          message(null),
        ]);
        // No flush comes in between, so the update has to reach message 1 while its own write may
        // still be waiting.
        db.updateExisting('c_1', [message(1, { text: 'edited' }), message(7)]);
        await db.flushWrites();
      },
      async (db) => {
        same(await db.loadMessages('c_1'), [message(1, { text: 'edited' })]);
      },
    ],
  },
  {
    name: 'clearing a history keeps unsent messages, and a chat whose id starts the same',
    steps: [
      async (db) => {
        // 'c_1' is also the beginning of 'c_10', so clearing by a loose prefix would take the
        // other chat's history along.
        db.saveMessages('c_1', [message(1)]);
        db.saveMessages('c_10', [message(1, { id: 'other' })]);
        await db.outboxAdd(waiting('w1', 'c_1'));
        await db.outboxAdd(waiting('w10', 'c_10'));
        await db.clearMessages('c_1');
        same(ids(db.outboxAll()), ['w1', 'w10']);
        await db.flushWrites();
      },
      async (db) => {
        // This also brings the outbox back into memory. loadMessages then lists a chat's unsent
        // entries after its stored messages.
        await db.loadChats();
        same(ids(await db.loadMessages('c_1')), ['w1']);
        same(ids(await db.loadMessages('c_10')), ['other', 'w10']);
      },
    ],
  },
  {
    name: 'a confirmed outbox entry is on the disk, and loads complete and in order',
    steps: [
      async (db) => {
        // No flushWrites follows in this step: once outboxAdd or outboxRemove resolves, the change
        // has to be on the disk. The entries are added out of order, so that sorting by created_at
        // shows.
        await db.outboxAdd(waiting('late', 'c_1', 2));
        await db.outboxAdd(waiting('early', 'c_2', 1));
        await db.outboxAdd(waiting('sent', 'c_1', 3));
        await db.outboxRemove('sent', true);
      },
      async (db) => {
        // Added while the stored entries are still loading: the loaded list must not replace the
        // new entry, nor the other way round.
        const added = db.outboxAdd(waiting('new', 'c_1', 5));
        await Promise.all([db.loadChats(), added]);
        same(db.outboxAll(), [
          waiting('early', 'c_2', 1),
          waiting('late', 'c_1', 2),
          waiting('new', 'c_1', 5),
        ]);
        // The new entry is listed as failed too, although it was added in this run.
        same(
          (await db.loadMessages('c_1')).map(({ id, status }) => [id, status]),
          [
            ['late', 'failed'],
            ['new', 'failed'],
          ],
        );
      },
    ],
  },
  {
    name: 'the last change of a chat wins, and previews of protected chats aren’t stored',
    steps: [
      async (db) => {
        db.saveChat(chat('c_1'));
        db.saveChat(chat('c_2'));
        db.saveChat(chat('sup_1'));
        db.saveChat(chat('c_3', { parent: { id: 'c_1', title: 'A' } }));
        // Changes c_1 and deletes c_2 while their first versions may still be waiting to be
        // written. Those must not reach the disk after this call's result.
        db.saveChatChanges([chat('c_1', { last_text: 'newer' })], ['c_2']);
        await db.flushWrites();
      },
      async (db) => {
        const { chats } = await db.loadChats();
        // sup_1 and c_3, which has a parent chat, were saved with the text 'hello', and it must
        // not come back after the restart.
        same(
          chats.map(({ id, last_text }) => [id, last_text]),
          [
            ['sup_1', ''],
            ['c_3', ''],
            ['c_1', 'newer'],
          ],
        );
      },
    ],
  },
  {
    name: 'clearing everything keeps the device’s settings and the requested ones',
    steps: [
      async (db) => {
        db.kvSet(db.INTERFACE_FONT_KEY, 125);
        db.kvSet('me', { id: 'u1' });
        db.kvSet('pending_invite', 'abc');
        db.saveChat(chat('c_1'));
        db.saveMessages('c_1', [message(1)]);
        await db.outboxAdd(waiting('w1', 'c_1'));
        // Starts before the clearing and is awaited after it: rows that were read early must not
        // put the old chats and outbox back into memory.
        const reading = db.loadChats();
        // The font size isn't named here and must stay all the same, as it belongs to the device
        // and not to the account.
        await db.clearAll(['pending_invite']);
        await reading;
        same([db.kvGet('me'), db.outboxAll()], [null, []]);
        await db.flushWrites();
      },
      async (db) => {
        const { chats } = await db.loadChats();
        same([chats, db.outboxAll(), await db.loadMessages('c_1')], [[], [], []]);
        same(
          [db.kvGet('me'), db.kvGet('pending_invite'), db.kvGet(db.INTERFACE_FONT_KEY)],
          [null, 'abc', 125],
        );
      },
    ],
  },
  {
    name: 'an unsent private request has its text in the secure store, and is deleted completely',
    steps: [
      async (db) => {
        const request = (id: string, chatId: string, text: string, createdAt: number) => ({
          id,
          chatId,
          text,
          createdAt,
        });
        // Each emoji takes 4 bytes in UTF-8, 3204 in all, and two units in a JavaScript string.
        // The text must be split into several parts, and a split between the two units would spoil
        // a character.
        await db.addPrivateRequestQueue('u1', request('rq_2', 'c_1', '\u{1F600}'.repeat(801), 2));
        await db.addPrivateRequestQueue('u1', request('rq_1', 'c_2', 'short', 1));
        await db.addPrivateRequestQueue('u2', request('rq_3', 'c_1', 'of another account', 3));
        const rows = await db.readRows<{ data: string; parts: number }>(
          'SELECT data, parts FROM private_request_outbox ORDER BY created_at',
        );
        // Sorted by created_at, the rows are rq_1, rq_2 and rq_3, so the long text in 3 parts is
        // in the middle.
        same(
          rows.map((row) => row.parts),
          [1, 3, 1],
        );
        // The database row may hold details of the request, but not its text.
        same(
          rows.some((row) => row.data.includes('short')),
          false,
        );
        await db.writeNow({
          sql: "UPDATE private_request_outbox SET ready = 0 WHERE id = 'rq_1'",
          params: [],
        });
      },
      async (db) => {
        const waiting = await db.loadPrivateRequestQueue('u1');
        same(ids(waiting), ['rq_2']); // rq_1 was half written when the app was killed
        same(waiting[0]?.text, '\u{1F600}'.repeat(801));
        // Removes what u1 has waiting in c_1. The request of u2 is in the same chat but belongs to
        // another account, so it must stay.
        await db.updatePrivateRequestQueue('u1', [], [], 'c_1');
        same(await db.loadPrivateRequestQueue('u1'), []);
        same(ids(await db.loadPrivateRequestQueue('u2')), ['rq_3']);
      },
    ],
  },
];
