import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

/** The whole key is told once, when it is made. */
export interface ApiKeyRecord {
  id: AnyId;
  name: string;
  /** The key's first characters. */
  prefix?: string | null;
}

/** From where the platform learns who has paid. */
export interface AccessSourceRecord {
  id: AnyId;
  name: string;
  /** "shopify", or "lookup": a question to the owner's own site. */
  kind: string;
  /** Days that one payment is good for; 0 or none: for good. */
  access_days?: number | null;
  url?: string | null;
  /** Where the shop tells about payments. */
  hook_url?: string | null;
}

export type AccessMode = 'open' | 'subscribers';
/** What happens to those who have no subscription. */
export type AccessFallback = 'request' | 'deny';

export interface AccessSettingsRecord {
  mode: AccessMode;
  fallback: AccessFallback;
  subscribers: number;
  keys: ApiKeyRecord[];
  sources: AccessSourceRecord[];
  docs_url?: string | null;
  community_id: string;
}

/** What is needed on the other side. Neither is ever told again. */
export interface NewSourceAnswer {
  signing_secret?: string | null;
  hook_url?: string | null;
}

export interface AccessCalls {
  'GET /chats/:id/access': { answer: AccessSettingsRecord };
  'PUT /chats/:id/access': {
    body: { mode: 'open' | 'subscribers'; fallback: 'request' | 'deny' };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /chats/:id/api-keys': {
    body: { name: string };
    answer: { key: string };
    repeat: 'after a look';
  };
  'DELETE /chats/:id/api-keys/:key': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/sources': {
    body: {
      kind: 'shopify' | 'lookup';
      secret?: string;
      product_ids?: string;
      access_days?: number;
      url?: string;
    };
    answer: NewSourceAnswer;
    repeat: 'after a look';
  };
  'DELETE /chats/:id/sources/:source': { answer: Done; repeat: 'until answered' };
}

const apiKeyNeeds = {
  id: 'id',
  name: 'text',
  prefix: ['perhaps', 'text'],
} satisfies Need<ApiKeyRecord>;

const accessSourceNeeds = {
  id: 'id',
  name: 'text',
  access_days: ['perhaps', 'number'],
  url: ['perhaps', 'text'],
  hook_url: ['perhaps', 'text'],
} satisfies Need<AccessSourceRecord>;

const accessSettingsNeeds = {
  mode: 'text',
  fallback: 'text',
  subscribers: 'number',
  keys: [apiKeyNeeds],
  sources: [accessSourceNeeds],
  docs_url: ['perhaps', 'text'],
  community_id: 'text',
} satisfies Need<AccessSettingsRecord>;

export const accessAnswers = {
  'GET /chats/:id/access': accessSettingsNeeds,
  'POST /chats/:id/api-keys': { key: 'text' },
  'POST /chats/:id/sources': {
    signing_secret: ['perhaps', 'text'],
    hook_url: ['perhaps', 'text'],
  },
} satisfies Needs<AccessCalls>;
