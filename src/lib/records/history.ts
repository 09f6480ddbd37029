/*
 * Types the calls for a chat's messages, its mentions and how far it has been read. The page
 * records are generic: by default they hold whole messages, but the calls use `Incomplete`, since
 * fields may be missing until they are filled in on arrival. The tables therefore ask for nothing
 * but `id` in a message.
 */
import type { Incomplete } from './incomplete';
import type { MessageRecord } from './message';
import type { Need, Needs } from './needs';

export interface HistoryPageRecord<Message = MessageRecord> {
  messages: Message[];
  has_older?: boolean;
  has_newer?: boolean;
  pins?: number[] | null;
  has_private?: boolean;
  changed?: Message[];
  /** A string means that the server keeps a change feed for the chat. */
  change_cursor?: string;
  /**
   * Comes with the change feed, as do `changed` and `change_has_more`. The cursor of one answer
   * can go back as `change_cursor` in the next query.
   */
  change_reset?: boolean;
  change_has_more?: boolean;
}

export interface MentionSnapshot {
  unread_seqs: number[];
  /**
   * Sent beside `unread_seqs`; the types don't tie it to the length of that list.
   */
  unread_count: number;
}

export interface MentionPageRecord<Message = MessageRecord> extends MentionSnapshot {
  messages: Message[];
  has_older: boolean;
}

export interface ReadAnswer {
  last_read_seq?: number;
}

export interface HistoryCalls {
  'GET /chats/:id/messages': {
    query: {
      limit: number;
      sender?: string;
      around?: number;
      before?: number;
      after?: number;
      change_cursor?: string;
      changed_since?: number;
      min_seq?: number;
    };
    answer: HistoryPageRecord<Incomplete<MessageRecord>>;
  };
  'POST /chats/:id/clear': { answer: { cleared_seq?: number | null }; repeat: 'after a look' };
  'POST /chats/:id/read': { body: { seq: number }; answer: ReadAnswer; repeat: 'freely' };
  'GET /chats/:id/mentions': {
    query: { before?: number; limit?: number; unread?: '1' };
    answer: MentionPageRecord<Incomplete<MessageRecord>>;
  };
  'POST /chats/:id/mentions/read': {
    /**
     * The compiler accepts any mix of these fields, even none. The answer is a fresh snapshot
     * without messages, enough to update the unread marks.
     */
    body: { seqs?: number[]; all?: true; up_to?: number };
    answer: MentionSnapshot;
    repeat: 'freely';
  };
}

const historyPageNeeds = {
  messages: [{ id: 'text' }],
  pins: ['perhaps', ['number']],
} satisfies Need<HistoryPageRecord<Incomplete<MessageRecord>>>;

const mentionPageNeeds = {
  messages: [{ id: 'text' }],
  unread_seqs: ['number'],
  unread_count: 'number',
} satisfies Need<MentionPageRecord<Incomplete<MessageRecord>>>;

const mentionSnapshotNeeds = {
  unread_seqs: ['number'],
  unread_count: 'number',
} satisfies Need<MentionSnapshot>;

export const historyAnswers = {
  'GET /chats/:id/messages': historyPageNeeds,
  'POST /chats/:id/clear': { cleared_seq: ['perhaps', 'number'] },
  'POST /chats/:id/read': null,
  'GET /chats/:id/mentions': mentionPageNeeds,
  'POST /chats/:id/mentions/read': mentionSnapshotNeeds,
} satisfies Needs<HistoryCalls>;
