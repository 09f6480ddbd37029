import type { ChatRecord } from '../../records';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';

type Pref = 'muted' | 'mute' | 'notify_only' | 'pinned' | 'anonymous';

/**
 * The latest change of a setting gets a number as it starts and another as its request ends, so that an answer
 * requested before that can't bring the old setting back.
 */
interface LatestChange {
  version: number;
  pending: boolean;
  /** What the server last confirmed: the settings before this change may have been a guess themselves. */
  confirmed: Partial<ChatRecord>;
}
const changes = sessionMap<string, Map<Pref, LatestChange>>();
let counter = 0;

const nextVersion = () => {
  counter += 1;
  return counter;
};

/** To be noted before a chat record is requested. */
export const prefVersionNow = (): number => counter;

/** The held settings that are newer than a chat record requested at that version. */
export function prefsChangedSince(chat: ChatRecord, version: number): Partial<ChatRecord> {
  const changed = [...(changes.get(chat.id) ?? [])].filter(
    ([, change]) => change.pending || change.version > version,
  );
  return Object.fromEntries(changed.map(([name]) => [name, chat[name]]));
}

export const forgetPrefChanges = (chatId: string): void => {
  changes.delete(chatId);
};

interface PrefChange {
  /** The server has taken it. */
  confirm: () => void;
  /** What the settings go back to; those that were changed again since stay. */
  before: () => Partial<ChatRecord>;
  /** Its request is over. */
  end: () => void;
}

/** To be called before the new settings are shown. */
export function beginPrefChange(chatId: string, next: Partial<ChatRecord>): PrefChange {
  const held = state().chats[chatId];
  const names = Object.keys(next) as Pref[];
  const ofChat = changes.get(chatId) ?? new Map<Pref, LatestChange>();
  changes.set(chatId, ofChat);
  const confirmed = names.map((name) => {
    const earlier = ofChat.get(name);
    return [name, earlier?.pending ? earlier.confirmed[name] : held?.[name]];
  });
  const change: LatestChange = {
    version: nextVersion(),
    pending: true,
    confirmed: Object.fromEntries(confirmed),
  };
  for (const name of names) ofChat.set(name, change);
  return {
    confirm() {
      for (const name of names) {
        const later = ofChat.get(name);
        if (later !== change) Object.assign(later!.confirmed, { [name]: next[name] });
      }
    },
    before() {
      const latest = names.filter((name) => changes.get(chatId)?.get(name) === change);
      return Object.fromEntries(latest.map((name) => [name, change.confirmed[name]]));
    },
    end() {
      change.pending = false;
      change.version = nextVersion();
    },
  };
}
