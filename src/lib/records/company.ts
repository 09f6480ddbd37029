import {
  brandReferenceNeeds,
  type BrandReference,
  chatReferenceNeeds,
  type ChatFormat,
  type ChatKind,
  type ChatRecord,
  type Visibility,
} from './chat';
import type { Done, EmptyBody } from './contract';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

/** A company: the page that lists the groups and channels of one business. */
export interface BrandRecord extends BrandReference {
  about?: string | null;
  /** How many groups and channels it lists, and how many people are in all of them. */
  groups?: number | null;
  members?: number | null;
}

/** One of a company's groups and channels, with the user's own status in it. */
export interface BrandChatRecord {
  id: string;
  title: string;
  avatar?: string | null;
  kind: ChatKind;
  parent?: ChatRecord['parent'] | null;
  handle?: string | null;
  format: ChatFormat;
  visibility: Visibility;
  member_count?: number | null;
  brand?: BrandReference | null;
  /** "member", "pending" or "banned"; anything else means not a member. */
  status?: string;
}

export interface BrandDetailsRecord {
  brand: BrandRecord;
  chats: BrandChatRecord[];
  can_manage: boolean;
}

/** All fields are missing if the company doesn't exist. */
type BrandAnswer = { [Field in keyof BrandDetailsRecord]?: BrandDetailsRecord[Field] | null };

/** What one group or channel has cost its company this month. */
export interface BrandChatSpendRecord {
  id: string;
  title: string;
  /** "normal", "near_limit", "stopped"; any other is shown as it is. */
  status: string;
  ai: Dollars;
  /** The costs of hosted course videos. */
  storage: Dollars;
  other: Dollars;
  used_bytes: number;
  free_bytes: number;
  /** 0 for none. */
  month_limit: Dollars;
}

export interface BrandManagerRecord {
  id: string;
  name: string;
  username?: string | null;
}

export interface BrandBillingRecord {
  balance: Dollars;
  month_spent: Dollars;
  /** 0 for none. */
  month_limit: Dollars;
  chats: BrandChatSpendRecord[];
  /** Managers other than the owner. */
  managers: BrandManagerRecord[];
  can_edit_managers: boolean;
}

export interface CompanyCalls {
  'GET /me/brands': { answer: { brands: BrandReference[] } };
  'POST /brands': {
    body: { name: string; handle: string; about: string };
    answer: { brand: { id: string } };
    repeat: 'after a look';
  };
  'GET /brands/:brand': { answer: BrandAnswer };
  'PATCH /brands/:brand': {
    body: { name?: string; about?: string; avatar_key?: string };
    answer: Done;
    repeat: 'freely';
  };
  'PUT /brands/:brand/chats/:id': { body: EmptyBody; answer: Done; repeat: 'until answered' };
  'DELETE /brands/:brand/chats/:id': { answer: Done; repeat: 'until answered' };
  'GET /brands/:brand/billing': { answer: BrandBillingRecord };
  'PUT /brands/:brand/billing': {
    body: { month_limit: Dollars };
    answer: Done;
    repeat: 'until answered';
  };
  'PUT /brands/:brand/chats/:id/budget': {
    body: { month_limit: Dollars };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /brands/:brand/managers': {
    body: { username: string };
    answer: Done;
    repeat: 'after a look';
  };
  'DELETE /brands/:brand/managers/:account': { answer: Done; repeat: 'until answered' };
}

const brandNeeds = {
  id: 'text',
  name: 'text',
  handle: 'text',
  avatar: ['perhaps', 'text'],
  about: ['perhaps', 'text'],
  groups: ['perhaps', 'number'],
  members: ['perhaps', 'number'],
} satisfies Need<BrandRecord>;

const brandChatNeeds = {
  id: 'text',
  title: 'text',
  avatar: ['perhaps', 'text'],
  parent: ['perhaps', chatReferenceNeeds],
  handle: ['perhaps', 'text'],
  brand: ['perhaps', brandReferenceNeeds],
  member_count: ['perhaps', 'number'],
} satisfies Need<BrandChatRecord>;

const brandDetailsNeeds = {
  brand: ['perhaps', brandNeeds],
  chats: ['perhaps', [brandChatNeeds]],
} satisfies Need<BrandAnswer>;

const brandChatSpendNeeds = {
  id: 'text',
  title: 'text',
  status: 'text',
  ai: 'number',
  storage: 'number',
  other: 'number',
  used_bytes: 'number',
  free_bytes: 'number',
  month_limit: 'number',
} satisfies Need<BrandChatSpendRecord>;

const brandManagerNeeds = {
  id: 'text',
  name: 'text',
  username: ['perhaps', 'text'],
} satisfies Need<BrandManagerRecord>;

const brandBillingNeeds = {
  balance: 'number',
  month_spent: 'number',
  month_limit: 'number',
  chats: [brandChatSpendNeeds],
  managers: [brandManagerNeeds],
} satisfies Need<BrandBillingRecord>;

export const companyAnswers = {
  'GET /me/brands': { brands: [brandReferenceNeeds] },
  'POST /brands': { brand: { id: 'text' } },
  'GET /brands/:brand': brandDetailsNeeds,
  'GET /brands/:brand/billing': brandBillingNeeds,
} satisfies Needs<CompanyCalls>;
