import { followAccount, followSettings, nameAccount, tellSetting } from '@/platform/sqlite-tabs';
import { queueWrite, receiveSettings } from './database';

export const INTERFACE_FONT_KEY = 'interfaceFontPercent';
export const MEDIA_CACHE_LIMIT_KEY = 'viewedMediaLimitMb';

/** Values read or set in this run. */
const parsed = new Map<string, unknown>();
/** Texts as the database holds them, of keys nobody has asked for yet. */
const raw = new Map<string, string>();

/** Settings forgotten before the database could be opened: what it still holds of them doesn't count. */
let isForgotten = (_key: string): boolean => false;

let isRead = false;

receiveSettings((rows) => {
  isRead = true;
  for (const { k, v } of rows) if (!parsed.has(k) && !isForgotten(k)) raw.set(k, v);
});

/** A small setting, from memory; null when it is not set. */
export function kvGet<T>(key: string): T | null {
  if (parsed.has(key)) return (parsed.get(key) ?? null) as T | null;
  const text = raw.get(key);
  if (text === undefined) return null;
  let value: T | null = null;
  try {
    value = JSON.parse(text) as T;
  } catch {
    // counts as not set
  }
  raw.delete(key);
  parsed.set(key, value);
  return value;
}

type Follower = (value: unknown) => void;
const followers = new Map<string, Follower>();

/**
 * For a setting that shows, or that holds many things at once: a tab must know of what another tab changes in it, or
 * would write that away with its own next change.
 */
export function followSetting(key: string, follower: Follower): void {
  followers.set(key, follower);
}

function hold(key: string, value: unknown): void {
  raw.delete(key);
  parsed.set(key, value);
}

followSettings((key, value) => {
  hold(key, value);
  followers.get(key)?.(value);
});

/** Writes a setting as it is held. */
export const settingWrite = (key: string) => ({
  sql: 'INSERT OR REPLACE INTO kv (k, v) VALUES (?, ?)',
  params: [key, JSON.stringify(kvGet(key))],
});

/** Holds the value at once and writes it soon; null forgets the setting. */
export function kvSet(key: string, value: unknown): void {
  hold(key, value);
  if (followers.has(key)) tellSetting(key, value);
  if (key === ACCOUNT_KEY) nameAccount(accountId());
  queueWrite(settingWriteKey(key), settingWrite(key));
}

/** For the latest answer to a question that is asked again and again: it is written when it is another one. */
export function kvKeep(key: string, value: unknown): void {
  if (JSON.stringify(kvGet(key)) !== JSON.stringify(value ?? null)) kvSet(key, value);
}

const ACCOUNT_KEY = 'me';
export const accountId = (): string | null => kvGet<{ id: string }>(ACCOUNT_KEY)?.id ?? null;

followAccount(() => (isRead ? accountId() : undefined));

export const settingWriteKey = (key: string): string => `kv:${key}`;

export function forgetSettingsBut(kept: readonly string[]): void {
  isForgotten = (key) => !kept.includes(key);
  for (const held of [parsed, raw]) {
    for (const key of held.keys()) if (!kept.includes(key)) held.delete(key);
  }
}
