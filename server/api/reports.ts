/*
 * Stores reports in the world's list and lets a chat's staff read and settle those addressed to
 * its admins. An entry is the request body plus the reporter, the time and a `done` flag. Names
 * and message texts aren't stored but looked up on each reading.
 */
import { demandStaff, entered } from '../access';
import { flag, maybe, one, text, whole } from '../checks';
import { refuse, route } from '../router';
import { findMessage } from '../views';

/**
 * The body check of the report route is built from this list, so a reason has to stand here to be
 * accepted.
 */
const REASONS = [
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
      // A repeat is known by id and account together; it gets the same empty answer and leaves
      // `done` alone. The server's fields come after the spread, so the body can't set them.
      if (!world.reports.some((report) => report.id === body.id && report.by === me))
        world.reports.push({ ...body, by: me, at: world.now(), done: false });
      return {};
    },
  ),

  route('GET', '/chats/:id/reports', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandStaff(member);
    // Reports sent without the 'admins' scope are stored too, but don't appear in this list.
    const here = world.reports.filter((r) => r.chat_id === chat.id && r.scope === 'admins');
    return {
      reports: here.map((report) => ({
        id: report.id,
        reason: report.reason,
        admin_status: report.done ? 'done' : 'open',
        created_at: report.at,
        target_kind: report.target_kind,
        target_id: report.target_id,
        target_name: world.accounts.get(String(report.target_id))?.name,
        seq: report.seq,
        preview: report.seq === undefined ? undefined : findMessage(chat, Number(report.seq))?.text,
        comment: report.comment,
      })),
    };
  }),

  route(
    'POST',
    '/chats/:id/reports/:report',
    { body: { done: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandStaff(member);
      // The chat is compared as well, so staff can't change a report of another chat by its id.
      const report = world.reports.find((r) => r.id === at.report && r.chat_id === chat.id);
      if (!report) return refuse(404, 'report_not_found');
      report.done = body.done;
      return {};
    },
  ),
];
