import type { MessageRecord } from './message';

export interface HistoryPageRecord {
  messages: MessageRecord[];
  has_older?: boolean;
  has_newer?: boolean;
  pins?: number[];
  has_private?: boolean;
  changed?: MessageRecord[];
  /** A text means that the server keeps a change feed for the chat. */
  change_cursor?: string;
  change_reset?: boolean;
  change_has_more?: boolean;
}

export interface MentionSnapshot {
  unread_seqs: number[];
  unread_count: number;
}

export interface MentionPageRecord extends MentionSnapshot {
  messages: MessageRecord[];
  has_older: boolean;
}

export interface ReadAnswer {
  last_read_seq: number;
}

export interface HistoryCalls {
  'GET /chats/:id/messages': HistoryPageRecord;
  'POST /chats/:id/clear': { cleared_seq: number };
  'POST /chats/:id/read': ReadAnswer;
  'GET /chats/:id/mentions': MentionPageRecord;
  'POST /chats/:id/mentions/read': MentionSnapshot;
}
