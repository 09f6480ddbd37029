/*
 * Types the explore page, the lookup of an id by reference, the check of a handle and the creation
 * of a community. The records of brands, chats and users come from their own modules; only the
 * listed academy is declared here. `exploreAnswers` demands little: an empty entry names no field,
 * so callers must cope with missing ones.
 */
import type { NameCheckAnswer } from './account';
import { chatNeeds, type ChatAnswer } from './chat';
import type { BrandRecord } from './company';
import type { ListedChatRecord } from './joining';
import type { Needs } from './needs';
import type { UserRecord } from './user';

interface ListedAcademyRecord {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
  courses?: number;
}

export interface ExploreResultRecord {
  brands: BrandRecord[];
  featured: ListedChatRecord[];
  chats: ListedChatRecord[];
  academies: ListedAcademyRecord[];
  users: UserRecord[];
}

export interface ExploreCalls {
  /** Missing lists are empty. */
  'GET /explore': { query: { brands?: '1'; q?: string }; answer: Partial<ExploreResultRecord> };
  'GET /resolve': { query: { kind: 'u' | 'c'; ref: string }; answer: { id: string } };
  'GET /communities/handle-check': { query: { h: string }; answer: NameCheckAnswer };
  'POST /communities': {
    /**
     * `id` is chosen by the caller and stays the same when the request is repeated. The answer is
     * a `ChatAnswer`, which is why the table can reuse `chatNeeds`.
     */
    body: {
      id: string;
      title: string;
      about: string;
      handle?: string;
      format: 'group' | 'channel';
      visibility: 'request' | 'public' | 'private';
      signals: boolean;
      brand_id?: string;
    };
    answer: ChatAnswer;
    repeat: 'with its id';
  };
}

export const exploreAnswers = {
  'GET /explore': {},
  'GET /resolve': { id: 'text' },
  'GET /communities/handle-check': {},
  'POST /communities': chatNeeds,
} satisfies Needs<ExploreCalls>;
