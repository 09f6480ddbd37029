import type { ChatRecord } from './chat';
import type { Done, YesNo } from './contract';
import type { AnyId } from './ids';
import type { MessageRecord } from './message';
import type { Need, Needs } from './needs';
import type { ReportReason } from './report';

/** A report as the staff see it, without the reporter's name or the attachments. */
export interface PlatformReportRecord {
  id: AnyId;
  /** Newer servers may send others. */
  reason: ReportReason | (string & {});
  chat_title?: string;
  /** The author of the reported message. */
  sender_name?: string;
  text?: string;
  has_media?: YesNo;
  comment?: string;
  can_remove: boolean;
  can_suspend: boolean;
}

export type ReportAction = 'remove' | 'suspend' | 'dismiss';

export interface SearchHitRecord {
  chat: Pick<ChatRecord, 'id'> & Partial<Pick<ChatRecord, 'title' | 'visibility'>>;
  message: Omit<ReviewedMessage, 'kind'>;
}

/** One batch of a search through all communities. */
export interface SearchBatch {
  hits: SearchHitRecord[];
  /** Communities that this batch covered. */
  scanned: number;
  /** The offset of the next batch; null after the last. */
  next?: number | null;
}

/** How a staff member used the right to read all chats. */
export interface AccessLogRecord {
  id: AnyId;
  action: 'search' | 'open' | 'delete' | (string & {});
  /** For searches. */
  q?: string;
  hits?: number | null;
  /** For all other actions. */
  chat_title?: string;
  at?: number | null;
  admin_name?: string;
}

/** A message as staff read it without being members. */
export interface ReviewedMessage extends Pick<MessageRecord, 'kind'> {
  created_at?: number | null;
  seq: number;
  sender?: { name: string } | null;
  /** Pictures and the like may have none. */
  text?: string;
}

export interface ReviewedPage {
  chat: { title?: string; member_count?: number | null; visibility?: ChatRecord['visibility'] };
  messages: ReviewedMessage[];
}

export interface AdminReviewCalls {
  'GET /admin/reports': { answer: { reports: PlatformReportRecord[] } };
  'POST /admin/reports/:id': {
    body: { action: 'remove' | 'suspend' | 'dismiss' };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /admin/search': { query: { q: string; offset: number }; answer: SearchBatch };
  'GET /admin/access-log': { answer: { log: AccessLogRecord[] } };
  'GET /admin/chats/:id/messages': { query: { before?: number }; answer: ReviewedPage };
  'DELETE /admin/chats/:id/messages/:seq': { answer: Done; repeat: 'until answered' };
}

const platformReportNeeds = { id: 'id' } satisfies Need<PlatformReportRecord>;

const reviewedMessageNeeds = {
  seq: 'number',
  created_at: ['perhaps', 'number'],
  sender: ['perhaps', { name: 'text' }],
} satisfies Need<Omit<ReviewedMessage, 'kind'>>;

const searchHitNeeds = {
  chat: { id: 'text' },
  message: reviewedMessageNeeds,
} satisfies Need<SearchHitRecord>;

const searchBatchNeeds = {
  hits: [searchHitNeeds],
  scanned: 'number',
  next: ['perhaps', 'number'],
} satisfies Need<SearchBatch>;

const accessLogNeeds = {
  id: 'id',
  at: ['perhaps', 'number'],
  hits: ['perhaps', 'number'],
} satisfies Need<AccessLogRecord>;

const reviewedPageNeeds = {
  chat: { member_count: ['perhaps', 'number'] },
  messages: [reviewedMessageNeeds],
} satisfies Need<ReviewedPage>;

export const adminReviewAnswers = {
  'GET /admin/reports': { reports: [platformReportNeeds] },
  'GET /admin/search': searchBatchNeeds,
  'GET /admin/access-log': { log: [accessLogNeeds] },
  'GET /admin/chats/:id/messages': reviewedPageNeeds,
} satisfies Needs<AdminReviewCalls>;
