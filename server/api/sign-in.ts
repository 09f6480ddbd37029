/*
 * Signs people in by an emailed code or by a token, and manages their sessions. A sign-in route
 * first settles the address, then `accountOf` finds or creates the account, and `openSession`
 * hands out a session token. Sessions are keyed by that token, and an ended one stays in the map
 * with `ended` set. `Mailbox` keeps its codes in memory by address, and the routes give it
 * lower-case addresses both for sending and for checking.
 */
import { randomBytes, randomInt } from 'node:crypto';
import type { SignInAnswer } from '../../src/lib/records';
import { maybe, type Read, text } from '../checks';
import { refuse, route } from '../router';
import { type Account, addAccount, type Session, type World } from '../world';

const CODE_LIFE_MS = 10 * 60_000;
const CODE_WAIT_MS = 60_000;
/**
 * Counted over the 60 minutes before each request, not by the hour of the clock.
 */
const CODES_AN_HOUR = 5;
/**
 * Wrong tries allowed for one code. A new code starts again at 0.
 */
const TRIES = 5;

/** Sends sign-in codes, and keeps them by address. */
export class Mailbox {
  /**
   * Holds one code per address: a new one replaces the last, which then no longer works.
   */
  #sent = new Map<string, { code: string; at: number; tries: number }>();
  /**
   * Times of sending, oldest first. They outlast an expired code, so letting one run out doesn't
   * reset the limits.
   */
  #times = new Map<string, number[]>();

  constructor(
    /** Returns the fixed code of an address, if it has one. */
    private readonly fixed: (email: string) => string | undefined,
    private readonly onCode: (email: string, code: string) => void,
  ) {}

  send(email: string, now: number) {
    const times = (this.#times.get(email) ?? []).filter((at) => at > now - 3_600_000);
    // A code sent 20 seconds ago leaves a wait of 40. Without an earlier one, -Infinity makes the
    // wait negative, so the check passes.
    const wait = (times.at(-1) ?? -Infinity) + CODE_WAIT_MS - now;
    if (wait > 0) refuse(429, 'wait', Math.ceil(wait / 1000));
    if (times.length >= CODES_AN_HOUR) refuse(429, 'too_many');
    // Padding keeps the length at six digits: 482 becomes 000482.
    const code = this.fixed(email) ?? String(randomInt(1_000_000)).padStart(6, '0');
    // Noted only after both checks, so a refused request neither lengthens the wait nor counts
    // towards the hour.
    this.#times.set(email, [...times, now]);
    this.#sent.set(email, { code, at: now, tries: 0 });
    this.onCode(email, code);
  }

  check(email: string, code: string, now: number) {
    const sent = this.#sent.get(email);
    // A code runs out exactly ten minutes after sending. An address without a code gets the same
    // answer.
    if (!sent || sent.at + CODE_LIFE_MS <= now) return refuse(410, 'code_expired');
    // Comes before the comparison, so after five wrong tries even the right code is refused.
    if (sent.tries >= TRIES) refuse(429, 'too_many_attempts');
    if (sent.code !== code) {
      sent.tries += 1;
      refuse(400, 'wrong_code');
    }
    // A code works once. Forgetting the times as well means that the next code can be asked for at
    // once.
    this.#sent.delete(email);
    this.#times.delete(email);
  }

  /**
   * Doesn't look at age or tries, so it may return a code that `check` would refuse. After a
   * successful check there is none.
   */
  codeOf(email: string): string | undefined {
    return this.#sent.get(email)?.code;
  }
}

/** A desktop shell may send other fields, which are ignored. */
const device = {
  device: maybe(text(0, 200)),
  device_id: maybe(text(1, 64)),
  platform: maybe(text(0, 40)),
};
type DeviceRecord = Read<typeof device>;
/**
 * Tests the rough shape only: a single @, no blanks, and at least two characters after a dot in
 * the domain.
 */
export const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/;

/** An account is used on one phone and one computer at a time. */
const place = (platform = 'desktop') =>
  /win|mac|linux|desktop/i.test(platform) ? 'computer' : 'phone';

/** Signs an account in, and ends its session on another device of the same kind. */
export function openSession(world: World, account: Account, on: DeviceRecord): Session {
  // Kinds of device are compared, not platform names: a sign-in on Windows ends a session on a Mac
  // but leaves the phone's. Sessions that have ended already are passed over by `endSession`.
  for (const old of world.sessions.values())
    if (old.account === account.id && place(old.platform) === place(on.platform))
      endSession(world, old, 'session_revoked', 'new_device');
  // The token is 24 random bytes, written as 32 characters. The separate `id` lets the session
  // list name a session without giving its token away.
  const session: Session = {
    id: world.newId('ss_'),
    token: randomBytes(24).toString('base64url'),
    account: account.id,
    device: on.device ?? '',
    deviceId: on.device_id ?? '',
    platform: on.platform ?? 'desktop',
    lastSeen: world.now(),
  };
  world.sessions.set(session.token, session);
  return session;
}

/** `reason` is sent to the device; without one, its sockets just close. */
export function endSession(
  world: World,
  session: Session,
  ended: NonNullable<Session['ended']>,
  reason?: 'new_device' | 'deleted',
) {
  // Ending a session twice keeps the first cause and doesn't tell the device again.
  if (session.ended) return;
  session.ended = ended;
  const theirs = (line: { token: string }) => line.token === session.token;
  // Has to come before the cut, while the sockets are open. Only lines that aren't tied to a chat
  // get the message.
  if (reason !== undefined)
    for (const line of world.hub.lines)
      if (theirs(line) && line.chat === null)
        line.socket.send(JSON.stringify({ type: 'revoked', reason }));
  world.hub.cut(4001, theirs);
}

const signedIn = (
  { world, body }: { world: World; body: DeviceRecord },
  account: Account,
): SignInAnswer => ({
  token: openSession(world, account, body).token,
  needs_profile: account.name === '' || account.username === '',
});

/**
 * Further addresses of an account lead to it too. Deleted accounts are skipped, so their address
 * can start a new one, while a suspended account is refused and not replaced.
 */
function accountOf(world: World, email: string): Account {
  for (const account of world.accounts.values())
    if (!account.deleted && (account.email === email || account.moreEmails.includes(email)))
      return account.suspended ? refuse(403, 'account_suspended') : account;
  return addAccount(world, { id: world.newId('u_'), email });
}

/** Stands in for the tokens of Google and Apple: "test:" and an address. */
function addressIn(token: string): string {
  const email = /^test:(.+)$/.exec(token)?.[1] ?? '';
  return EMAIL.test(email) ? email : refuse(400, 'bad_token');
}

export const signInRoutes = (mailbox: Mailbox) => [
  route('POST', '/auth/otp', { open: true, body: { email: text() } }, ({ world, body }) => {
    if (!EMAIL.test(body.email) || body.email.length > 200) refuse(400, 'bad_email');
    mailbox.send(body.email.toLowerCase(), world.now());
  }),

  route(
    'POST',
    '/auth/verify',
    { open: true, loose: true, body: { email: text(), code: text(0, 20), ...device } },
    (call) => {
      const email = call.body.email.toLowerCase();
      // Must come before `accountOf`, which creates an account for an unknown address: a wrong
      // code leaves no account behind.
      mailbox.check(email, call.body.code, call.world.now());
      return signedIn(call, accountOf(call.world, email));
    },
  ),

  route(
    'POST',
    '/auth/google',
    { open: true, loose: true, body: { id_token: text(1), ...device } },
    (call) => signedIn(call, accountOf(call.world, addressIn(call.body.id_token))),
  ),

  route(
    'POST',
    '/auth/apple',
    { open: true, loose: true, body: { identity_token: text(1), name: text(0, 200), ...device } },
    (call) => {
      const account = accountOf(call.world, addressIn(call.body.identity_token));
      // Fills in the name only if the account has none, so signing in again doesn't undo a later
      // change. It is cut to 40 characters.
      account.name ||= call.body.name.slice(0, 40);
      return signedIn(call, account);
    },
  ),

  route('POST', '/auth/logout', {}, ({ world, session }) => {
    if (session) endSession(world, session, 'unauthorized');
  }),

  route('GET', '/sessions', {}, ({ world, me, session }) => ({
    sessions: [...world.sessions.values()]
      .filter((other) => other.account === me && !other.ended)
      .map((other) => ({
        id: other.id,
        device: other.device,
        platform: other.platform,
        last_seen: other.lastSeen,
        current: other === session,
      })),
  })),

  route('DELETE', '/sessions/:id', {}, ({ world, me, at }) => {
    // The map is keyed by token, so an id has to be searched for. One that belongs to another
    // account is passed over without an error.
    const other = [...world.sessions.values()].find((s) => s.id === at.id && s.account === me);
    if (other) endSession(world, other, 'session_revoked', 'new_device');
  }),
];
