/*
 * Holds what the app shows and stores against what the simulated user did and what the server has.
 * The checks are generators that yield one sentence per fault, so a check passes if it yields
 * nothing, and does its work only while someone reads it. `watchScreen` hooks into the story and
 * collects faults at every screen change; the exported generators are for their caller to run at a
 * suitable moment. They read the story's state, the phone's disk and the server's own records, and
 * some ask the server over the network, unnoticed by the app. Two of them also write:
 * `watchScreen` adds to `story.faults`, and `nothingIsLost` updates `phone.wasFull`.
 */
import { isPrivateMessage, isPrivateSequence } from '@/lib/private-messages';
import type { ChatRecord, HistoryPageRecord, MessageRecord, SyncAnswer } from '@/lib/records';
import { completeChats, completeMessages } from '@/lib/records/complete';
import { sameJson } from '@/lib/same-json';
import type { PendingEdit } from '@/lib/store/pending-edits';
import { sees } from '../../../../server/access';
import { DISCARDED, MEMBERS, type Story, type Written } from './story';

const isAccepted = (message: MessageRecord) => message.seq !== null;
/**
 * Private messages have sequence numbers apart from the others, so only public ones can be
 * expected to follow each other without holes.
 */
const isPublic = (message: MessageRecord) => isAccepted(message) && !isPrivateMessage(message);
const name = (message: MessageRecord) => `${message.seq ?? message.status} "${message.text}"`;

/** Accepted by the server, but shown at the window's end until the page with its place loads. */
const waitsForPage = (message: MessageRecord) => !isAccepted(message) && !message.status;

/** Checks every change that the screens show. */
export function watchScreen(story: Story) {
  // The empty place equals no real one, which contains spaces, so the first change starts with no
  // ids.
  let before = { place: '', ids: new Set<string>() };
  story.onScreen = () => {
    // The first faulty change ends the watch; later ones would mostly repeat its faults.
    if (story.faults.length > 0) return;
    const { msgs, openChatId, windowRevision } = story.state;
    const failed = new Set(
      Object.values(msgs).flatMap((window) =>
        window.flatMap(({ id, status }) => (status === 'failed' ? id : [])),
      ),
    );
    if (failed.size > 0) story.noteWaiting(({ id }) => failed.has(id));
    const chat = openChatId ?? '';
    // A new `windowRevision` counts as another place, as does another user or chat: what was shown
    // before needn't be there any more.
    const place = `${story.person} ${chat} ${windowRevision[chat]}`;
    const stays = before.place === place ? before.ids : new Set<string>();
    story.faults.push(...screenIsRight(story, stays));
    // Only after the check, which compares the new window with the ids of the previous change.
    before = { place, ids: new Set(msgs[chat]?.map(({ id }) => id)) };
  };
}

/** Each message is shown exactly once, without holes. `stays`: ids shown here a moment ago. */
function* screenIsRight(story: Story, stays: ReadonlySet<string>): Generator<string> {
  const { msgs, hasNewer, openChatId, openingWindow } = story.state;
  for (const [chat, window] of Object.entries(msgs)) {
    const ids = window.map(({ id }) => id);
    // `indexOf` finds the first place of an id, so a second copy is the one whose own place
    // differs.
    const twice = window.find(({ id }, at) => ids.indexOf(id) !== at);
    if (twice) yield `${chat} shows ${name(twice)} twice`;
    const firstUnsent = window.findIndex((message) => !isAccepted(message));
    if (firstUnsent >= 0 && window.slice(firstUnsent).some(isAccepted)) {
      yield `${chat} shows unsent messages before accepted ones`;
    }
    const seqs = window.filter(isPublic).map(({ seq }) => seq!);
    // Another device may have cleared the history up to there.
    const cleared = story.server.chat(chat).members.get(`u_${story.person}`)?.cleared ?? 0;
    // With 4, 5, 7 and nothing cleared, 7 > 5 + 1 is a hole before 7. If the history is cleared up
    // to 6, the limit is 6 + 1, and 7 passes. The first number is not checked, as older messages
    // may not be loaded.
    const hole = seqs.find((seq, at) => at > 0 && seq > Math.max(cleared, seqs[at - 1]!) + 1);
    if (hole) yield `${chat} has a hole before ${hole}`;
    // A removed user may be back before the app knows of either.
    if (story.isLockedOut(chat) || story.left.has(chat + story.person)) continue;
    for (const message of story.written) {
      if (message.chat !== chat || message.by !== story.person || message.excuse) continue;
      // In a browser, each tab answers only for what was written in it. On a phone, messages from
      // before a restart count too.
      if (story.phone.isBrowser && message.app !== story.app) continue;
      if (chat !== openChatId || openingWindow || ids.includes(message.id)) continue;
      if (!isVisible(story, message)) continue;
      const seq = acceptedAs(story, message);
      // When another device clears the history, private messages are missing until the window is
      // loaded again.
      const isBeyond = hasNewer[chat] && !stays.has(message.id);
      // An unaccepted message has no `seq` and so must be on screen. With 40 to 60 shown, a
      // missing 35 is on an older page and a missing 50 is a fault. A missing 70 is excused only
      // if newer pages exist and it wasn't shown a moment ago.
      const isElsewhere = seq && (isBeyond || seq < (seqs[0] ?? 0) || isPrivateSequence(seq));
      if (!isElsewhere) yield `${message.text} is not shown in ${chat}, accepted as ${seq}`;
    }
  }
}

const copyOf = ({ server }: Story, { chat, by, id }: Written) =>
  server.world.chats.get(chat)?.byClientId.get(`u_${by}/${id}`);
const acceptedAs = (story: Story, message: Written) => copyOf(story, message)?.seq;

/** False if the history was cleared up to the message. */
function isVisible(story: Story, message: Written): boolean {
  const chat = story.server.chat(message.chat);
  const copy = copyOf(story, message);
  // Without a copy at the server, there is nothing that clearing could have hidden.
  return !copy || sees(chat, chat.members.get(`u_${message.by}`), copy);
}

/** Every message that the user wrote is on the disk or at the server. */
export function* nothingIsLost(story: Story): Generator<string> {
  const kept = story.phone.unsentIds();
  const { phone } = story;
  const isTidy = phone.tabs.every(({ app }) => app.db.isOutboxTidy());
  // Stays true after room is made, until every tab's outbox is tidy. Until then, messages held
  // only in memory count as kept, so this must be settled before the next step.
  phone.wasFull = phone.isFull || (phone.wasFull && !isTidy);
  if (phone.wasFull)
    kept.push(...phone.tabs.flatMap(({ app }) => app.db.outboxAll()).map(({ id }) => id));
  for (const message of story.written) {
    if (message.excuse || story.isAccepted(message) || kept.includes(message.id)) continue;
    yield `${message.text} is neither on the disk nor at the server`;
  }
}

/** A new text may pass a file on its first upload. */
const isFirstUpload = ({ written }: Story, file: Written, text: Written): boolean =>
  file.hasFile && (file.waitsSince ?? Infinity) > written.indexOf(text);

/** Every message has arrived once and in order, unless it is excused. */
export function* everythingArrived(story: Story): Generator<string> {
  const before = new Map<string, Written[]>();
  for (const message of story.written) {
    const { chat, by, id, text, hasFile } = message;
    const { messages, privateMessages } = story.server.chat(chat);
    const copies = [...messages, ...privateMessages].filter((copy) => copy.id === id);
    if (copies.length > 1) yield `${text} arrived ${copies.length} times`;
    // A message that another device has cleared can't be deleted any more.
    const isThere = copies.some(({ kind }) => kind !== 'deleted') && isVisible(story, message);
    if (message.excuse === DISCARDED && isThere) yield `${text} was thrown away, and is there`;
    if (copies.length === 0 && !message.excuse && !message.refusal) yield `${text} never arrived`;
    const seq = acceptedAs(story, message);
    if (!seq || message.excuse) continue;
    // Order is kept per chat and writer, and separately for private messages, whose numbers can't
    // be compared with public ones.
    const key = `${chat} ${by} ${isPrivateSequence(seq)}`;
    const earlier = before.get(key) ?? [];
    before.set(key, [...earlier, message]);
    for (const other of earlier) {
      if (story.phone.isBrowser && other.app !== message.app) continue;
      // Only a text that never had to wait may overtake a file. `waitsSince` is compared with
      // places in `written`: a file waiting since 5 may be passed by the text at 4, but not by the
      // one at 6.
      const isNew = message.waitsSince === undefined && !hasFile;
      const mayPass =
        other.setbacks >= 3 || !!other.refusal || (isNew && isFirstUpload(story, other, message));
      // If the earlier message got 8 and this one 7, they arrived in the wrong order. The earlier
      // one surely has a number, since messages without one never enter `before`.
      if (!mayPass && acceptedAs(story, other)! > seq) yield `${text} arrived before ${other.text}`;
    }
  }
}

/** Saved edits are at the server, or returned to their writer. */
export function* editsAreSaved({ edits, server, app }: Story): Generator<string> {
  const pending = app.db
    .keptMap<PendingEdit>('edits')
    .all()
    .map(([, edit]) => edit);
  // A returned edit may stay in the map, as its writer has it back.
  for (const { text, isReturned } of pending) if (!isReturned) yield `"${text}" still waits`;
  for (const { chat, seq, text, excuse } of edits) {
    const { messages, privateMessages } = server.chat(chat);
    const message = [...messages, ...privateMessages].find((one) => one.seq === seq);
    const isGone = !message || message.kind === 'deleted';
    // The server has only the last text, so an edit replaced by a later one needs an `excuse`.
    // Pending edits are found by text alone, so texts must differ between edits.
    if (excuse || isGone || message.text === text || pending.some((one) => one.text === text))
      continue;
    yield `"${text}" was saved, and "${message.text}" is there`;
  }
}

/**
 * Reads the outbox both on the disk and in memory, so a message in both is reported twice. Refused
 * messages may remain.
 */
export function* nothingWaits({ phone, app }: Story): Generator<string> {
  const onDisk = phone
    .rows<{ data: string }>('SELECT data FROM outbox')
    .map(({ data }) => JSON.parse(data) as MessageRecord);
  for (const message of [...onDisk, ...app.db.outboxWaiting()]) {
    if (!message.refusal) yield `${name(message)} still waits`;
  }
}

/** The chat list equals the server's. */
export async function* chatListIsRight(story: Story): AsyncGenerator<string> {
  const answer = (await story.phone.network.see('/sync')) as SyncAnswer;
  const chats = completeChats(answer.chats);
  const held = story.state.chats;
  const known = Object.keys(held).sort().join();
  const expected = chats
    .map(({ id }) => id)
    .sort()
    .join();
  if (known !== expected) yield `the chats are ${known} instead of ${expected}`;
  for (const chat of chats) {
    const shown = held[chat.id];
    // A chat that is missing here was already reported by the comparison of ids.
    if (!shown || !chat.role) continue;
    // Takes the fields of both sides, so that one which only the app or only the server has is
    // compared too.
    for (const field of Object.keys({ ...shown, ...chat }) as (keyof ChatRecord)[]) {
      if (field === 'slow_mode' || sameJson(shown[field], chat[field])) continue;
      const values = [shown[field], chat[field]].map((value) => JSON.stringify(value));
      yield `${chat.id}: ${field} is ${values.join(' instead of ')}`;
    }
  }
}

/** The server's whole history of a chat. */
async function historyOf(story: Story, chat: string): Promise<MessageRecord[]> {
  let messages: MessageRecord[] = [];
  // Goes backwards from the newest page, each time asking for what comes before the oldest message
  // so far. 250 messages take three requests: 100, 100 and 50.
  for (let place = ''; ; place = `&before=${messages[0]!.seq}`) {
    const path = `/chats/${chat}/messages?limit=100${place}`;
    const page = (await story.phone.network.see(path)) as HistoryPageRecord;
    messages = [...completeMessages(page.messages), ...messages];
    // Without the check for an empty list, the next step would read `seq` of a message that
    // doesn't exist.
    if (!page.has_older || messages.length === 0) return messages;
  }
}

/** Leaves out what only the device knows, and quoted texts, which may have changed since. */
const comparable = ({ local_uri: _uri, reply_preview: _preview, ...message }: MessageRecord) =>
  message;

/** The window is a gapless, up-to-date part of the server's history; with `isWhole`, all of it. */
export async function* windowIsRight(
  story: Story,
  chat: string,
  isWhole = false,
): AsyncGenerator<string> {
  const { msgs, hasNewer, hasOlder, windowError, openingWindow } = story.state;
  if (openingWindow || windowError[chat]) return yield `${chat} could not be opened`;
  const history = await historyOf(story, chat);
  const mayWait = (message: MessageRecord) =>
    !!message.refusal || (hasNewer[chat] && waitsForPage(message));
  // Messages that may wait have no place in the history and would distort the length that the
  // comparisons below rely on.
  const window = (msgs[chat] ?? []).filter((message) => !mayWait(message));
  const unsent = window.find((message) => !isAccepted(message));
  if (unsent) yield `${chat} still shows ${name(unsent)}`;
  // If the window is empty or starts with an unsent message, nothing is found, and -1 becomes 0.
  const start = Math.max(
    0,
    history.findIndex(({ seq }) => seq === window[0]?.seq),
  );
  const expected = history.slice(start, start + window.length);
  const isEqual = ({ seq }: MessageRecord, at: number) => seq === expected[at]?.seq;
  if (!window.filter(isAccepted).every(isEqual)) {
    const seqs = [window, expected].map((list) => list.map(({ seq }) => seq).join(' '));
    yield `${chat} shows ${seqs.join(' instead of ')}`;
  }
  // With a history of 1 to 10 and a window of 4 to 8, `start` is 3 and 3 + 5 < 10, so both
  // `hasNewer` and `hasOlder` must be set. A flag set needlessly is a fault only with `isWhole`.
  const reachesEnd = start + window.length >= history.length;
  if (!hasNewer[chat] && !reachesEnd) yield `${chat} misses newer messages`;
  if (!hasOlder[chat] && start > 0) yield `${chat} misses older messages`;
  if (isWhole && (window.length !== history.length || hasNewer[chat] || hasOlder[chat])) {
    yield `${chat} shows ${window.length} of ${history.length} messages`;
  }
  for (const [at, message] of window.entries()) {
    const copy = expected[at];
    // A wrong number was reported above; comparing the contents of two different messages would
    // add nothing.
    if (!copy || copy.seq !== message.seq) continue;
    if (sameJson(comparable(message), comparable(copy))) continue;
    const copies = [message, copy].map((each) => JSON.stringify(comparable(each)));
    yield `${chat} ${copy.seq} is ${copies.join('\n  instead of ')}`;
  }
}

/** Nothing of another account is in memory or on the disk. */
export function* nobodyElseIsHere(story: Story): Generator<string> {
  const others = Object.keys(MEMBERS).filter((chat) => !MEMBERS[chat]!.includes(story.person));
  // The quotes keep a chat's id from matching inside a longer one.
  const traces = [...others.map((chat) => `"${chat}"`), ...others.map((chat) => `${chat} 1`)];
  // Columns that hold JSON are escaped when the rows become JSON again. Undoing this lets the
  // quoted ids match there too.
  const places = {
    memory: JSON.stringify(story.state),
    ...Object.fromEntries(
      ['kv', 'chats', 'messages', 'outbox'].map((table) => [
        table,
        JSON.stringify(story.phone.rows(`SELECT * FROM ${table}`)).replaceAll('\\"', '"'),
      ]),
    ),
  };
  for (const [place, content] of Object.entries(places)) {
    for (const trace of traces) if (content.includes(trace)) yield `${trace} is left in ${place}`;
  }
}

/** After signing out, the device has nothing of the account. */
export function* nothingIsLeft(story: Story): Generator<string> {
  const { phone } = story;
  for (const table of ['chats', 'messages', 'outbox', 'private_request_outbox']) {
    // A missing database or table gives no rows, and so counts as empty.
    const rows = phone.rows(`SELECT * FROM ${table}`).length;
    if (rows > 0) yield `${rows} rows are left in ${table}`;
  }
  for (const { k, v } of phone.rows<{ k: string; v: string }>('SELECT k, v FROM kv')) {
    // A setting may keep its row, but only with the value null.
    if (v !== 'null') yield `the setting ${k} is left: ${v}`;
  }
  for (const secret of phone.secrets.keys()) {
    // `device_id` belongs to the device rather than the account, and may outlast it.
    if (secret !== 'device_id') yield `the secret ${secret} is left`;
  }
  for (const file of phone.keptFiles()) yield `${file} is left`;
}
