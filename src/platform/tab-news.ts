/** What the tabs of a browser tell each other: who is signed in, and changed settings. */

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

/** Sends a changed setting to the other tabs. `was`: the value that this tab has deleted. */
export const tellSetting = (key: string, value: unknown, was?: unknown): void =>
  settings.postMessage({ key, value, was });

export function followSettings(
  listener: (key: string, value: unknown, was?: unknown) => void,
): void {
  settings.onmessage = ({ data }: MessageEvent<{ key: string; value: unknown; was?: unknown }>) =>
    listener(data.key, data.value, data.was);
}
