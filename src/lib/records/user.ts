/*
 * Types what an account may see of others, its blocks and its mention settings, along with the
 * calls that read and change them. `userNeeds` is the shared description of a person: the blocks
 * list loosens it, and other record files can import it. Mention settings are described strictly
 * when they are read and loosely in the answer to a save. Calls that answer with `Done` have no
 * entry in `userAnswers`.
 */
import type { ChatFormat } from './chat';
import type { Done } from './contract';
import type { Need, Needs } from './needs';

/** Another account, as everybody may see it. */
export interface UserRecord {
  id: string;
  name: string;
  username?: string | null;
  avatar?: string | null;
}

export interface UsersAnswer {
  users: UserRecord[];
}

/** Names may be missing: hiding messages needs only the ids. */
export interface BlocksAnswer {
  /**
   * `Omit` comes first because joining an optional `name` to the required one would leave it
   * required.
   */
  users: (Omit<UserRecord, 'name'> & { name?: string | null })[];
}

export interface ProfileAnswer {
  user: UserRecord & { bio?: string | null };
  /** The chats that both are in. */
  shared?:
    | {
        id: string;
        title: string;
        avatar?: string | null;
        member_count?: number | null;
        format?: ChatFormat;
      }[]
    | null;
  /**
   * Not listed in `profileNeeds`, and neither is the `format` of a shared chat, so those needs say
   * nothing about their values.
   */
  blocked: boolean;
}

/** Whose mentions cause a notification, and when. */
export interface MentionPrefsRecord {
  mode: 'all' | 'except' | 'none';
  /**
   * Entries are objects when read, but the body of `PUT /me/mentions` takes plain usernames, so
   * they must be converted before saving.
   */
  allow: { username: string }[];
  blocked: { username: string }[];
  /** Days count from Sunday, 0; times are "HH:MM". */
  quiet: { days: number[]; from: string; to: string }[];
}

export interface MentionPrefsAnswer {
  prefs: MentionPrefsRecord;
}

export interface UserCalls {
  'GET /users/:id': { answer: ProfileAnswer };
  'GET /blocks': { answer: BlocksAnswer };
  'POST /blocks': { body: { user_id: string }; answer: Done; repeat: 'until answered' };
  'DELETE /blocks/:id': { answer: Done; repeat: 'until answered' };
  'GET /me/mentions': { answer: MentionPrefsAnswer };
  'PUT /me/mentions': {
    body: {
      mode: 'all' | 'none' | 'except';
      allow: string[];
      blocked: string[];
      quiet: { days: number[]; from: string; to: string }[];
      /**
       * Sent with each save but not part of `MentionPrefsRecord`, so the typed answer doesn't give
       * it back.
       */
      tz: number;
    };
    answer: MentionPrefsAnswer;
    repeat: 'freely';
  };
}

/**
 * The outer `'perhaps'` covers the whole `shared` list, which may be null or absent. A chat that
 * is listed still needs its `id` and `title`.
 */
const profileNeeds = {
  user: {
    id: 'text',
    name: 'text',
    username: ['perhaps', 'text'],
    avatar: ['perhaps', 'text'],
    bio: ['perhaps', 'text'],
  },
  shared: [
    'perhaps',
    [
      {
        id: 'text',
        title: 'text',
        avatar: ['perhaps', 'text'],
        member_count: ['perhaps', 'number'],
      },
    ],
  ],
} satisfies Need<ProfileAnswer>;

/**
 * Must stay above `usersNeeds` and `blocksNeeds`, which read it while the module loads.
 */
export const userNeeds = {
  id: 'text',
  name: 'text',
  username: ['perhaps', 'text'],
  avatar: ['perhaps', 'text'],
} satisfies Need<UserRecord>;

export const usersNeeds = { users: [userNeeds] } satisfies Need<UsersAnswer>;

/**
 * `name` has to follow the spread to override the required `'text'`. In the other order, a blocked
 * person without a name would no longer meet the needs.
 */
const blocksNeeds = {
  users: [{ ...userNeeds, name: ['perhaps', 'text'] }],
} satisfies Need<BlocksAnswer>;

/** Saved whole: a missing entry would be lost with the next save. */
const mentionPrefsNeeds = {
  prefs: {
    mode: 'text',
    allow: ['every', { username: 'text' }],
    blocked: ['every', { username: 'text' }],
    quiet: ['every', { days: ['every', 'number'], from: 'text', to: 'text' }],
  },
} satisfies Need<MentionPrefsAnswer>;

export const userAnswers = {
  'GET /users/:id': profileNeeds,
  'GET /blocks': blocksNeeds,
  'GET /me/mentions': mentionPrefsNeeds,
  // Only read to count the usernames that exist.
  'PUT /me/mentions': { prefs: { allow: [{}], blocked: [{}] } },
} satisfies Needs<UserCalls>;
