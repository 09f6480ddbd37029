/*
 * Verifies that users own accounts elsewhere and lets communities demand such accounts before
 * someone joins. Starting creates an attempt with a code; a later poll or check settles it,
 * directly or after a staff review. No outside service is contacted: a code counts as found once
 * enough time has passed. A verified result is stored and at once tried against each community
 * with requirements, where official ones admit the user. All state sits in maps that belong to a
 * world.
 */
import { randomBytes } from 'node:crypto';
import type {
  JoinRequirement,
  JoinResultRecord,
  JoinRuleRecord,
  JoinRules,
  VerifiedAccountRecord,
  VerifyAttemptRecord,
  VerifyLocationRecord,
  VerifyProviderRecord,
} from '../../src/lib/records';
import { text } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';
import { enter } from './member';
import { type Platform, PLATFORMS } from './verification-platforms';

/** How long the user takes to put the code in its place. Until then, it isn't found. */
const PLACING_MS = 8_000;
/**
 * Limits pending attempts only; one that waits for review doesn't expire.
 */
const CODE_LIFE_MS = 30 * 60_000;
/** Followers, subscribers or members of any account that is verified here. */
const AUDIENCE = 12_400;

interface Attempt {
  id: string;
  account: string;
  platform: Platform;
  /**
   * The handle as typed, trimmed by the start route. It can be empty on platforms that don't need
   * one.
   */
  target: string;
  /** Where the user has put the code. */
  place?: VerifyLocationRecord;
  url?: string;
  code: string;
  /**
   * When the attempt began. Both the placing time and the code's life count from here.
   */
  at: number;
  /**
   * Goes from 'pending' to 'verified' or 'review', and from 'review' to 'verified' or 'declined'.
   */
  status: VerifyAttemptRecord['status'];
}

type VerifiedAccount = VerifiedAccountRecord & { account: string };

type Requirements = Pick<JoinRules, 'match' | 'rules'>;

/** The platforms and their settings, which can be changed. */
export const platformsOf = inWorld(
  () => new Map(PLATFORMS.map((platform) => [platform.id, { ...platform }])),
);
const attemptsOf = inWorld(() => new Map<string, Attempt>());
/**
 * Keyed by the verification's own id, so a user can hold several accounts, even on one platform.
 */
const verifiedOf = inWorld(() => new Map<string, VerifiedAccount>());
/**
 * Keyed by chat id. A chat without an entry asks for nothing.
 */
export const requirementsOf = inWorld(() => new Map<string, Requirements>());

const accountsOf = (world: World, account: string) =>
  [...verifiedOf(world).values()].filter((verified) => verified.account === account);

/** Sets the outside accounts that a community asks for; null removes them. */
export function requireAccounts(
  world: World,
  chat: string,
  rules: JoinRequirement[] | null,
  match: Requirements['match'] = 'any',
) {
  if (rules) requirementsOf(world).set(chat, { match, rules });
  else requirementsOf(world).delete(chat);
}

/**
 * Measures one rule against the user's verified accounts on that platform.
 */
function standing(world: World, rule: JoinRequirement, account: string): JoinRuleRecord {
  const { provider_id, min_metric } = rule;
  const mine = accountsOf(world, account).filter((one) => one.provider_id === provider_id);
  const counts = mine.flatMap(({ metric }) => metric ?? []);
  // The largest account counts, not the sum: 3,000 and 12,400 give 12,400. The length check is
  // needed because Math.max of nothing is -Infinity.
  const current = counts.length > 0 ? Math.max(...counts) : null;
  // A rule may name a platform that isn't in the map; its id then serves as the name.
  const { name = provider_id, metric_label = '' } = platformsOf(world).get(provider_id) ?? {};
  // A minimum of 0 or less asks only for a verified account, even one without a count. Above that,
  // a missing count is taken as 0.
  const met = mine.length > 0 && (min_metric <= 0 || (current ?? 0) >= min_metric);
  return { provider_id, min_metric, name, metric_label, met, current };
}

/** The requirements of a community that an account doesn't meet; null if it may join. */
export function unmetRequirements(
  world: World,
  chat: string,
  account: string,
): Required<Pick<JoinResultRecord, 'match' | 'rules'>> | null {
  const asked = requirementsOf(world).get(chat);
  if (!asked) return null;
  const rules = asked.rules.map((rule) => standing(world, rule, account));
  const isMet = ({ met }: JoinRuleRecord) => met;
  // For an empty list of rules, every gives true and some gives false, so 'all' lets everyone in
  // and 'any' no one.
  const suffices = asked.match === 'all' ? rules.every(isMet) : rules.some(isMet);
  return suffices ? null : { match: asked.match, rules };
}

/** Adds a verified outside account. Official communities that required it admit the user. */
export function addVerified(
  world: World,
  account: string,
  verified: Pick<VerifiedAccountRecord, 'provider_id' | 'handle' | 'metric'>,
) {
  const id = world.newId('vf_');
  // Stored before the loop, because admit judges the user by what is in this map.
  verifiedOf(world).set(id, { id, account, ...verified });
  for (const chat of requirementsOf(world).keys()) admit(world, chat, account);
}

/** Adds the account to an official community if it meets the requirements. */
function admit(world: World, chat: string, account: string) {
  const community = world.chats.get(chat);
  // Banned users aren't let back in by verifying an account, and existing members aren't entered
  // twice.
  if (!community?.official || community.members.has(account) || community.banned.has(account))
    return;
  if (!unmetRequirements(world, chat, account)) enter(world, community, account);
}

/** Admits all verified accounts that meet a community's changed requirements. */
export function admitVerified(world: World, chat: string) {
  // The Set makes sure that a user with several verified accounts is tried once.
  for (const account of new Set([...verifiedOf(world).values()].map((one) => one.account)))
    admit(world, chat, account);
}

/**
 * The default metric applies only when the argument is undefined, as when a review is approved
 * without a number. It is null for platforms that label no metric.
 */
function settle(
  world: World,
  attempt: Attempt,
  status: Attempt['status'],
  /** The count that staff have entered. */
  metric: number | null = attempt.platform.metric_label === '' ? null : AUDIENCE,
) {
  attempt.status = status;
  if (status !== 'verified') return;
  const { platform, target, account } = attempt;
  // Without a typed handle, as on a platform that needs none, the user's own username stands in.
  addVerified(world, account, {
    provider_id: platform.id,
    handle: target || world.accounts.get(account)!.username,
    metric,
  });
}

/** Applies the staff's decision about a review. */
export function decideReview(world: World, id: string, approve: boolean, metric?: number) {
  const attempt = attemptsOf(world).get(id);
  // Once decided, an attempt is no longer in review, so a second decision is refused.
  if (attempt?.status !== 'review') return refuse(404, 'attempt_not_found');
  settle(world, attempt, approve ? 'verified' : 'declined', metric);
}

export const reviewsOf = (world: World) =>
  [...attemptsOf(world).values()].filter(({ status }) => status === 'review');

/**
 * Four random bytes make eight hex digits, so a code looks like KV-1A2B3C4D.
 */
function begin(world: World, account: string, platform: Platform, target: string): Attempt {
  const code = `KV-${randomBytes(4).toString('hex').toUpperCase()}`;
  const id = world.newId('va_');
  const attempt = { id, account, platform, target, code, at: world.now() };
  attemptsOf(world).set(id, { ...attempt, status: 'pending' });
  // Returns the stored object and not the local one, which was copied on storing. Callers change
  // the result, and those changes must reach the map.
  return attemptsOf(world).get(id)!;
}

/** Adds a verification that waits for the staff. Returns its id. */
export function askForReview(
  world: World,
  account: string,
  platform: string,
  target: string,
  change: Partial<Attempt> = {},
): string {
  // The platform id must exist in the map, as nothing here handles an unknown one.
  const attempt = begin(world, account, platformsOf(world).get(platform)!, target);
  // The change is applied last, so it can override any field, even the status.
  return Object.assign(attempt, { status: 'review' }, change).id;
}

/**
 * Takes the server's own settings out and passes on the rest. A new internal field in Platform
 * must be named here too, or users will receive it.
 */
const offered = ({
  enabled: _,
  available: _places,
  extractor: _method,
  target_kind: _kind,
  target_pattern: _pattern,
  url_template: _template,
  ...platform
}: Platform): VerifyProviderRecord => platform;

const isPlaced = (world: World, { at }: Attempt) => world.now() >= at + PLACING_MS;

function attemptOf(world: World, id: string, account: string): Attempt {
  const attempt = attemptsOf(world).get(id);
  // Someone else's attempt gets the same answer as an unknown one.
  if (attempt?.account !== account) return refuse(404, 'attempt_not_found');
  if (attempt.status === 'pending' && world.now() >= attempt.at + CODE_LIFE_MS)
    return refuse(410, 'attempt_expired');
  return attempt;
}

const answer = ({ id, code, status, platform: { method, inbox } }: Attempt) => ({
  attempt: { id, code, status, provider: { method, inbox } },
});

export const verificationRoutes = [
  route('GET', '/verify/providers', {}, ({ world, me }) => ({
    providers: [...platformsOf(world).values()].filter(({ enabled }) => enabled).map(offered),
    accounts: accountsOf(world, me).map(({ account: _, ...shown }) => shown),
  })),

  route(
    'POST',
    '/verify/start',
    { body: { provider: text(1, 64), target: text(0, 500), location: text(0, 64) } },
    ({ world, me, body }) => {
      const platform = platformsOf(world).get(body.provider);
      if (!platform?.enabled) return refuse(404, 'provider_not_found');
      const target = body.target.trim();
      // After trimming, any space left inside the target is refused, as is an empty target.
      if (platform.needs_target && !/^\S+$/.test(target)) refuse(400, 'bad_target');
      // Compares handles exactly and skips the caller's own accounts, so linking the same one
      // again isn't refused here.
      const isTaken = [...verifiedOf(world).values()].some(
        ({ account, provider_id, handle }) =>
          account !== me && provider_id === platform.id && handle === target,
      );
      if (isTaken) refuse(409, 'already_linked');
      return answer(begin(world, me, platform, target));
    },
  ),

  route('GET', '/verify/attempts/:id', {}, ({ world, me, at }) => {
    const attempt = attemptOf(world, at.id, me);
    const comesByMessage = attempt.platform.method === 'dm_code';
    // With this method the user sends the code as a message, so polling is enough to finish the
    // attempt and no check call is needed.
    if (attempt.status === 'pending' && comesByMessage && isPlaced(world, attempt))
      settle(world, attempt, 'verified');
    return answer(attempt);
  }),

  route(
    'POST',
    '/verify/attempts/:id/check',
    { body: { location: text(0, 64), content_url: text(0, 2000) } },
    ({ world, me, at, body }) => {
      const attempt = attemptOf(world, at.id, me);
      // Repeating the check on a settled attempt only reports its state, which avoids storing the
      // account twice.
      if (attempt.status !== 'pending') return answer(attempt);
      const { locations, method } = attempt.platform;
      const location = locations.find(({ key }) => key === body.location);
      if (location?.needs_url && !URL.canParse(body.content_url)) refuse(400, 'bad_content_url');
      // Manual platforms skip the wait, because staff look for the code and the attempt goes to
      // review.
      if (method !== 'manual' && !isPlaced(world, attempt)) refuse(409, 'code_not_found');
      Object.assign(attempt, { place: location, url: body.content_url || undefined });
      settle(world, attempt, method === 'manual' ? 'review' : 'verified');
      return answer(attempt);
    },
  ),

  route('DELETE', '/verify/accounts/:id', {}, ({ world, me, at }) => {
    // Covers unknown ids as well as other users' accounts. Removing a verification doesn't take
    // the user out of chats already joined.
    if (verifiedOf(world).get(at.id)?.account !== me) refuse(404, 'attempt_not_found');
    verifiedOf(world).delete(at.id);
  }),
];
