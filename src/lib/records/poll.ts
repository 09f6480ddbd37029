import type { MessageAnswer } from './message';

export interface PollOptionRecord {
  id: string;
  text: string;
  /** Null while the counts are withheld. */
  votes: number | null;
}

export interface PollRecord {
  options: PollOptionRecord[];
  total: number;
  multiple: boolean;
  quiz: boolean;
  anonymous: boolean;
  closes_at: number | null;
  closed: boolean;
  my_votes: string[];
  correct: string | null;
  explanation: string;
  revealed: boolean;
  can_close: boolean;
}

export interface VotersAnswer {
  options: { id: string; text: string; voters: { id: string; name: string }[] }[];
}

export interface PollCalls {
  'POST /chats/:id/polls': MessageAnswer;
  'POST /chats/:id/messages/:seq/vote': MessageAnswer;
  'POST /chats/:id/messages/:seq/poll-close': MessageAnswer;
  'GET /chats/:id/messages/:seq/voters': VotersAnswer;
}
