/*
 * Types the sending of reports on chats, messages and users, and the list in which a chat's team
 * reads them and marks them done. `teamReportNeeds` checks that list; the other two calls answer
 * without content.
 */
import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

export type ReportReason =
  | 'child_safety'
  | 'spam'
  | 'abuse'
  | 'sexual'
  | 'violence'
  | 'scam'
  | 'bullying'
  | 'swearing'
  | 'racism'
  | 'religious'
  | 'off_topic'
  | 'talks_too_much'
  | 'other';

/** A report as the chat's team sees it, without the reporter's name. */
export interface TeamReportRecord {
  id: AnyId;
  reason?: ReportReason | null;
  admin_status: 'open' | 'done';
  created_at?: number | null;
  target_kind: 'message' | 'user';
  /** For a reported user. */
  target_id?: string | null;
  /** Whose message it is. */
  target_name?: string | null;
  seq?: number | null;
  preview?: string | null;
  comment?: string | null;
}

export interface ReportCalls {
  'POST /reports': {
    body: {
      id: string;
      target_kind: 'chat' | 'message' | 'user';
      target_id: string;
      chat_id?: string;
      seq?: number;
      reason: ReportReason;
      /**
       * Required, so a report without a comment sends an empty string.
       */
      comment: string;
      scope?: 'admins';
      also_platform?: boolean;
    };
    answer: Done;
    repeat: 'with its id';
  };
  'GET /chats/:id/reports': { answer: { reports: TeamReportRecord[] } };
  'POST /chats/:id/reports/:report': {
    /**
     * States the wanted result instead of toggling, so a repeat does no harm; false opens the
     * report again.
     */
    body: { done: boolean };
    answer: Done;
    repeat: 'until answered';
  };
}

/**
 * Without an `id` a report couldn't be marked, so it is dropped. Damage in the other named fields
 * only turns them into null. A `reason` outside the list passes, as only text is asked for.
 */
const teamReportNeeds = {
  id: 'id',
  reason: ['perhaps', 'text'],
  created_at: ['perhaps', 'number'],
  target_id: ['perhaps', 'text'],
  seq: ['perhaps', 'number'],
} satisfies Need<TeamReportRecord>;

export const reportAnswers = {
  'GET /chats/:id/reports': { reports: [teamReportNeeds] },
} satisfies Needs<ReportCalls>;
