/*
 * Answers requests for what a client needs to draw a card: a link's title and site, a lesson's
 * poster and duration, a chat's bot, and a promo that shows one chat inside another. The link
 * preview is worked out from the text of the URL alone; the linked page is not requested. The
 * routes that name a chat start with entered(), and use the chat and member it yields for the rest
 * of their work.
 */
import { lessonDuration } from '../../src/lib/records/course';
import { demand, entered } from '../access';
import { maybe, text } from '../checks';
import { post } from '../posting';
import { refuse, route } from '../router';
import { memberCount } from '../views';
import { courseOf, posterOf } from './course';
import { logged } from './log';

export const cardRoutes = [
  route('GET', '/link-preview', { query: { url: text(1, 2000) } }, ({ query }) => {
    let url: URL;
    try {
      url = new URL(query.url);
    } catch {
      return refuse(400, 'bad_url');
    }
    const words = decodeURIComponent(url.pathname)
      .split(/[^\p{L}\p{N}]+/u)
      .filter(Boolean);
    const title = words.join(' ');
    const site = url.hostname.replace(/^www\./, '');
    // A path without letters or digits, such as "/", leaves nothing to make a title or description
    // from.
    if (title === '') return { url: url.href, site };
    return {
      title: title.charAt(0).toUpperCase() + title.slice(1),
      url: url.href,
      site,
      desc: `What ${site} has to say about ${title}.`,
    };
  }),

  route('GET', '/chats/:id/lessons/:lesson/card', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    const { lesson } = at;
    const known = courseOf(world, chat).lessons.find(({ id }) => id === lesson);
    if (!known) return refuse(404, 'lesson_not_found');
    return {
      poster_url: posterOf(world, chat, lesson, known.poster),
      duration: lessonDuration(known),
    };
  }),

  route('GET', '/chats/:id/bot-info', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    const bot = chat.bot === null ? undefined : world.accounts.get(chat.bot);
    return { bot: bot ? { name: bot.name, can_ask: true } : null };
  }),

  route(
    'POST',
    '/chats/:id/promo',
    { body: { chat: text(1, 64), text: maybe(text(0, 300)) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demand(member, 'post');
      const other = world.chats.get(body.chat);
      // An unknown chat and a private one get the same refusal, so the answer doesn't tell whether
      // a private chat exists.
      if (!other || other.visibility === 'private') return refuse(400, 'bad_promo');
      const { seq } = post(world, chat, {
        kind: 'promo',
        sender: me,
        text: body.text ?? '',
        media: {
          chat_id: other.id,
          format: other.format,
          paid: other.paid,
          avatar_key: other.avatar,
          title: other.title,
          member_count: memberCount(other),
          handle: other.handle,
          about: other.about,
        },
      });
      // The log entry refers to the promo by its seq, so the message has to be posted first.
      logged(world, chat, member, 'promo', { target: other.title, detail: { seq } });
    },
  ),
];
