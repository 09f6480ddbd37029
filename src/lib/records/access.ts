import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

/** The full key is returned only once, on creation. */
export interface ApiKeyRecord {
  id: AnyId;
  name: string;
  /** The key's first characters. */
  prefix?: string | null;
}

/** A source that tells the platform who has paid. */
export interface AccessSourceRecord {
  id: AnyId;
  name: string;
  /** "shopify", or "lookup", which asks the owner's own site. */
  kind: string;
  /** Days of access per payment; 0 or none means no end. */
  access_days?: number | null;
  url?: string | null;
  /** The URL to which the shop reports payments. */
  hook_url?: string | null;
}

export type AccessMode = 'open' | 'subscribers';
/** What happens to people without a subscription. */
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

/** For the payment source's settings. The server never returns them again. */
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
