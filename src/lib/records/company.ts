import type { Done } from './calls';
import type { BrandReference, ChatFormat, ChatKind, ChatRecord, Visibility } from './chat';
import type { Dollars } from './money';

/** A company: the page under which somebody lists the groups and channels of one business. */
export interface BrandRecord extends BrandReference {
  about: string;
  /** How many groups and channels it lists, and how many people are in all of them. */
  groups: number;
  members: number;
}

/** One of a company's groups and channels, and where the user stands in it. */
export interface BrandChatRecord {
  id: string;
  title: string;
  avatar: string | null;
  kind: ChatKind;
  parent?: ChatRecord['parent'];
  handle: string | null;
  format: ChatFormat;
  visibility: Visibility;
  member_count: number;
  brand?: BrandReference | null;
  /** "member", "pending", "banned"; absent or anything else for whoever isn't in it. */
  status?: string;
}

export interface BrandDetailsRecord {
  brand: BrandRecord;
  chats: BrandChatRecord[];
  can_manage: boolean;
}

/** What one group or channel has cost its company this month. */
export interface BrandChatSpendRecord {
  id: string;
  title: string;
  /** "normal", "near_limit", "stopped"; any other is shown as it is. */
  status: string;
  ai: Dollars;
  /** Of hosted course videos. */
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
  username: string;
}

export interface BrandBillingRecord {
  balance: Dollars;
  month_spent: Dollars;
  /** 0 for none. */
  month_limit: Dollars;
  chats: BrandChatSpendRecord[];
  /** Those beside the owner. */
  managers: BrandManagerRecord[];
  can_edit_managers: boolean;
}

export interface CompanyCalls {
  'GET /me/brands': { brands: BrandReference[] };
  'POST /brands': { brand: BrandReference };
  'GET /brands/:brand': BrandDetailsRecord;
  'PATCH /brands/:brand': Done;
  'PUT /brands/:brand/chats/:id': Done;
  'DELETE /brands/:brand/chats/:id': Done;
  'GET /brands/:brand/billing': BrandBillingRecord;
  'PUT /brands/:brand/billing': Done;
  'PUT /brands/:brand/chats/:id/budget': Done;
  'POST /brands/:brand/managers': Done;
  'DELETE /brands/:brand/managers/:account': Done;
}
