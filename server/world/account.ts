/*
 * Describes accounts and their sessions, and creates accounts. `addAccount` completes a partial
 * account with defaults and registers it in `world.accounts` under its id, where the rest of the
 * server looks it up.
 */
import type { World } from '.';
import type { AcademyMembershipRecord } from '../../src/lib/records';

export interface Account {
  id: string;
  name: string;
  username: string;
  email: string;
  /** The key of a stored picture, here and in chats and companies. */
  avatar: string | null;
  bio: string;
  platformAdmin: boolean;
  discoverable: boolean;
  deleted: boolean;
  /** Staff have suspended the account: it can't sign in. */
  suspended: boolean;
  academies: AcademyMembershipRecord[];
  blocked: Set<string>;
  moreEmails: string[];
  mentions: {
    mode: 'all' | 'except' | 'none';
    allow: string[];
    blocked: string[];
    quiet: { days: number[]; from: string; to: string }[];
  };
  push: { token: string; platform: string; lang: string; cap: string } | null;
}

export interface Session {
  id: string;
  token: string;
  account: string;
  device: string;
  deviceId: string;
  platform: string;
  lastSeen: number;
  /** Why the token is no longer valid. */
  ended?: 'session_revoked' | 'session_expired' | 'unauthorized';
}

export function addAccount(world: World, given: Partial<Account> & { id: string }): Account {
  const account: Account = {
    name: '',
    username: '',
    email: `${given.id.replace(/^u_/, '')}@kelvor.test`,
    avatar: null,
    bio: '',
    platformAdmin: false,
    discoverable: true,
    deleted: false,
    suspended: false,
    academies: [],
    blocked: new Set(),
    moreEmails: [],
    mentions: { mode: 'all', allow: [], blocked: [], quiet: [] },
    push: null,
    ...given,
  };
  // An account with an id already in use replaces the earlier one in the map.
  world.accounts.set(account.id, account);
  return account;
}
