import type { AuditDetail, AuditKind } from '../../src/lib/records';
import { demandTeam, entered } from '../access';
import { maybe, text } from '../checks';
import { route } from '../router';
import { senderFor } from '../views';
import { type Chat, inWorld, type Member, type World } from '../world';

const PAGE = 30;

/** A person in the log, without the name if they acted with a hidden identity. */
type Who = Pick<Member, 'account' | 'anonymous'>;

interface Entry {
  id: number;
  kind: AuditKind;
  at: number;
  by: Who;
  /** A string is the title of a community. */
  target?: Who | string;
  detail?: AuditDetail;
}

const logsOf = inWorld(() => new Map<string, Entry[]>());

/**
 * Adds an entry to the community's log:
 * `logged(world, chat, member, 'ban', { target: other })`,
 * `logged(world, chat, member, 'settings', { detail: { slow_mode: 30 } })`.
 */
export function logged(
  world: World,
  chat: Chat,
  by: Who,
  kind: AuditKind,
  { at = world.now(), ...more }: Partial<Pick<Entry, 'target' | 'detail' | 'at'>> = {},
) {
  if (chat.kind === 'saved' || chat.kind === 'dm' || chat.kind === 'support') return;
  const log = logsOf(world).get(chat.id) ?? [];
  logsOf(world).set(chat.id, log);
  log.push({ id: log.length + 1, kind, at, by: { ...by }, ...more });
}

/** How many members have left or were banned since. */
export const departures = (world: World, chat: Chat, since: number): number =>
  (logsOf(world).get(chat.id) ?? []).filter(
    ({ kind, at }) => at >= since && (kind === 'leave' || kind === 'ban'),
  ).length;

/** The cursor of a page. `next` holds it URL-encoded. */
const PLACE = /^entry (\d+)$/;

export const logRoutes = [
  route('GET', '/chats/:id/audit', { query: { before: maybe(text(1, 40, PLACE)) } }, (call) => {
    const { world, me, at, query } = call;
    const { chat, member } = entered(world, at.id, me);
    demandTeam(member);
    const name = ({ account, anonymous }: Who) => ({
      name: senderFor(world, chat, account, anonymous, me).name,
    });
    const log = logsOf(world).get(chat.id) ?? [];
    const end = query.before ? Number(PLACE.exec(query.before)![1]) : log.length;
    const start = Math.max(0, end - PAGE);
    return {
      events: log
        .slice(start, end)
        .reverse()
        .map(({ id, kind, at: time, by, target, detail }) => ({
          id: String(id),
          kind,
          at: time,
          actor: name(by),
          ...(target && { target: typeof target === 'string' ? { name: target } : name(target) }),
          ...(detail && { detail }),
        })),
      next: start > 0 ? encodeURIComponent(`entry ${start}`) : null,
    };
  }),
];
