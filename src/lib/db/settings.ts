import { isDesktop } from '@/platform/desktop';
import {
  reloadTab,
  followAccount,
  followSettings,
  tellAccount,
  tellSetting,
} from '@/platform/tab-news';
import { sameJson } from '../same-json';
import { flushWrites, queueWrite, receiveSettings, writeNow } from './database';
import { entriesOf, isOldMap, type SettingRow } from './old-maps';
import { ownMark, sessionMark, setOwnMark } from './session-mark';

export const INTERFACE_FONT_KEY = 'interfaceFontPercent';
export const MEDIA_CACHE_LIMIT_KEY = 'viewedMediaLimitMb';

/** Settings of the device, not of the account. */
export const DEVICE_KEYS: readonly string[] = [
  INTERFACE_FONT_KEY,
  MEDIA_CACHE_LIMIT_KEY,
  ...(isDesktop ? ['desktop.list', 'desktop.info', 'desktop.zoom'] : []),
];

const ACCOUNT_KEY = 'me';
/** Holds the mark of the session that the database belongs to. Earlier builds stored none. */
const SESSION_KEY = 'session';
const NOBODY = '';

/** Values read or set in this run. */
const parsed = new Map<string, unknown>();
/** Stored JSON of the keys that haven't been read in this run. */
const raw = new Map<string, string>();

/** Whether a setting was deleted before the database opened: its stored row is then ignored. */
let isForgotten = (_key: string): boolean => false;

let isRead = false;

/** Unreadable JSON counts as not set. */
function parse<T>(text: string | undefined): T | null {
  try {
    return text === undefined ? null : (JSON.parse(text) as T);
  } catch {
    return null;
  }
}

async function hasEnded(session: string | null): Promise<boolean> {
  if (session === (await ownMark())) return false;
  const current = await sessionMark(); // may have changed since this tab began
  return current !== undefined && current !== session;
}

receiveSettings(async (rows) => {
  const session = rows.find(({ k }) => k === SESSION_KEY)?.v;
  const isForeign = session !== undefined && (await hasEnded(parse(session)));
  if (!isRead) {
    // An older build may have run after this one. If an entry has two rows, the later one counts.
    for (const { k, v } of rows.flatMap((row) => (isOldMap(row) ? entriesOf(row) : [row]))) {
      const isOurs = !isForeign || DEVICE_KEYS.includes(k);
      if (isOurs && !parsed.has(k) && !isForgotten(k)) raw.set(k, v);
    }
    if (!isForeign) splitOnDisk(rows.filter(isOldMap));
  }
  isRead = true;
  return isForeign ? deletionOfSession(session) : [];
});

/** A small setting, from memory; null when it is not set. */
export function kvGet<T>(key: string): T | null {
  if (parsed.has(key)) return (parsed.get(key) ?? null) as T | null;
  const text = raw.get(key);
  if (text === undefined) return null;
  const value = parse<T>(text);
  raw.delete(key);
  parsed.set(key, value);
  return value;
}

/** The keys of all settings that start with `prefix`. */
export const kvKeys = (prefix: string): string[] =>
  [...parsed.keys(), ...raw.keys()].filter((key) => key.startsWith(prefix));

/** Whether any setting contains exactly this text. */
export function isTextKept(text: string): boolean {
  const words = JSON.stringify(text);
  const texts = [...raw.values(), ...Array.from(parsed.values(), (value) => JSON.stringify(value))];
  return texts.some((json) => json?.includes(words));
}

type Follower = (value: unknown, key: string, was?: unknown) => void;
const followers = new Map<string, Follower>();

/**
 * Follows changes of a setting in other tabs. Needed for settings that are visible or hold a
 * collection: this tab's next write would otherwise undo the other tab's. A key that ends in ":"
 * stands for all keys that start with it.
 */
export function followSetting(key: string, follower: Follower): void {
  followers.set(key, follower);
}

function hold(key: string, value: unknown): void {
  raw.delete(key);
  parsed.set(key, value);
}

followSettings((key, value, was) => {
  const isNewer = was !== undefined && !sameJson(kvGet(key), was);
  if (!isNewer) hold(key, value); // the other tab hasn't deleted a newer value either
  const follower = followers.get(key) ?? followers.get(key.slice(0, key.indexOf(':') + 1));
  follower?.(value, key, was);
});

/** The statement that writes a setting's current value; skipped if that changes before. */
export function settingWrite(key: string) {
  const value = kvGet(key);
  return {
    sql: 'INSERT OR REPLACE INTO kv (k, v) VALUES (?, ?)',
    params: [key, JSON.stringify(value)],
    when: () => kvGet(key) === value,
    keep: settingWriteKey(key),
  };
}

/** Changes the setting in memory at once and on disk soon; null removes it. */
export function kvSet(key: string, value: unknown): void {
  const before = accountId();
  hold(key, value);
  if (followers.has(key)) tellSetting(key, value);
  if (key === ACCOUNT_KEY) void noteOwner(value, before);
  queueWrite(settingWriteKey(key), settingWrite(key));
}

async function noteOwner(account: unknown, before: string | null): Promise<void> {
  const own = await ownMark();
  const mark = await sessionMark();
  const isOver = (!!own && mark !== own) || kvGet(ACCOUNT_KEY) !== account;
  if (isOver) return; // the session has ended in another tab, or in this one
  tellAccount(accountId());
  if (!mark || kvGet(SESSION_KEY) === NOBODY) return;
  setOwnMark(mark);
  // An earlier build has left another user's data without a mark: the next start deletes them.
  const isForeign = before !== null && String(before) !== String(accountId());
  kvKeep(SESSION_KEY, isForeign ? NOBODY : mark);
  if (isForeign) flushWrites().then(reloadTab, () => undefined);
}

const settingDeletion = (key: string) => ({
  ...settingWrite(key),
  sql: 'DELETE FROM kv WHERE k = ?',
  params: [key],
});

/** Like `kvSet` with null, but leaves no row. */
export function kvDelete(key: string): void {
  hold(key, null);
  queueWrite(settingWriteKey(key), settingDeletion(key));
}

/** One transaction, so that a crash leaves either the maps or all of their entries. */
function splitOnDisk(oldMaps: readonly SettingRow[]): void {
  if (oldMaps.length === 0) return;
  const keys = oldMaps.flatMap(entriesOf).map(({ k }) => k);
  const entries = keys.filter((key) => kvGet(key) !== null).map(settingWrite);
  const deletions = oldMaps.map(({ k }) => settingDeletion(k));
  writeNow(...entries, ...deletions).catch(() => undefined); // with a full disk, retried later
}

/** For an answer that is fetched repeatedly: writes it only if it has changed. */
export function kvKeep(key: string, value: unknown): void {
  if (JSON.stringify(kvGet(key)) !== JSON.stringify(value ?? null)) kvSet(key, value);
}

export const accountId = (): string | null => kvGet<{ id: string }>(ACCOUNT_KEY)?.id ?? null;

followAccount(() => (isRead ? accountId() : undefined));

export const deletionOfSettingsBut = (kept: readonly string[]) => ({
  sql: `DELETE FROM kv WHERE k NOT IN (${kept.map(() => '?').join(', ')})`,
  params: [...kept],
});

/**
 * Deletes what an ended session left behind. Each statement checks the stored mark, because another
 * tab may have done this and signed in meanwhile.
 */
function deletionOfSession(session: string) {
  const isStillThere = `(SELECT v FROM kv WHERE k = '${SESSION_KEY}') = ?`;
  const params = [session];
  const settings = deletionOfSettingsBut(DEVICE_KEYS);
  return [
    { sql: `DELETE FROM chats WHERE ${isStillThere}`, params },
    { sql: `DELETE FROM messages WHERE ${isStillThere}`, params },
    { sql: `DELETE FROM outbox WHERE ${isStillThere}`, params },
    { sql: `UPDATE private_request_outbox SET ready = 0 WHERE ${isStillThere}`, params },
    // Last, because it deletes the mark that the others check.
    { sql: `${settings.sql} AND ${isStillThere}`, params: [...settings.params, session] },
  ];
}

export const settingWriteKey = (key: string): string => `kv:${key}`;

export function forgetSettingsBut(kept: readonly string[]): void {
  setOwnMark(null);
  isForgotten = (key) => !kept.includes(key);
  for (const held of [parsed, raw]) {
    for (const key of held.keys()) if (!kept.includes(key)) held.delete(key);
  }
}
