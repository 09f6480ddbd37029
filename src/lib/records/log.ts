import type { MessageKind } from './message';
import type { Need, Needs } from './needs';

export type AuditKind =
  | 'edit'
  | 'delete'
  | 'delete_own'
  | 'pin'
  | 'unpin'
  | 'ban'
  | 'unban'
  | 'mute'
  | 'unmute'
  | 'promote'
  | 'demote'
  | 'leave'
  | 'room_start'
  | 'promo'
  | 'emoji_add'
  | 'settings';

/** Details of an entry. Its kind decides which fields there are. */
export interface AuditDetail {
  /** The message concerned. */
  seq?: number | null;
  /** The text of an edited message. */
  before?: string | null;
  after?: string | null;
  /** What was deleted. */
  kind?: MessageKind | null;
  text?: string | null;
  /** The name of a new emoji. */
  name?: string | null;
  /** An entry about settings has one key for each that was changed. */
  [setting: string]: unknown;
}

/** Something that was done in a community, as its team reads it in the log. */
export interface AuditEventRecord {
  id: string;
  kind: AuditKind;
  at: number;
  actor: { name: string };
  /** The member acted on, or the community that was promoted. */
  target?: { name: string } | null;
  detail?: AuditDetail | null;
}

export interface AuditAnswer {
  /** Newest first. */
  events: AuditEventRecord[];
  /** Asks for the next older page; absent at the end. */
  next?: string | null;
}

export interface LogCalls {
  'GET /chats/:id/audit': { query: { before?: string }; answer: AuditAnswer };
}

const auditEventNeeds = {
  id: 'text',
  kind: 'text',
  at: 'number',
  actor: { name: 'text' },
  target: ['perhaps', { name: 'text' }],
  detail: [
    'perhaps',
    {
      seq: ['perhaps', 'number'],
      before: ['perhaps', 'text'],
      after: ['perhaps', 'text'],
      text: ['perhaps', 'text'],
    },
  ],
} satisfies Need<AuditEventRecord>;

const auditNeeds = { events: [auditEventNeeds] } satisfies Need<AuditAnswer>;

export const logAnswers = {
  'GET /chats/:id/audit': auditNeeds,
} satisfies Needs<LogCalls>;
