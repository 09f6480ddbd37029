/*
 * Gives platform staff what they need to moderate: open reports, a search through communities, the
 * reading of a community's messages and the removal of one. Searching, opening and deleting leave
 * entries in an access log, kept newest first, which staff can read too. Deciding a report closes
 * it and may remove the message or suspend its author. Each route demands a platform admin before
 * anything else.
 */
import type { AccessLogRecord, PlatformReportRecord, Travelling } from '../../src/lib/records';
import { demandPlatformAdmin } from '../access';
import { digits, maybe, one, text } from '../checks';
import { remove } from '../posting';
import { refuse, route } from '../router';
import { memberCount, senderFor } from '../views';
import { type Chat, findMessage, inWorld, type Message, type World } from '../world';
import { logged } from './log';
import { platformReports } from './report';
import { endSession } from './sign-in';

/** Communities that one search covers. */
const BATCH = 12;
const HITS_EACH = 20;
const PAGE = 60;

const accessLogOf = inWorld((): AccessLogRecord[] => []);

/** Logs how a staff member used the right to read all chats. */
export function keepAccess(
  world: World,
  me: string,
  entry: Omit<AccessLogRecord, 'id' | 'at' | 'admin_name'> & { at?: number },
) {
  // The account must exist; the routes here call this only after demandPlatformAdmin. The name is
  // stored as it is now, so a later rename doesn't alter old entries.
  const admin_name = world.accounts.get(me)!.name;
  // The entry is spread last, so a time that it brings along wins over the current one.
  accessLogOf(world).unshift({ id: world.newId('al_'), at: world.now(), admin_name, ...entry });
}

type Report = ReturnType<typeof platformReports>[number];

/** The reported content and its author. */
function subjectOf(world: World, { target }: Report) {
  // Without a separate chat, the target's own id is tried as a chat id.
  const chat = world.chats.get(target.chat ?? target.id);
  const found = chat && target.seq !== undefined ? findMessage(chat, target.seq) : undefined;
  // A deleted message no longer counts as content to show or remove, but its sender, taken from
  // `found` below, is still known and can be suspended.
  const message = found?.kind === 'deleted' ? undefined : found;
  const request = target.kind === 'request' ? world.requests.get(target.id) : undefined;
  const id = target.kind === 'user' ? target.id : (found?.sender ?? request?.student);
  return { chat, message, request, poster: id === undefined ? undefined : world.accounts.get(id) };
}

function reportRecord(world: World, report: Report): Travelling<PlatformReportRecord> {
  const { chat, message, request, poster } = subjectOf(world, report);
  // An empty text also falls through to the request, because || is used and not ??.
  const said = message?.text || request?.messages.map((one_) => one_.text).join('\n');
  // Fields without a value are left out of the record.
  return {
    id: world.numberOf(report.id),
    reason: report.reason,
    ...(chat && { chat_title: chat.title }),
    ...(poster && { sender_name: poster.name }),
    ...(said && { text: said }),
    has_media: message?.media ? 1 : 0,
    ...(report.comment !== '' && { comment: report.comment }),
    can_remove: message !== undefined,
    can_suspend: poster !== undefined && !poster.suspended,
  };
}

const isCommunity = ({ kind }: Chat) => kind === 'group' || kind === 'community';

const isWritten = ({ kind }: Message) => kind !== 'deleted' && kind !== 'system';

/**
 * The word must already be in lower case, since only the message text is lowered here. Of 50
 * matches the last 20 are returned, the 50th first.
 */
function hitsIn(world: World, chat: Chat, word: string, me: string) {
  return chat.messages
    .filter((message) => isWritten(message) && message.text.toLowerCase().includes(word))
    .slice(-HITS_EACH)
    .reverse()
    .map(({ seq, createdAt, sender, anonymous, text: written }) => ({
      chat: { id: chat.id, title: chat.title, visibility: chat.visibility },
      message: {
        seq,
        created_at: createdAt,
        sender: { name: senderFor(world, chat, sender, anonymous, me).name },
        text: written,
      },
    }));
}

export const adminReviewRoutes = [
  route('GET', '/admin/reports', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    const open = platformReports(world).filter(({ isDecided }) => !isDecided);
    return { reports: open.map((report) => reportRecord(world, report)) };
  }),

  route(
    'POST',
    '/admin/reports/:id',
    { body: { action: one('remove', 'suspend', 'dismiss') } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      const report = platformReports(world).find(({ id }) => id === world.numbered(at.id));
      // A decided report is treated like an unknown one, so no report is acted on twice.
      if (!report || report.isDecided) return refuse(404, 'report_not_found');
      const { chat, message, poster } = subjectOf(world, report);
      if (body.action === 'suspend') {
        if (!poster) return refuse(404, 'user_not_found');
        // This check comes before any change, so a refused suspension leaves account, sessions and
        // report as they were.
        if (poster.platformAdmin) refuse(403, 'cannot_suspend_admin');
        poster.suspended = true;
        for (const session of world.sessions.values())
          if (session.account === poster.id) endSession(world, session, 'unauthorized');
      }
      // A suspension removes the reported message as well. If there is no message left, the report
      // is still closed.
      if (body.action !== 'dismiss' && chat && message) remove(world, chat, message);
      report.isDecided = true;
    },
  ),

  route(
    'GET',
    '/admin/search',
    { query: { q: text(2, 200), offset: digits() } },
    ({ world, me, query }) => {
      demandPlatformAdmin(world, me);
      const communities = [...world.chats.values()].filter(isCommunity);
      const batch = communities.slice(query.offset, query.offset + BATCH);
      const word = query.q.toLowerCase();
      const hits = batch.flatMap((chat) => hitsIn(world, chat, word, me));
      // The search is logged even when it finds nothing.
      keepAccess(world, me, { action: 'search', q: query.q, hits: hits.length });
      // With 30 communities, offset 12 scans 12 and gives next 24; offset 24 scans the last 6 and
      // gives null. The client repeats the search with next as its offset.
      const end = query.offset + batch.length;
      return { hits, scanned: batch.length, next: end < communities.length ? end : null };
    },
  ),

  route('GET', '/admin/access-log', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return { log: accessLogOf(world) };
  }),

  route(
    'GET',
    '/admin/chats/:id/messages',
    { query: { before: maybe(digits(1)) } },
    ({ world, me, at, query }) => {
      demandPlatformAdmin(world, me);
      const chat = world.chats.get(at.id);
      if (!chat || !isCommunity(chat)) return refuse(404, 'chat_not_found');
      const { title, visibility } = chat;
      // Reading back through a chat calls this route once per page. A new entry is added only if
      // the newest one isn't the opening of a chat with this title.
      const [last] = accessLogOf(world);
      if (last?.action !== 'open' || last.chat_title !== title)
        keepAccess(world, me, { action: 'open', chat_title: title });
      // Message number n is taken to sit at index n - 1. With before 101 the end is 100, and the
      // page holds numbers 41 to 100. Without it, Infinity leaves the length as the end.
      const end = Math.min(chat.messages.length, (query.before ?? Infinity) - 1);
      return {
        chat: { title, visibility, member_count: memberCount(chat) },
        messages: chat.messages.slice(Math.max(0, end - PAGE), end).map((message) => ({
          seq: message.seq,
          kind: message.kind,
          created_at: message.createdAt,
          text: message.text,
          sender: { name: senderFor(world, chat, message.sender, message.anonymous, me).name },
        })),
      };
    },
  ),

  route('DELETE', '/admin/chats/:id/messages/:seq', {}, ({ world, me, at }) => {
    demandPlatformAdmin(world, me);
    const chat = world.chats.get(at.id);
    const message = chat && findMessage(chat, Number(at.seq));
    // System messages and those already deleted can't be deleted here.
    if (!chat || !message || !isWritten(message)) return refuse(404, 'message_not_found');
    // The values are read and logged before remove runs, so the log doesn't depend on what is left
    // of the message afterwards.
    const { seq, kind, text: written, sender, anonymous } = message;
    logged(world, chat, { account: me, anonymous: false }, 'delete', {
      target: { account: sender, anonymous },
      detail: { seq, kind, text: written },
    });
    keepAccess(world, me, { action: 'delete', chat_title: chat.title });
    remove(world, chat, message);
  }),
];
