import type { Done } from './calls';
import type { ChatFormat } from './chat';

/** Another account, as everybody may see it. */
export interface UserRecord {
  id: string;
  name: string;
  username: string;
  avatar: string | null;
}

export interface UsersAnswer {
  users: UserRecord[];
}

export interface ProfileAnswer {
  user: UserRecord & { bio: string };
  /** The chats that both are in. */
  shared: {
    id: string;
    title: string;
    avatar: string | null;
    member_count: number;
    format: ChatFormat;
  }[];
  blocked: boolean;
}

/** From whom mentions make a notice, and when. */
export interface MentionPrefsRecord {
  mode: 'all' | 'except' | 'none';
  allow: { username: string }[];
  blocked: { username: string }[];
  /** Days count from Sunday, 0; times are "HH:MM". */
  quiet: { days: number[]; from: string; to: string }[];
}

export interface MentionPrefsAnswer {
  prefs: MentionPrefsRecord;
}

export interface UserCalls {
  'GET /users/:id': ProfileAnswer;
  'GET /blocks': UsersAnswer;
  'POST /blocks': Done;
  'DELETE /blocks/:id': Done;
  'GET /me/mentions': MentionPrefsAnswer;
  'PUT /me/mentions': MentionPrefsAnswer;
}
