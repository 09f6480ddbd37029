/** What the tabs of a browser tell each other: who is signed in, and changed settings. */
import { dateNow } from './time';

const accounts = new BroadcastChannel('kelvor-account');

try {
  // Older builds delete all data that doesn't match this entry, which browsers write too late.
  localStorage.removeItem('account');
} catch {
  // without localStorage there is no entry
}

/** Tells the other tabs which account is signed in now. */
export const tellAccount = (id: string | null): void => accounts.postMessage(id);

/** Reloads the tab after the device's account has changed. */
export const reloadTab = (): void => window.location.reload();

/**
 * Reloads the tab when another tab signs out, or signs in to another account. `current` returns
 * undefined while the account is unknown.
 */
export function followAccount(current: () => string | null | undefined): void {
  accounts.onmessage = ({ data }) => {
    const held = current();
    if (held !== undefined && held !== data) reloadTab();
  };
}

const settings = new BroadcastChannel('kelvor-settings');

interface SettingChange {
  key: string;
  value: unknown;
  was?: unknown;
  /** Missing in messages from tabs that still run an older build. */
  at?: number;
}

/** When each setting last changed, in this tab or another. */
const changedAt = new Map<string, number>();
let latest = 0;
/** The time of the change that this tab is reacting to. */
let cause: number | undefined;

/** Sends a changed setting to the other tabs. `was`: the value that this tab has deleted. */
export function tellSetting(key: string, value: unknown, was?: unknown): void {
  // A tab that slept reacts late: what others have changed since is newer than its reaction.
  const now = cause ?? Math.max(latest, dateNow());
  const at = now + Math.random(); // so that no two tabs name the same time
  latest = Math.max(latest, at);
  changedAt.set(key, at);
  settings.postMessage({ key, value, was, at } satisfies SettingChange);
}

/**
 * Reports changes made in other tabs. When two tabs change a setting at the same moment, both keep
 * the later value. If each took over the other's, neither would write its own.
 */
export function followSettings(
  listener: (key: string, value: unknown, was?: unknown) => void,
): void {
  settings.onmessage = ({ data }: MessageEvent<SettingChange>) => {
    const { key, value, was, at = Math.max(latest, dateNow()) } = data;
    if (at < (changedAt.get(key) ?? 0)) return;
    latest = Math.max(latest, at);
    changedAt.set(key, at);
    cause = at;
    try {
      listener(key, value, was);
    } finally {
      cause = undefined;
    }
  };
}
