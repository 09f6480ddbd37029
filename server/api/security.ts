/*
 * Keeps a log of what happens around students' devices, and lets chat teams and platform admins
 * act on it. A team's action on a student changes the chat's protection, its bans or a lock, then
 * adds an entry through `noteEvent`, which also alerts people to captures. The log is one list per
 * world; `eventsIn` narrows it to a chat, and `eventRecord` turns entries into what clients get.
 * Locks are stored as end times by account, apply across chats and count as over once the clock
 * reaches them, even while they are still in the map.
 */
import type {
  CaptureAction,
  SecurityEventRecord,
  SecurityStudentRecord,
  StudentDeviceRecord,
  Travelling,
} from '../../src/lib/records';
import { demand, demandTeam, entered, isTeam, may } from '../access';
import { digits, flag, maybe, one, text } from '../checks';
import { chatChanged } from '../posting';
import { deviceClassOf, protectionOf } from '../protection';
import { type Call, caller, mistake, refuse, route } from '../router';
import { userRecord } from '../views';
import { type Chat, inWorld, type Session, type World } from '../world';
import { logged } from './log';
import { leave } from './member';

/**
 * Page length for both the student list and the protection groups.
 */
const PAGE = 20;
const DAY = 24 * 3_600_000;
/**
 * How many days back the device events of a chat reach.
 */
const WATCHED_DAYS = 30;

type Device = Omit<StudentDeviceRecord, 'excluded'>;
/**
 * Holds the account id and the chat itself. `eventRecord` looks up names, title and `locked_until`
 * on reading, so old entries show the present ones.
 */
type SecurityEvent = Omit<SecurityEventRecord, 'id' | 'user' | 'chat_title' | 'locked_until'> & {
  id: string;
  account: string;
  chat: Chat;
};

export const eventsOf = inWorld((): SecurityEvent[] => []);
/** Devices beyond those that have signed in here, by account. */
export const furtherDevicesOf = inWorld(() => new Map<string, Device[]>());
/** Account -> until when it can't enter a link code, and until when it can't change devices. */
export const linkCodeLocksOf = inWorld(() => new Map<string, number>());
export const cooldownsOf = inWorld(() => new Map<string, number>());

/** Adds an event about a student's devices to the security log. */
export function noteEvent(
  world: World,
  chat: Chat,
  account: string,
  event: Partial<SecurityEvent> & Pick<SecurityEvent, 'kind'>,
) {
  // `account` and `chat` come after the spread, so `event` can't replace them. It may bring its
  // own `id` or `at`, which win over the defaults.
  eventsOf(world).push({ id: world.newId('se_'), at: world.now(), ...event, account, chat });
  if (event.kind !== 'capture') return;
  const team = [...chat.members.values()].filter(isTeam).map((member) => member.account);
  const platform = [...world.accounts.values()].filter((one_) => one_.platformAdmin);
  // Someone may be in the team and a platform admin at once, and the Set gives them a single
  // alert: team [a, b] and admins [b, c] give a, b and c.
  for (const id of new Set([...team, ...platform.map(({ id: own }) => own)]))
    world.hub.toAccount(id, { type: 'security_capture', chat_id: chat.id });
}

/**
 * Gives a session the same shape as a stored device, so `devicesOf` can sort both in one list.
 * Ended sessions are kept as inactive devices.
 */
const signedIn = (session: Session): Device => ({
  device_class: deviceClassOf(session.platform),
  device: session.device,
  platform: session.platform,
  city: 'Madrid',
  country: 'ES',
  last_seen: session.lastSeen,
  active: session.ended === undefined,
  session_id: session.id,
});

/** Active devices first, then the latest used. */
const devicesOf = (world: World, account: string): Device[] =>
  [
    ...[...world.sessions.values()].filter((one_) => one_.account === account).map(signedIn),
    ...(furtherDevicesOf(world).get(account) ?? []),
  ].sort((a, b) => Number(b.active) - Number(a.active) || (b.last_seen ?? 0) - (a.last_seen ?? 0));

/**
 * Joins what belongs to this chat (excluded devices, flags, the ban) with what holds for the
 * account everywhere (its devices and the link code lock). The account has to exist, as the `!`
 * takes that for granted. No stored flags means 0 for both recent ones.
 */
function studentRecord(world: World, chat: Chat, account: string): SecurityStudentRecord {
  const { excluded, flags } = protectionOf(world, chat);
  const { id, name, username } = world.accounts.get(account)!;
  const { recent_switch, recent_concurrency, locked_at } = flags.get(account) ?? {};
  return {
    user: { id, name, username },
    devices: devicesOf(world, account).map((device) => ({
      ...device,
      excluded: excluded.has(device.session_id),
    })),
    recent_switch: recent_switch ? 1 : 0,
    recent_concurrency: recent_concurrency ? 1 : 0,
    locked_at,
    link_code_locked_until: running(world, linkCodeLocksOf(world), account),
    banned: chat.banned.has(account),
  };
}

/**
 * Gives the end of a lock while it lies ahead, and null if there is none or it has run out. At
 * time 1000, an end of 1500 gives 1500 and an end of 1000 gives null.
 */
const running = (world: World, until: Map<string, number>, account: string): number | null => {
  const end = until.get(account) ?? 0;
  return end > world.now() ? end : null;
};

/**
 * The cooldown is read now and not when the event happened, so an old entry and a new one of the
 * same account carry the same `locked_until`.
 */
function eventRecord(world: World, noted: SecurityEvent): Travelling<SecurityEventRecord> {
  const { account, chat, ...event } = noted;
  const { id, name, username } = world.accounts.get(account)!;
  const locked_until = running(world, cooldownsOf(world), account);
  const record = { ...event, id: world.numberOf(event.id), locked_until };
  return { ...record, user: { id, name, username }, chat_title: chat.title };
}

/**
 * Sorts a copy. Sorting the log itself would break the search for an account's last event, which
 * relies on the order of adding.
 */
const newestFirst = (events: SecurityEvent[]) =>
  [...events].sort((a, b) => (b.at ?? 0) - (a.at ?? 0));

/**
 * Goes by a mark on the account, so a role in a chat doesn't help here.
 */
function demandPlatform(call: Call) {
  if (!caller(call).platformAdmin) refuse(403, 'admin_only');
}

/**
 * Compares chat objects, not ids, so events have to be noted with the very object that is asked
 * for.
 */
const eventsIn = (world: World, chat: Chat) =>
  newestFirst(eventsOf(world).filter((event) => event.chat === chat));

export const securityRoutes = [
  route(
    'GET',
    '/chats/:id/security',
    { query: { after: maybe(digits(1)) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      // Banned people are listed too, so that they can be let in again.
      const members = [...chat.members.values()].filter((other) => !isTeam(other));
      // `after` is an offset into this joined list, members first. With 45 students, after 20
      // gives positions 20 to 39 and a `next` of "40"; after 40 gives the last five and null.
      const students = [...members.map(({ account }) => account), ...chat.banned];
      const from = query.after ?? 0;
      const end = from + PAGE;
      return {
        students: students.slice(from, end).map((id) => studentRecord(world, chat, id)),
        next: end < students.length ? String(end) : null,
        events: eventsIn(world, chat).map((event) => eventRecord(world, event)),
        policy: protectionOf(world, chat).policy,
        can_ban: may(member, 'ban'),
      };
    },
  ),

  route(
    'POST',
    '/chats/:id/security/students/:uid',
    {
      body: {
        action: one(
          'ban',
          'unban',
          'unlock',
          'revoke_device',
          'restore_device',
          'unlock_link_code',
        ),
        session_id: maybe(text(1, 100)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      const { action, session_id } = body;
      const student = at.uid;
      if (isTeam(chat.members.get(student))) refuse(403, 'cannot_moderate_admin');
      // Banned people count as students of the chat even without a member entry. Otherwise nobody
      // could be unbanned.
      if (!chat.members.has(student) && !chat.banned.has(student)) refuse(404, 'user_not_found');
      const isAboutDevice = action === 'revoke_device' || action === 'restore_device';
      // The two sides differ when a device action lacks its id, or when another action brings one.
      if (isAboutDevice !== (session_id !== undefined))
        mistake('"session_id" goes with a device, and only with one');
      const { excluded, flags } = protectionOf(world, chat);

      if (isAboutDevice) {
        // The list includes ended sessions and further devices, so a device can be revoked or
        // restored while it isn't signed in.
        const device = devicesOf(world, student).find((one_) => one_.session_id === session_id);
        if (!device) return refuse(404, 'device_not_found');
        const { device: to, platform, city, country } = device;
        const isRevoked = action === 'revoke_device';
        // The exclusion is kept in this chat's protection. The session itself isn't ended here.
        if (isRevoked) excluded.add(device.session_id);
        else excluded.delete(device.session_id);
        const kind = isRevoked ? 'device_revoked' : 'device_restored';
        noteEvent(world, chat, student, { kind, to, platform, city, country });
      } else if (action === 'unlock_link_code') {
        // The lock belongs to the account, so lifting it here lifts it for the student's other
        // chats too. The event is noted even if there was no lock.
        linkCodeLocksOf(world).delete(student);
        const done = { kind: 'device_link_limit', action: 'link_code_unlocked' } as const;
        noteEvent(world, chat, student, done);
      } else {
        // The student's other flags are copied over, and only the lock is cleared.
        if (action === 'unlock') flags.set(student, { ...flags.get(student), locked_at: null });
        else {
          // Banning and unbanning take a right of their own besides being in the team. They also
          // go into the chat's log, which 'unlock' doesn't.
          demand(member, 'ban');
          const target = { account: student, anonymous: false };
          logged(world, chat, member, action, { target });
          if (action === 'unban') chat.banned.delete(student);
          else {
            // The ban is in place before the student is taken out, so whatever `leave` sets off
            // already finds them banned.
            chat.banned.add(student);
            leave(world, chat, student);
          }
          chatChanged(world, chat);
        }
        // Serves 'unlock', 'ban' and 'unban', whose names are event kinds as well.
        noteEvent(world, chat, student, { kind: action });
      }
    },
  ),

  route(
    'PATCH',
    '/chats/:id/protection',
    {
      body: {
        mobile_access: maybe(flag),
        mobile_video: maybe(flag),
        desktop_access: maybe(flag),
        desktop_video: maybe(flag),
        protect_download: maybe(flag),
        protect_capture: maybe(flag),
        capture_action: maybe(one<CaptureAction>('close_app', 'report_lock')),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      if (Object.keys(body).length !== 1) mistake('exactly one field');
      // The body's fields are named like those of the policy, so the one that was sent can be
      // copied over as it is.
      Object.assign(protectionOf(world, chat).policy, body);
    },
  ),

  route(
    'GET',
    '/me/protection-groups',
    { query: { after: maybe(text(1, 64)) } },
    ({ world, me, query }) => {
      // Only communities without a parent are listed, so an updates channel isn't offered next to
      // its group.
      const managed = [...world.chats.values()].filter((chat) => {
        const member = chat.members.get(me);
        return chat.kind === 'community' && !chat.parent && !!member && isTeam(member);
      });
      // A missing or unknown `after` gives -1, and adding 1 starts at the front. If `after` names
      // the group at index 19, the page starts at 20.
      const start = managed.findIndex(({ id }) => id === query.after) + 1;
      const page = managed.slice(start, start + PAGE);
      // With exactly 20 groups, 0 + 20 < 20 is false, so no empty page follows. When it is true
      // the page is full, and `page.at(-1)!` has a last group to give.
      const hasMore = start + PAGE < managed.length;
      return {
        groups: page.map(({ id, title }) => ({ id, title })),
        next: hasMore ? page.at(-1)!.id : null,
      };
    },
  ),

  route('GET', '/chats/:id/device-events', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandTeam(member);
    const since = world.now() - WATCHED_DAYS * DAY;
    // An event without a time counts as 0 and so falls outside the period.
    const changes = eventsIn(world, chat).filter(
      ({ kind, at: time }) => (kind === 'switch' || kind === 'blocked') && (time ?? 0) > since,
    );
    // The watch setting is passed on but doesn't filter: past events are listed while it is off,
    // too.
    return {
      enabled: protectionOf(world, chat).isWatched,
      events: changes.map((event) => {
        const account = world.accounts.get(event.account)!;
        const { id, kind, from, to, at: time, locked_until } = eventRecord(world, event);
        const user = userRecord(world, account);
        return { id, kind, from, to, at: time, locked_until, email: account.email, user };
      }),
    };
  }),

  route(
    'PUT',
    '/chats/:id/device-watch',
    { body: { enabled: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      protectionOf(world, chat).isWatched = body.enabled;
    },
  ),

  route('GET', '/admin/devices', {}, (call) => {
    demandPlatform(call);
    const { world } = call;
    return { events: newestFirst(eventsOf(world)).map((event) => eventRecord(world, event)) };
  }),

  route('GET', '/admin/device-link-locks', {}, (call) => {
    demandPlatform(call);
    const { world } = call;
    // Locks that have run out can still be in the map, so they are left out by time.
    const locked = [...linkCodeLocksOf(world)].filter(([, until]) => until > world.now());
    return {
      locks: locked.map(([id, next_at]) => {
        const { name, username } = world.accounts.get(id)!;
        return { user_id: id, name, username, next_at };
      }),
    };
  }),

  route('POST', '/admin/users/:uid/device-unlock', {}, (call) => {
    demandPlatform(call);
    const { world, at } = call;
    // `delete` tells whether there was an entry, so a single call lifts the cooldown and finds out
    // if one was stored. One that has run out still counts.
    if (!cooldownsOf(world).delete(at.uid)) refuse(404, 'user_not_found');
    // An event needs a chat and a cooldown has none, so the chat of the account's last event is
    // used. Without an earlier event nothing is noted.
    const last = eventsOf(world).findLast(({ account }) => account === at.uid);
    if (last) noteEvent(world, last.chat, at.uid, { kind: 'device_unlock' });
  }),

  route('POST', '/admin/users/:uid/device-link-unlock', {}, (call) => {
    demandPlatform(call);
    // Works like the cooldown route, but adds no event to the log.
    if (!linkCodeLocksOf(call.world).delete(call.at.uid)) refuse(404, 'user_not_found');
  }),
];
