import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

/**
 * Number or string, as the server sends it; a vote must send it back unchanged. All option ids of a
 * poll have the same type.
 */
export type PollOptionId = string | number;

export interface PollOptionRecord {
  id: PollOptionId;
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
  /** Null or 0 means no end. */
  closes_at: number | null;
  closed: boolean;
  my_votes: PollOptionId[];
  /** The right answer of a quiz, once the user may know it. */
  correct: PollOptionId | null;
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
  /** The index of the right answer in `options`, for a quiz. */
  correct?: number;
  explanation: string;
  /** In seconds; 0 for no end. */
  duration: 0 | 300 | 3600 | 28800 | 86400 | 259200 | 604800;
}

export interface VotersAnswer {
  options: { id: AnyId; text: string; voters: { id: string; name: string }[] }[];
}

export interface PollCalls {
  'POST /chats/:id/polls': {
    body: PollInput;
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/messages/:seq/voters': { answer: VotersAnswer };
}

const votersNeeds = {
  options: [{ id: 'id', text: 'text', voters: [{ id: 'text', name: 'text' }] }],
} satisfies Need<VotersAnswer>;

export const pollAnswers = {
  'GET /chats/:id/messages/:seq/voters': votersNeeds,
} satisfies Needs<PollCalls>;
