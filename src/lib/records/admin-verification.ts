import type { Done } from './contract';
import type { AnyId } from './ids';
import type { JoinRuleRecord } from './joining';
import type { Need, Needs } from './needs';
import type { VerifyLocationRecord, VerifyProviderRecord } from './verification';

/** A platform's settings. Those that the form doesn't show are sent back unchanged. */
export interface PlatformSettings extends Pick<
  VerifyProviderRecord,
  'name' | 'method' | 'inbox' | 'target_label' | 'target_hint' | 'metric_label' | 'steps'
> {
  /** The keys of the places where a code may stand, the usual one first. */
  locations: string[];
  /** The places that the server can read. */
  available: Pick<VerifyLocationRecord, 'key' | 'label'>[];
  extractor: string;
  target_kind: string;
  target_pattern: string;
  url_template: string;
}

type Told<Settings> = { [Key in keyof Settings]?: Settings[Key] | null };

export interface AdminProviderRecord extends Told<PlatformSettings> {
  id: string;
  name: string;
  /** Whether users are offered it. Any truthy value counts. */
  enabled: boolean | number;
  needs_target?: boolean | null;
}

/** A verification that staff have to decide. */
export interface VerifyReviewRecord {
  id: AnyId;
  provider_id: string;
  provider_name: string;
  name?: string;
  username?: string;
  /** The account that the user claims. */
  target: string;
  /** Where the code should stand. */
  location?: string;
  location_label?: string;
  code: string;
  open_url?: string;
  /** What the platform counts, such as followers. If set, staff can enter the count. */
  metric_label?: string;
}

export interface AdminVerifyAnswer {
  providers: AdminProviderRecord[];
  reviews: VerifyReviewRecord[];
}

export type JoinRequirement = Pick<JoinRuleRecord, 'provider_id' | 'min_metric'>;

/** The verified outside accounts that a community asks for. */
export interface JoinRules {
  /** People who meet the requirements are admitted automatically. */
  official: boolean;
  match: 'all' | 'any';
  rules: JoinRequirement[];
}

export interface JoinRulesRecord extends Omit<JoinRules, 'rules'> {
  /** Without `min_metric`, any count is enough. */
  rules: (Pick<JoinRequirement, 'provider_id'> & Partial<JoinRequirement>)[];
  providers: Pick<AdminProviderRecord, 'id' | 'name' | 'enabled' | 'metric_label'>[];
}

export interface AdminVerificationCalls {
  'GET /admin/verify': { answer: AdminVerifyAnswer };
  'PUT /admin/verify/providers/:id': {
    /** Only `enabled`, or all settings. Null values are sent back as null. */
    body: Told<PlatformSettings> &
      Partial<Pick<AdminProviderRecord, 'id' | 'enabled' | 'needs_target'>>;
    answer: Done;
    repeat: 'freely';
  };
  'POST /admin/verify/reviews/:id': {
    body: { approve: boolean; metric: null | string };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/rules': { answer: JoinRulesRecord };
  'PUT /chats/:id/rules': {
    body: {
      official: boolean;
      match: 'all' | 'any';
      rules: { provider_id: string; min_metric: number }[];
    };
    answer: Done;
    repeat: 'freely';
  };
}

const adminProviderNeeds = {
  id: 'text',
  name: 'text',
  method: ['perhaps', 'text'],
  inbox: ['perhaps', 'text'],
  target_label: ['perhaps', 'text'],
  target_hint: ['perhaps', 'text'],
  metric_label: ['perhaps', 'text'],
  steps: ['perhaps', 'text'],
  locations: ['perhaps', ['every', 'text']],
  available: ['perhaps', ['every', { key: 'text' }]],
} satisfies Need<AdminProviderRecord>;

const verifyReviewNeeds = {
  id: 'id',
  code: 'text',
  provider_id: 'text',
} satisfies Need<VerifyReviewRecord>;

const adminVerifyNeeds = {
  providers: [adminProviderNeeds],
  reviews: [verifyReviewNeeds],
} satisfies Need<AdminVerifyAnswer>;

const joinRulesNeeds = {
  official: 'flag',
  match: 'text',
  rules: ['every', { provider_id: 'text' }],
  providers: [{ id: 'text', name: 'text', metric_label: ['perhaps', 'text'] }],
} satisfies Need<JoinRulesRecord>;

export const adminVerificationAnswers = {
  'GET /admin/verify': adminVerifyNeeds,
  'GET /chats/:id/rules': joinRulesNeeds,
} satisfies Needs<AdminVerificationCalls>;
