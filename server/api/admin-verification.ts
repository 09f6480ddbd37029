/*
 * Lets platform staff manage the providers used for verification, decide pending reviews and set
 * which verified accounts a chat requires. Providers, reviews and requirements are held by
 * verification.ts; this code checks the input, converts between stored and sent forms and calls
 * the functions there. Each route demands a platform admin first, including the two under /chats.
 */
import type { AdminProviderRecord, VerifyReviewRecord } from '../../src/lib/records';
import { demandPlatformAdmin } from '../access';
import { anything, flag, list, maybe, one, orNull, record, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import type { World } from '../world';
import {
  admitVerified,
  decideReview,
  platformsOf,
  requireAccounts,
  requirementsOf,
  reviewsOf,
} from './verification';
import { type Platform, PLATFORMS } from './verification-platforms';

/**
 * Stored records use empty strings where the sent form has null, hence || and not ??. Locations
 * are stored as whole objects but sent as keys.
 */
const adminRecord = (platform: Platform): AdminProviderRecord => ({
  ...platform,
  inbox: platform.inbox || null,
  target_pattern: platform.target_pattern || null,
  url_template: platform.url_template || null,
  locations: platform.locations.map(({ key }) => key),
  available: platform.available.map(({ key, label }) => ({ key, label })),
});

function reviewRecord(
  world: World,
  { id, account, platform, target, place, url, code }: ReturnType<typeof reviewsOf>[number],
): VerifyReviewRecord {
  // A review must belong to an existing account; otherwise this line throws.
  const { name, username } = world.accounts.get(account)!;
  return {
    id,
    provider_id: platform.id,
    provider_name: platform.name,
    name,
    username,
    target,
    code,
    ...(place && { location: place.key, location_label: place.label }),
    ...(url !== undefined && { open_url: url }),
    ...(platform.metric_label !== '' && { metric_label: platform.metric_label }),
  };
}

const METHODS = ['bio_code', 'dm_code', 'manual', 'page_code'];
const short = text(0, 500);
/**
 * The field may be absent, null or a text of up to 500 characters.
 */
const set = maybe(orNull(short));

/** The whole record; without a name, only `enabled` changes. */
const PLATFORM = {
  id: maybe(short),
  enabled: maybe(one<boolean | number>(true, false, 0, 1)),
  name: set,
  method: set,
  inbox: set,
  needs_target: maybe(orNull(flag)),
  target_label: set,
  target_hint: set,
  metric_label: set,
  steps: maybe(orNull(text(0, 5000))),
  locations: maybe(orNull(list(short))),
  available: anything,
  extractor: set,
  target_kind: set,
  target_pattern: set,
  url_template: set,
};

const RULES = {
  official: flag,
  match: one('all', 'any'),
  rules: list(record({ provider_id: text(1, 64), min_metric: whole() })),
};

export const adminVerificationRoutes = [
  route('GET', '/admin/verify', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      providers: [...platformsOf(world).values()].map(adminRecord),
      reviews: reviewsOf(world).map((review) => reviewRecord(world, review)),
    };
  }),

  route('PUT', '/admin/verify/providers/:id', { body: PLATFORM }, ({ world, me, at, body }) => {
    demandPlatformAdmin(world, me);
    // An id has 2 to 40 characters and starts with a small letter: "x_1" passes, "a" and "X1"
    // don't.
    if (!/^[a-z][a-z0-9_]{1,39}$/.test(at.id)) refuse(400, 'bad_id');
    const held = platformsOf(world).get(at.id);
    // If the switch is omitted, a known provider keeps its state and a new one starts enabled. The
    // double negation turns 0 and 1 into booleans.
    const enabled = body.enabled === undefined ? (held?.enabled ?? true) : !!body.enabled;
    const { name } = body;
    const method = body.method ?? '';
    const inbox = body.inbox ?? '';
    const target_label = body.target_label ?? '';
    const locations = body.locations ?? [];
    // The loose comparison catches both null and an absent name. This form changes only the
    // switch, so the provider must already exist.
    if (name == null) {
      if (!held) return refuse(404, 'provider_not_found');
      held.enabled = enabled;
      return;
    }
    // A missing method has become an empty string, which isn't in METHODS and is refused here.
    if (name.trim() === '' || !METHODS.includes(method)) refuse(400, 'bad_provider');
    if (method === 'dm_code' && inbox.trim() === '') refuse(400, 'inbox_required');
    // The possible places come from the built-in platforms and not from the body. An id that isn't
    // built in has none.
    const available = PLATFORMS.find(({ id }) => id === at.id)?.available ?? [];
    if (method === 'bio_code' && available.length > 0 && locations.length === 0)
      refuse(400, 'locations_required');
    // The record is replaced as a whole, so omitted fields fall back to their defaults instead of
    // keeping old values. needs_target is derived from the method and label, and location keys
    // that aren't available are dropped.
    platformsOf(world).set(at.id, {
      id: at.id,
      enabled,
      name,
      method,
      inbox,
      needs_target: method !== 'dm_code' && target_label !== '',
      target_label,
      target_hint: body.target_hint ?? '',
      metric_label: body.metric_label ?? '',
      steps: body.steps ?? '',
      locations: locations.flatMap((key) => available.find((place) => place.key === key) ?? []),
      available,
      extractor: body.extractor ?? '',
      target_kind: body.target_kind ?? 'text',
      target_pattern: body.target_pattern ?? '',
      url_template: body.url_template ?? '',
    });
  }),

  route(
    'POST',
    '/admin/verify/reviews/:id',
    { body: { approve: flag, metric: orNull(text(1, 16, /^\d+$/)) } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      const { approve, metric } = body;
      // The metric arrives as a string of digits or null; null is passed on as undefined.
      decideReview(world, at.id, approve, metric === null ? undefined : Number(metric));
    },
  ),

  route('GET', '/chats/:id/rules', {}, ({ world, me, at }) => {
    demandPlatformAdmin(world, me);
    const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
    // A chat without requirements reads as "all" with an empty list.
    const { match = 'all', rules = [] } = requirementsOf(world).get(chat.id) ?? {};
    const providers = [...platformsOf(world).values()].map(
      ({ id, name, enabled, metric_label }) => ({ id, name, enabled, metric_label }),
    );
    return { providers, official: chat.official, match, rules };
  }),

  route('PUT', '/chats/:id/rules', { body: RULES }, ({ world, me, at, body }) => {
    demandPlatformAdmin(world, me);
    const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
    const { official, match, rules } = body;
    chat.official = official;
    // An empty list is passed as null, so a chat never gets a requirement with no rules in it.
    requireAccounts(world, chat.id, rules.length > 0 ? rules : null, match);
    // The new rules must be stored first, so that admission goes by them and not by the previous
    // ones.
    if (rules.length > 0) admitVerified(world, chat.id);
    chatChanged(world, chat);
  }),
];
