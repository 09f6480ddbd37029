/*
 * Handles the HTTP calls that post trading signals in a chat, move their status along, set who may
 * post them and summarise their results. A request body is checked for shape first, then the
 * handler finds the chat and the caller's membership, refuses what isn't allowed and only then
 * changes anything. A signal is stored on its message, so a status update replaces that object and
 * announces the message as changed. The statistics keep no state of their own: they are worked out
 * from the chat's messages on each request.
 */
import type { SignalInput, SignalRecord, SignalsModeRecord } from '../../src/lib/records';
import { computeSignal, round, SignalError } from '../../src/lib/signal/compute';
import { canSignal, demandOwner, entered, isTeam, isTheirs, reached } from '../access';
import { flag, list, maybe, number, one, orNull, record, text } from '../checks';
import { changed, chatChanged, post } from '../posting';
import { mistake, refuse, route } from '../router';
import { messageFor, userRecord } from '../views';
import type { Chat, World } from '../world';
import { logged } from './log';

/** Computes a signal from its author's input, or refuses the call with what is wrong. */
function signalFrom(input: SignalInput): SignalRecord {
  // Only a SignalError is the author's mistake and becomes a 400 with its message. Any other error
  // is rethrown, so that a fault in the program isn't reported as bad input.
  try {
    return computeSignal(input);
  } catch (error) {
    if (error instanceof SignalError) refuse(400, error.message);
    throw error;
  }
}

const POSTERS = ['owner', 'admins', 'list', 'everyone'] as const;

/**
 * A stored value that isn't in POSTERS is reported as 'admins'. Each id in signalPosters must have
 * an account, because the lookup doesn't handle a missing one.
 */
const signalsMode = (world: World, chat: Chat): SignalsModeRecord => ({
  signals: chat.signals,
  who: POSTERS.find((who) => who === chat.signalsWho) ?? 'admins',
  posters: chat.signalPosters.map((id) => userRecord(world, world.accounts.get(id)!)),
});

const level = record({ mode: one('price', 'pct'), value: number() });
/**
 * No update is accepted after these. The tp statuses are absent because a signal that has hit tp1
 * can still reach tp2 or its stop.
 */
const OVER = ['sl', 'closed', 'cancelled'];

export const signalRoutes = [
  route(
    'POST',
    '/chats/:id/signals',
    {
      body: {
        symbol: text(0, 100),
        side: one('buy', 'sell'),
        entry: number(),
        sl: orNull(level),
        tps: list(level, 0, 3),
        rr: orNull(number()),
        order: one('market', 'limit'),
        note: text(0, 500),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      if (!canSignal(chat, member)) refuse(403, 'no_permission_signals');
      // At the very moment the mute ends, posting is allowed again.
      if (member.silencedUntil > world.now()) refuse(403, 'muted_by_admin');
      // Computed before anything is posted, so that refused input leaves no message behind.
      const signal = signalFrom(body);
      post(world, chat, {
        id: world.newId('sg_'),
        kind: 'signal',
        sender: me,
        anonymous: member.anonymous,
        signal,
      });
    },
  ),

  route(
    'POST',
    '/chats/:id/messages/:seq/signal-status',
    {
      body: {
        status: one('tp1', 'tp2', 'tp3', 'be', 'sl', 'closed', 'cancelled'),
        note: text(0, 500),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member, message } = reached(world, at.id, at.seq, me);
      const signal = message.signal ?? refuse(404, 'message_not_found');
      if (!isTheirs(member, message) && !isTeam(member)) refuse(403, 'forbidden');
      const { status } = body;
      // The third character is the target's number: 'tp2' gives 2. Any other status counts as no
      // target hit.
      const hits = signal.status.startsWith('tp') ? Number(signal.status[2]) : 0;
      const target = status.startsWith('tp') ? Number(status[2]) : null;
      if (OVER.includes(signal.status)) refuse(409, 'signal_closed');
      // Targets only move forward but may be skipped. After tp1 of three targets, tp3 is accepted
      // and tp1 refused; with two targets, tp3 is refused.
      if (target !== null && (target <= hits || target > signal.tps.length))
        refuse(409, 'signal_target');
      if (status === 'cancelled' && signal.status !== 'open') refuse(409, 'signal_target');
      const next = { ...signal, status_note: body.note };
      // Break-even moves the stop to the entry, at distance 0, and leaves status alone, so the
      // targets already hit still count.
      if (status === 'be') Object.assign(next, { be: true, sl: signal.entry, sl_pct: 0 });
      else Object.assign(next, { status, status_at: world.now() });
      message.signal = next;
      changed(world, chat, message);
      return { message: messageFor(world, chat, message, me) };
    },
  ),

  route('GET', '/chats/:id/signals-mode', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    return signalsMode(world, chat);
  }),

  route(
    'PUT',
    '/chats/:id/signals-mode',
    {
      body: {
        enabled: maybe(flag),
        who: maybe(one(...POSTERS)),
        posters: maybe(list(text(1, 64), 0, 500)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandOwner(member);
      // An empty body and one with two fields are both refused. Below, ?? keeps the old value of
      // an absent field, while enabled: false still takes effect.
      if (Object.keys(body).length !== 1) mistake('exactly one field');
      chat.signals = body.enabled ?? chat.signals;
      chat.signalsWho = body.who ?? chat.signalsWho;
      if (body.posters) {
        const all = [...chat.members.keys()];
        const named = (one: string) => (id: string) =>
          id === one || world.accounts.get(id)?.username === one;
        // Posters may be named by id or username, but only members are found. If a member is named
        // both ways next to an unknown name, the matches are [a, a, undefined] and [a] is stored.
        // An empty list clears the posters.
        const found = body.posters.map((one) => all.find(named(one)));
        chat.signalPosters = [...new Set(found)].filter((id) => id !== undefined);
      }
      if (body.enabled !== undefined)
        logged(world, chat, member, 'settings', { detail: { signals: body.enabled } });
      chatChanged(world, chat);
      return signalsMode(world, chat);
    },
  ),

  route('GET', '/chats/:id/signal-stats', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    const all = chat.messages.flatMap(({ seq, signal, createdAt }) =>
      signal ? [{ seq, signal, createdAt }] : [],
    );
    // The current status alone decides: tp2 yields the second target's percentage, sl the negative
    // stop distance, and the rest null, meaning no result.
    const result = ({ signal }: (typeof all)[number]) => {
      const hit = signal.status.startsWith('tp')
        ? signal.tp_pcts[Number(signal.status[2]) - 1]
        : null;
      return signal.status === 'sl' ? -signal.sl_pct : (hit ?? null);
    };
    const results = all.map(result).filter((value) => value !== null);
    const wins = results.filter((value) => value > 0).length;
    const count = (status: string) => all.filter(({ signal }) => signal.status === status).length;
    // Results of 2, -1 and 3 give 2 wins, 1 loss, a win rate of 67 and a net of 4. Without results
    // the rate is null, which avoids dividing by zero.
    return {
      win_rate: results.length > 0 ? Math.round((wins / results.length) * 100) : null,
      wins,
      losses: results.length - wins,
      open: count('open'),
      closed: count('closed'),
      cancelled: count('cancelled'),
      net_pct: round(
        results.reduce((sum, value) => sum + value, 0),
        2,
      ),
      recent: all
        .slice(-30)
        .reverse()
        .map((entry) => ({
          seq: entry.seq,
          side: entry.signal.side,
          symbol: entry.signal.symbol,
          status: entry.signal.status,
          at: entry.signal.status_at ?? entry.createdAt,
          result_pct: result(entry),
        })),
    };
  }),
];
