import type { NameCheckAnswer } from './account';
import type { BrandReference, ChatAnswer } from './chat';
import type { ListedChatRecord } from './joining';
import type { UserRecord } from './user';

/** A company as it is listed. */
export interface ListedBrandRecord extends BrandReference {
  about: string;
  groups: number;
  members: number;
}

export interface ListedAcademyRecord {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
  courses: number;
}

export interface ExploreResultRecord {
  brands: ListedBrandRecord[];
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
  'GET /me/brands': { brands: BrandReference[] };
}
