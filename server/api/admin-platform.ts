/*
 * Serves the staff's platform-wide tools: live statistics, feature switches and the list of
 * capture programs. The statistics are computed afresh from accounts, chats and security events on
 * each request. Feature changes replace world.features and then notify the accounts, while the
 * program list is kept per world with a version number that rises with each write or delete.
 */
import type { CaptureProgramsRecord } from '../../src/lib/records';
import { featureNames } from '../../src/lib/records/feature-names';
import { demandPlatformAdmin } from '../access';
import { flag, maybe, one, text } from '../checks';
import { mistake, refuse, route } from '../router';
import { type Chat, inWorld, type World } from '../world';
import { eventsOf } from './security';

const DAY = 24 * 3_600_000;
const MOST_PROGRAMS = 500;

const programsOf = inWorld((): CaptureProgramsRecord & { version: number } => ({
  version: 14,
  rules: [
    { process: 'obs64.exe', label: 'OBS Studio', category: 'recording' },
    { process: 'bandicam.exe', label: 'Bandicam', category: 'recording' },
    { process: 'zoom.exe', label: 'Zoom', category: 'meeting' },
    { process: 'anydesk.exe', label: 'AnyDesk', category: 'remote' },
    { process: 'skype.exe', label: 'Skype', category: 'call' },
    { process: 'discord.exe', label: 'Discord', category: 'share' },
  ],
}));

/**
 * Each known feature becomes an optional flag, so the body check follows the list of feature
 * names.
 */
const switchFields = Object.fromEntries(featureNames.map((name) => [name, maybe(flag)]));

/**
 * Allows 1 to 90 letters, digits, underscores, spaces or the listed signs before ".exe", in any
 * case. "my app (2).exe" passes, while a path with a slash fails.
 */
const PROCESS = /^[\w .()+!-]{1,90}\.exe$/i;
const PROGRAM = {
  process: text(0, 200),
  label: text(0, 200),
  category: one('recording', 'meeting', 'remote', 'call', 'share'),
};

function statsOf(world: World) {
  const now = world.now();
  // Today means the last 24 hours, not the calendar day.
  const today = now - DAY;
  const accounts = [...world.accounts.values()].filter(({ deleted }) => !deleted);
  const communities = [...world.chats.values()].filter(
    ({ kind }) => kind === 'group' || kind === 'community',
  );
  // The set counts a person once, however many messages they wrote in however many communities.
  const writersSince = (since: number) =>
    new Set(
      communities.flatMap(({ messages }) =>
        messages.filter(({ createdAt }) => createdAt >= since).map(({ sender }) => sender),
      ),
    );
  // DAY / 48 is 1,800,000 ms, so whoever wrote in the last half hour counts as online even without
  // an open connection.
  const isOnline = writersSince(now - DAY / 48);
  // These are memberships, not people: someone who joined three communities today adds three joins
  // but one joiner.
  const joins = communities.flatMap(({ members }) =>
    [...members.values()].filter(({ joinedAt }) => joinedAt >= today),
  );
  // An event without a time, whether undefined or null, counts as time 0 and so falls outside
  // today.
  const events = eventsOf(world).filter(({ at = 0 }) => (at ?? 0) >= today);
  const count = (format: Chat['format']) =>
    communities.filter((chat) => chat.format === format).length;
  return {
    online_now: accounts.filter(({ id }) => world.hub.isOpen(id) || isOnline.has(id)).length,
    live_rooms: communities.filter(({ room }) => room !== null).length,
    active_today: writersSince(today).size,
    active_week: writersSince(now - 7 * DAY).size,
    joins_today: joins.length,
    joiners_today: new Set(joins.map(({ account }) => account)).size,
    // Most people of the lively world exist only as numbers in its communities.
    users:
      accounts.length +
      communities.reduce((sum, chat) => sum + (chat.parent ? 0 : chat.furtherMembers), 0),
    users_today: new Set(joins.map(({ account }) => account)).size,
    groups: count('group'),
    channels: count('channel'),
    communities_today: communities.filter(({ createdAt }) => createdAt >= today).length,
    device_switches_today: events.filter(({ kind }) => kind === 'switch').length,
    device_blocked_today: events.filter(({ kind }) => kind === 'blocked').length,
  };
}

export const adminPlatformRoutes = [
  route('GET', '/admin/stats', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return statsOf(world);
  }),

  route('GET', '/admin/features', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return { features: world.features };
  }),

  route('PATCH', '/admin/features', { body: switchFields }, ({ world, me, body }) => {
    demandPlatformAdmin(world, me);
    if (Object.keys(body).length !== 1) mistake('one switch at a time');
    // Switches that the body doesn't name keep their value.
    world.features = { ...world.features, ...body };
    // Makes every app fetch its features again.
    for (const account of world.accounts.keys()) world.hub.toAccount(account, { type: 'joined' });
    return { features: world.features };
  }),

  route('GET', '/admin/capture-programs', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return programsOf(world);
  }),

  route('PUT', '/admin/capture-programs/:process', { body: PROGRAM }, (call) => {
    const { world, me, at, body } = call;
    demandPlatformAdmin(world, me);
    const programs = programsOf(world);
    const process = body.process.trim().toLowerCase();
    const label = body.label.trim();
    // The body's name is compared after trimming and lowercasing, so the path must already carry
    // it in that form: "OBS64.exe" in the body fits only "obs64.exe" in the path.
    if (process !== at.process) mistake('the path names another program');
    if (!PROCESS.test(process) || label === '' || label.length > 80)
      refuse(400, 'capture_rules_invalid');
    const rule = { ...body, process, label };
    const held = programs.rules.findIndex((other) => other.process === process);
    // A known program is replaced in place, which works even when the list is full; the limit
    // stops only new ones.
    if (held >= 0) programs.rules[held] = rule;
    else if (programs.rules.length >= MOST_PROGRAMS) refuse(409, 'capture_rules_full');
    else programs.rules.push(rule);
    programs.version += 1;
    return programs;
  }),

  route('DELETE', '/admin/capture-programs/:process', {}, ({ world, me, at }) => {
    demandPlatformAdmin(world, me);
    const programs = programsOf(world);
    // An unknown name removes nothing, yet the version still rises.
    programs.rules = programs.rules.filter(({ process }) => process !== at.process);
    programs.version += 1;
    return programs;
  }),
];
