import type { MessageAnswer } from './message';

export interface PollOptionRecord {
  id: string;
  text: string;
  /** Null or missing while the counts are withheld. */
  votes?: number | null;
}

/** The question is the message's text. */
export interface PollRecord {
  options: PollOptionRecord[];
  /** How many voted. */
  total: number;
  multiple: boolean;
  quiz: boolean;
  anonymous: boolean;
  /** Null or 0: it doesn't end by itself. */
  closes_at: number | null;
  closed: boolean;
  my_votes: string[];
  /** The right answer of a quiz, once the user may know it. */
  correct: string | null;
  explanation: string;
  /** The counts can be seen before voting. */
  revealed: boolean;
  can_close: boolean;
}

/** A new poll. */
export interface PollInput {
  question: string;
  options: string[];
  anonymous: boolean;
  multiple: boolean;
  quiz: boolean;
  /** The place of the right answer among the options of a quiz. */
  correct?: number;
  explanation: string;
  /** In seconds; 0 for no end. */
  duration: number;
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
