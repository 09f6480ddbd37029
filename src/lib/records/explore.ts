import type { NameCheckAnswer } from './account';
import type { ChatAnswer } from './chat';
import type { BrandRecord } from './company';
import type { ListedChatRecord } from './joining';
import type { UserRecord } from './user';

interface ListedAcademyRecord {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
  courses: number;
}

export interface ExploreResultRecord {
  brands: BrandRecord[];
  featured: ListedChatRecord[];
  chats: ListedChatRecord[];
  academies: ListedAcademyRecord[];
  users: UserRecord[];
}

export interface ExploreCalls {
  'GET /explore': ExploreResultRecord;
  'GET /resolve': { id: string };
  'GET /communities/handle-check': NameCheckAnswer;
  'POST /communities': ChatAnswer;
}
