/*
 * Takes in reports and lets a chat's team see and settle the ones meant for it. One list per world
 * holds them all, and two flags on each entry say whether the team, the platform's staff or both
 * handle it. `report` adds entries, `platformReports` reads the staff's share, and the chat routes
 * pick theirs by the chat stored in the target.
 */
import type { ReportReason } from '../../src/lib/records';
import { demandTeam, entered } from '../access';
import { flag, maybe, one, text, whole } from '../checks';
import { refuse, route } from '../router';
import { findMessage, inWorld, type World } from '../world';

export const REASONS: ReportReason[] = [
  'child_safety',
  'spam',
  'abuse',
  'sexual',
  'violence',
  'scam',
  'bullying',
  'swearing',
  'racism',
  'religious',
  'off_topic',
  'talks_too_much',
  'other',
];

interface Report {
  /**
   * Picked by the caller in the route below, so two people may use the same one. A report is
   * therefore told apart by `id` and `by` together.
   */
  id: string;
  by: string;
  at: number;
  reason: ReportReason;
  comment: string;
  target: {
    kind: 'message' | 'user' | 'chat' | 'request';
    id: string;
    /**
     * The team's routes match on this, so a report without it doesn't show up for a team.
     */
    chat?: string;
    seq?: number;
  };
  /** The chat's own team decides it. */
  forTeam: boolean;
  /** The staff decide it too: all reports that aren't for a team, and some that are. */
  forPlatform: boolean;
  /** Set by the team. `isDecided` is set by the staff. */
  done: boolean;
  isDecided: boolean;
}
const reportsOf = inWorld((): Report[] => []);

/** Stores a report. A repeated one is ignored. */
export function report(
  world: World,
  given: Pick<Report, 'id' | 'by' | 'reason' | 'comment' | 'target'> &
    Partial<Pick<Report, 'forTeam' | 'forPlatform'>>,
) {
  const reports = reportsOf(world);
  // A client can send the same report again after a lost answer: the first entry stays, along with
  // its `done` state.
  if (reports.some(({ id, by }) => id === given.id && by === given.by)) return;
  // `given` is spread last, so its values win over the defaults. With `forTeam` true and no
  // `forPlatform`, the report stays with the team alone.
  reports.push({
    forTeam: false,
    forPlatform: !given.forTeam,
    done: false,
    isDecided: false,
    at: world.now(),
    ...given,
  });
}

/** The reports that staff have to read. */
export const platformReports = (world: World) =>
  reportsOf(world).filter(({ forPlatform }) => forPlatform);

export const reportRoutes = [
  route(
    'POST',
    '/reports',
    {
      body: {
        id: text(1, 64),
        target_kind: one('message', 'user', 'chat'),
        target_id: text(1, 64),
        chat_id: maybe(text(1, 64)),
        seq: maybe(whole(1)),
        reason: one(...REASONS),
        comment: text(0, 500),
        scope: maybe(one('admins')),
        also_platform: maybe(flag),
      },
    },
    ({ world, me, body }) => {
      const { id, reason, comment, target_kind, target_id, chat_id, seq } = body;
      const target = { kind: target_kind, id: target_id, chat: chat_id, seq };
      const forTeam = body.scope === 'admins';
      // Writing to a chat's team takes access to that chat. Reports for the platform alone skip
      // this check.
      if (forTeam) entered(world, chat_id ?? '', me);
      // Child safety reaches the platform in any case: with the scope 'admins' it sets both flags,
      // while 'spam' with that scope sets only `forTeam` unless `also_platform` is true.
      const forPlatform = !forTeam || body.also_platform === true || reason === 'child_safety';
      report(world, { id, by: me, reason, comment, target, forTeam, forPlatform });
    },
  ),

  route('GET', '/chats/:id/reports', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandTeam(member);
    const here = reportsOf(world).filter((r) => r.target.chat === chat.id && r.forTeam);
    return {
      reports: here.map(({ id, reason, comment, done, at: time, target }) => {
        // A message that is found decides the kind, the preview and whose name is shown. Otherwise
        // `target.id` is looked up as an account.
        const message = target.seq === undefined ? undefined : findMessage(chat, target.seq);
        return {
          id: world.numberOf(id),
          reason,
          admin_status: done ? 'done' : 'open',
          created_at: time,
          target_kind: message ? 'message' : 'user',
          target_id: target.id,
          target_name: world.accounts.get(message?.sender ?? target.id)?.name,
          seq: target.seq,
          preview: message?.text,
          comment,
        };
      }),
    };
  }),

  route(
    'POST',
    '/chats/:id/reports/:report',
    { body: { done: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      // The listing gives ids out through `numberOf`, so the one in the path goes through
      // `numbered` before it is compared. Matching the chat too keeps a team from settling another
      // chat's reports.
      const found = reportsOf(world).find(
        ({ id, target }) => id === world.numbered(at.report) && target.chat === chat.id,
      );
      if (!found) return refuse(404, 'report_not_found');
      found.done = body.done;
    },
  ),
];
