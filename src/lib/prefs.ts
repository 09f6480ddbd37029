/** The user's settings on this device. */
import { create } from 'zustand';
import { followSetting, kvGet, kvSet } from './db';

export interface FolderRecord {
  id: string;
  name: string;
  /** Ids of the chats in it. */
  chats: string[];
}

/** The settings of the chat settings screen, which can be reset together. */
export interface ChatPrefsRecord {
  /** Size of message texts, before the interface scale. */
  textSize: number;
  /** Radius of a bubble's corners. */
  corner: number;
  wallpaper: 'doodle' | 'plain';
  /** Lines of a row in the chat list. */
  chatLines: 2 | 3;
  /** Shows the chat's folder in rows of the chat list. */
  folderTags: boolean;
  /** The Return key sends the message. */
  enterSends: boolean;
}

export interface PrefsRecord extends ChatPrefsRecord {
  /** Saves photos of others to the gallery when they are opened. */
  autoSave: boolean;
  autoplayGif: boolean;
  autoplayVideo: boolean;
  dataSaver: boolean;
  reduceMotion: boolean;
  /** Shows a notice inside the app for messages in other chats. */
  inAppToast: boolean;
  folders: FolderRecord[];
  /** Emoji, or ":id:" for a custom one, latest first. */
  recentEmoji: string[];
  /** Senders whose messages the user has hidden, by chat. */
  hiddenSenders: Record<string, string[]>;
}

export const CHAT_PREF_DEFAULTS: ChatPrefsRecord = {
  textSize: 15.5,
  corner: 16,
  wallpaper: 'doodle',
  chatLines: 2,
  folderTags: false,
  enterSends: false,
};

export const PREF_DEFAULTS: PrefsRecord = {
  ...CHAT_PREF_DEFAULTS,
  autoSave: false,
  autoplayGif: true,
  autoplayVideo: false,
  dataSaver: false,
  reduceMotion: false,
  inAppToast: true,
  folders: [],
  recentEmoji: [],
  hiddenSenders: {},
};

const PREFS_KEY = 'prefs';
const RECENT_EMOJI_KEPT = 24;

export const usePrefs = create<PrefsRecord>(() => ({
  ...PREF_DEFAULTS,
  ...kvGet<Partial<PrefsRecord>>(PREFS_KEY),
}));

followSetting(PREFS_KEY, (prefs) => usePrefs.setState(prefs as PrefsRecord));

/** Replaces whole fields: to change one folder, pass all folders. */
export function setPrefs(patch: Partial<PrefsRecord>): void {
  usePrefs.setState(patch);
  kvSet(PREFS_KEY, usePrefs.getState());
}

export function pushRecentEmoji(emoji: string): void {
  const others = usePrefs.getState().recentEmoji.filter((one) => one !== emoji);
  setPrefs({ recentEmoji: [emoji, ...others].slice(0, RECENT_EMOJI_KEPT) });
}
