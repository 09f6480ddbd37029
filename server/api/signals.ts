/*
 * Turns what an author typed into a complete signal with absolute price levels, and serves the
 * calls that post it, update it and summarise results. Posting runs the input through buildSignal,
 * which either refuses it with a code or returns a signal with status 'open'. Later updates
 * replace the signal on its message. The statistics read those stored signals back, relying on
 * tp_pcts having the same order as tps.
 */
import { entered, isTheirs, reached } from '../access';
import { list, number, one, orNull, record, text } from '../checks';
import { changed, post } from '../posting';
import { refuse, route } from '../router';
import { canSignal, isStaff, messageFor } from '../views';
import type { Message } from '../world';

/**
 * In 'price' mode the value is the price itself; in 'pct' mode it is a distance from the entry in
 * percent.
 */
interface Level {
  mode: 'price' | 'pct';
  value: number;
}
/**
 * Either sl or tps may be left out if rr is given, since buildSignal can derive one from the
 * other.
 */
interface SignalInput {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  sl: Level | null;
  tps: Level[];
  rr: number | null;
  order: 'market' | 'limit';
  note: string;
}

/**
 * Prices are shown as precisely as the entry was typed, within 2 to 8 places: 1.23456 gives 5 and
 * 2000 gives 2.
 */
const decimals = (price: number) =>
  Math.min(8, Math.max(2, String(price).split('.')[1]?.length ?? 0));
const round = (value: number, places: number) => Number(value.toFixed(places));
/**
 * The distance has no sign: from 100 to 98 and from 100 to 102 both give 2.
 */
const percent = (from: number, to: number) => round((Math.abs(to - from) / from) * 100, 2);

/** Works out all levels of a signal from what its author typed. */
export function buildSignal(input: SignalInput): NonNullable<Message['signal']> {
  const bad = (code: string) => refuse(400, `signal_${code}`);
  // Capitals come before the filter, which would otherwise drop small letters: ' btc/usdt '
  // becomes 'BTC/USDT'. The length is checked on the cleaned symbol.
  const symbol = input.symbol
    .trim()
    .toUpperCase()
    .replace(/[^A-Z0-9./_-]/g, '')
    .slice(0, 20);
  const { side, entry } = input;
  // This sign lets the same formulas serve both sides: targets lie above the entry for a buy and
  // below it for a sell.
  const up = side === 'buy' ? 1 : -1;
  if (symbol.length < 2) bad('symbol');
  // Written as a negation so that NaN is refused too.
  if (!(entry > 0)) bad('entry');
  // A ratio of 0 counts as not given.
  const ratio = input.rr || null;
  if (ratio !== null && (ratio < 0.1 || ratio > 20)) bad('rr');
  // With an entry of 200, a 5 percent stop of a buy has way -1 and becomes 200 * 0.95 = 190.
  const priceOf = ({ mode, value }: Level, way: number) =>
    mode === 'price' ? value : entry * (1 + (way * value) / 100);
  // Levels of zero or less are treated as left blank, not as errors.
  const counts = (level: Level | null): level is Level => level !== null && level.value > 0;
  let targets = input.tps
    .filter(counts)
    .slice(0, 3)
    .map((level) => priceOf(level, up));
  let stop = counts(input.sl) ? priceOf(input.sl, -up) : null;
  // The ratio is reward divided by risk and overrides a typed stop. A buy at 100 with a first
  // target of 110 and ratio 2 gets its stop at 95. Without targets, a stop at 95 and the same
  // ratio give a single target at 110.
  if (ratio !== null && targets.length > 0)
    stop = entry - (up * Math.abs(targets[0]! - entry)) / ratio;
  else if (ratio !== null && stop !== null) targets = [entry + up * Math.abs(entry - stop) * ratio];
  // The return lets TypeScript treat stop as a number from here on.
  if (stop === null) return bad('sl');
  if (targets.length === 0) bad('tp');
  // The stop must lie on the losing side of the entry. A buy with a stop 100 percent away lands on
  // 0 and is refused as well.
  if (up * (entry - stop) <= 0 || stop <= 0) bad('sl_side');
  // Each target must lie beyond the one before, beginning from the entry: for a buy at 100, the
  // targets 105 and 103 are refused.
  let last = entry;
  for (const target of targets) {
    if (up * (target - last) <= 0 || target <= 0) bad('tp_order');
    last = target;
  }
  // Ratio and percentages are taken from the rounded levels, so they agree with the prices shown.
  // Rounding can push the stop onto the entry, as 1.049 with an entry of 1.05, and rr is then null
  // instead of a division by zero.
  const digits = decimals(entry);
  const sl = round(stop, digits);
  const tps = targets.map((target) => round(target, digits));
  return {
    symbol,
    side,
    entry,
    sl,
    tps,
    rr: sl === entry ? null : round(Math.abs(tps[0]! - entry) / Math.abs(sl - entry), 2),
    sl_pct: percent(entry, sl),
    tp_pcts: tps.map((target) => percent(entry, target)),
    digits,
    order: input.order,
    note: input.note.slice(0, 500),
    status: 'open',
    status_at: null,
    status_note: '',
    be: false,
  };
}

const level = record({ mode: one('price', 'pct'), value: number() });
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
      const signal = buildSignal(body);
      const message = post(world, chat, {
        id: world.newId('sg_'),
        kind: 'signal',
        sender: me,
        anonymous: member.anonymous,
        signal,
      });
      return { message: messageFor(world, chat, message, me) };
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
      if (!isTheirs(member, message) && !isStaff(member)) refuse(403, 'forbidden');
      const { status } = body;
      const hits = signal.status.startsWith('tp') ? Number(signal.status[2]) : 0;
      const target = status.startsWith('tp') ? Number(status[2]) : null;
      // Checked ahead of the target rules, so a finished signal gets this code whatever update is
      // asked for.
      if (OVER.includes(signal.status)) refuse(409, 'signal_closed');
      if (target !== null && (target <= hits || target > signal.tps.length))
        refuse(409, 'signal_target');
      if (status === 'cancelled' && signal.status !== 'open') refuse(409, 'signal_target');
      // Works on a copy, so the stored signal is replaced in one step. The note of each update
      // takes the place of the last one.
      const next = { ...signal, status_note: body.note };
      if (status === 'be') Object.assign(next, { be: true, sl: signal.entry, sl_pct: 0 });
      else Object.assign(next, { status, status_at: world.now() });
      message.signal = next;
      changed(world, chat, message);
      return { message: messageFor(world, chat, message, me) };
    },
  ),

  route('GET', '/chats/:id/signal-stats', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    const all = chat.messages.flatMap(({ seq, signal, createdAt }) =>
      signal ? [{ seq, signal, createdAt }] : [],
    );
    // Only the target reached last counts, not the sum of those before it. Open, closed and
    // cancelled signals give null and stay out of the win rate.
    const result = ({ signal }: (typeof all)[number]) => {
      const hit = signal.status.startsWith('tp')
        ? signal.tp_pcts[Number(signal.status[2]) - 1]
        : null;
      return signal.status === 'sl' ? -signal.sl_pct : (hit ?? null);
    };
    const results = all.map(result).filter((value) => value !== null);
    const wins = results.filter((value) => value > 0).length;
    const count = (status: string) => all.filter(({ signal }) => signal.status === status).length;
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
