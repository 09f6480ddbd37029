import type { Done } from './calls';

/** The whole key is told once, when it is made. */
export interface ApiKeyRecord {
  id: string;
  name: string;
  /** The key's first characters. */
  prefix: string;
}

/** From where the platform learns who has paid. */
export interface AccessSourceRecord {
  id: string;
  name: string;
  /** "shopify", or "lookup": a question to the owner's own site. */
  kind: string;
  /** Days that one payment is good for; 0 or none: for good. */
  access_days?: number;
  url?: string;
  /** Where the shop tells about payments. */
  hook_url?: string;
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
  docs_url: string;
  community_id: string;
}

/** What is needed on the other side. Neither is ever told again. */
export interface NewSourceAnswer {
  signing_secret?: string;
  hook_url?: string;
}

export interface AccessCalls {
  'GET /chats/:id/access': AccessSettingsRecord;
  'PUT /chats/:id/access': Done;
  'POST /chats/:id/api-keys': { key: string };
  'DELETE /chats/:id/api-keys/:key': Done;
  'POST /chats/:id/sources': NewSourceAnswer;
  'DELETE /chats/:id/sources/:source': Done;
}
