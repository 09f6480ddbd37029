/*
 * Gathers the changes of several live events and hands them to the state as one update. Reads
 * return the batch's own changes first, then the state found at the start, so later events build
 * on earlier ones before `publish` runs.
 */
import { saveChatChanges } from '../../db';
import type { ChatRecord } from '../../records';
import { updateChatIndex } from '../chats/chat-index';
import { publish, state, type StoreState } from '../state';

type LiveField = 'typing' | 'msgs' | 'hasOlder' | 'hasNewer' | 'unreadMentionSeqs';

/** The changes of one batch of live events, collected for one state update. */
export interface LiveBatch {
  /** The state that the batch found. */
  readonly before: StoreState;
  chat(chatId: string): ChatRecord | undefined;
  /**
   * Replaces the whole record, so derive it from `chat()`; a copy from `before` would undo earlier
   * changes.
   */
  setChat(chat: ChatRecord): void;
  get<Field extends LiveField>(field: Field, chatId: string): StoreState[Field][string] | undefined;
  set<Field extends LiveField>(
    field: Field,
    chatId: string,
    value: StoreState[Field][string],
  ): void;
  publish(): void;
}

export function liveBatch(): LiveBatch {
  const before = state();
  const chats = new Map<string, ChatRecord>();
  const maps: { [Field in LiveField]?: Record<string, StoreState[Field][string]> } = {};
  return {
    before,
    chat: (chatId) => chats.get(chatId) ?? before.chats[chatId],
    setChat: (chat) => chats.set(chat.id, chat),
    get: (field, chatId) => (maps[field] ?? before[field])[chatId],
    set(field, chatId, value) {
      // Copied on the first change only, which leaves `before` intact. The copy has every chat's
      // entry, so one set to undefined also reads as undefined.
      const map = maps[field] ?? { ...before[field] };
      map[chatId] = value;
      maps[field] = map;
    },
    publish() {
      const changed = [...chats.values()];
      if (changed.length > 0) saveChatChanges(changed);
      if (changed.length === 0 && Object.keys(maps).length === 0) return;
      publish({ ...maps, ...(changed.length > 0 && updateChatIndex(before, changed)) });
    },
  };
}
