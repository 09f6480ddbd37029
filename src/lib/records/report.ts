import type { Done } from './calls';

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

/** A report as the chat's team sees it: it never names who made it. */
export interface TeamReportRecord {
  id: string;
  reason: ReportReason;
  admin_status: 'open' | 'done';
  created_at: number;
  target_kind: 'message' | 'user';
  target_id: string;
  target_name?: string;
  seq?: number;
  preview?: string;
  comment: string;
}

export interface ReportCalls {
  'POST /reports': Done;
  'GET /chats/:id/reports': { reports: TeamReportRecord[] };
  'POST /chats/:id/reports/:report': Done;
}
