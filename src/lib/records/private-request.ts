import type { Done } from './calls';
import type { ChatRecord } from './chat';

export interface RequestMessageRecord {
  id: string;
  text: string;
  position: number;
  created_at: number;
  hidden: boolean;
}

export interface PrivateRequestRecord {
  id: string;
  student: { id: string; name: string; avatar: string | null };
  student_id: string;
  parent_chat_id: string;
  parent_title: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  held: boolean;
  note: string;
  messages: RequestMessageRecord[];
  created_at: number;
  decided_at?: number;
  support_chat_id?: string;
}

/** As it travels: `messages` may be missing while `note` is the only one. */
export type SentPrivateRequestRecord = Omit<PrivateRequestRecord, 'messages'> &
  Partial<Pick<PrivateRequestRecord, 'messages'>>;

export interface PrivateRequestAnswer {
  request: SentPrivateRequestRecord;
}

export interface PrivateRequestsAnswer {
  requests: SentPrivateRequestRecord[];
}

/** What a member has asked, and the chats that came of it. */
export interface OwnPrivateRequestsAnswer extends PrivateRequestsAnswer {
  chats: ChatRecord[];
}

/** A page of what the team has to decide; `count` is that of all pages. */
export interface PrivateRequestPageRecord extends PrivateRequestsAnswer {
  next_cursor: string | null;
  count: number;
}

export interface RequestMessageAnswer {
  message: RequestMessageRecord;
}

export interface RequestStatusAnswer {
  status: PrivateRequestRecord['status'];
}

/** With `held` the request was put on hold, with `chat_id` accepted, with neither declined. */
export interface RequestDecisionAnswer {
  held?: true;
  chat_id?: string;
}

export interface PrivateRequestBlockRecord {
  user_id: string;
  student: { name: string; avatar: string | null };
  blocked_at: number;
}

export interface BlockedSendersAnswer {
  blocks: PrivateRequestBlockRecord[];
}

export interface PrivateRequestCalls {
  'GET /me/private': OwnPrivateRequestsAnswer;
  'GET /me/private-requests': PrivateRequestPageRecord;
  'GET /chats/:id/private/requests': PrivateRequestPageRecord;
  'POST /chats/:id/private/requests': PrivateRequestAnswer;
  'POST /chats/:id/private/requests/:rid/messages': RequestMessageAnswer;
  'DELETE /chats/:id/private/requests/:rid': RequestStatusAnswer;
  'POST /chats/:id/private/requests/:rid': RequestDecisionAnswer;
  'POST /chats/:id/private/requests/:rid/report': Done;
  'GET /chats/:id/private/blocks': BlockedSendersAnswer;
  'DELETE /chats/:id/private/blocks/:uid': Done;
}
