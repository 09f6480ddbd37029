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
