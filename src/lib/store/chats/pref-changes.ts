import type { ChatRecord } from '../../records';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';

type Pref = 'muted' | 'mute' | 'notify_only' | 'pinned' | 'anonymous';

/**
 * The latest change of a setting. It gets a new version when it starts and when its request ends,
 * so that an answer requested earlier can't restore the old setting.
 */
interface LatestChange {
  version: number;
  pending: boolean;
  /** The values the server last confirmed. Those shown before this change may be unconfirmed. */
  confirmed: Partial<ChatRecord>;
}
const changes = sessionMap<string, Map<Pref, LatestChange>>();
let counter = 0;

const nextVersion = () => {
  counter += 1;
  return counter;
};

/** Read it before requesting a chat record. */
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
  /** Call it when the server has accepted the change. */
  confirm: () => void;
  /** The values to restore after a failure, without settings that were changed again since. */
  before: () => Partial<ChatRecord>;
  /** Call it when the request has ended. */
  end: () => void;
}

/** Call it before showing the new settings. */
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
