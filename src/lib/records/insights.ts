import type { Need, Needs } from './needs';

/** How a community did over some days. */
export interface InsightsRecord {
  members: {
    total: number;
    joins: number;
    leaves: number;
    active_week?: number | null;
    pending_requests?: number | null;
  };
  messages: {
    total: number;
    per_day: number;
    /** Counted by the kind of message. */
    kinds: Record<string, number>;
    bot_replies?: number | null;
  };
  online_now: number;
  /** Each day, the most recent one last; `date` is "2026-03-09". */
  series: { date: string; messages: number }[];
  /** Messages in each hour of the day, in the time zone that was asked for. */
  hours: number[];
  top_senders: { id: string; name: string; messages: number }[];
  top_messages: {
    seq: number;
    text?: string | null;
    kind: string;
    sender?: string | null;
    reactions: number;
  }[];
  /** Only where the community belongs to a course. */
  course?: { viewers: number; completed_lessons: number; watch_minutes: number } | null;
}

export interface InsightsCalls {
  'GET /chats/:id/insights': {
    query: { days: 7 | 30 | 90; tz: number };
    answer: InsightsRecord;
  };
}

const insightsNeeds = {
  members: {
    total: 'number',
    joins: 'number',
    leaves: 'number',
    active_week: ['perhaps', 'number'],
    pending_requests: ['perhaps', 'number'],
  },
  messages: { total: 'number', per_day: 'number', kinds: {}, bot_replies: ['perhaps', 'number'] },
  online_now: 'number',
  series: ['every', { date: 'text', messages: 'number' }],
  hours: ['every', 'number'],
  top_senders: [{ id: 'text', name: 'text', messages: 'number' }],
  top_messages: [
    { seq: 'number', text: ['perhaps', 'text'], sender: ['perhaps', 'text'], reactions: 'number' },
  ],
  course: ['perhaps', { viewers: 'number', completed_lessons: 'number', watch_minutes: 'number' }],
} satisfies Need<InsightsRecord>;

export const insightsAnswers = {
  'GET /chats/:id/insights': insightsNeeds,
} satisfies Needs<InsightsCalls>;
