/*
 * Finds communities, companies, academies and people by name, resolves a handle or id to an id,
 * and creates communities. The search ignores case and a leading @ and looks for the words
 * anywhere in a name. Handles have one pattern and are compared with those of all chats, both in
 * the check while typing and again on creation, since one may be taken in between.
 */
import { flag, maybe, one, text } from '../checks';
import { refuse, route } from '../router';
import { chatFor, listedChat, userRecord } from '../views';
import { addChat, newMember, type World } from '../world';
import { academyRecord } from './academy';
import { companyRecord } from './company';

/**
 * 4 to 32 characters, starting with a letter. Capitals are refused and not converted, which lets
 * the exact comparison in handleTaken work.
 */
const HANDLE = /^[a-z][a-z0-9_]{3,31}$/;
const handleTaken = (world: World, handle: string) =>
  [...world.chats.values()].some((chat) => chat.handle === handle);

export const exploreRoutes = [
  route(
    'GET',
    '/explore',
    { query: { brands: maybe(one('1')), q: maybe(text(0, 200)) } },
    ({ world, me, query }) => {
      const wanted = (query.q ?? '').trim().replace(/^@/, '').toLowerCase();
      // An empty search fits any name that is present, since every string includes the empty one;
      // null and undefined never fit.
      const fits = (...names: (string | null | undefined)[]) =>
        names.some((name) => name?.toLowerCase().includes(wanted));
      // Communities that need a request to join are listed too; private ones aren't.
      const open = [...world.chats.values()].filter(
        (chat) =>
          chat.kind === 'community' &&
          chat.visibility !== 'private' &&
          fits(chat.title, chat.handle, chat.about),
      );
      const chats = open.map((chat) => listedChat(world, chat, me));
      return {
        brands: [...world.brands.values()]
          .filter((brand) => fits(brand.name, brand.handle))
          .map((brand) => companyRecord(world, brand)),
        featured: wanted === '' ? chats.filter((chat) => chat.official || chat.brand) : [],
        chats,
        academies: [...world.academies.values()]
          .filter(({ name, handle }) => fits(name, handle))
          .map((academy) => {
            // The list goes without the long text and gets the number of courses in place of the
            // courses.
            const { about: _, ...record } = academyRecord(world, academy);
            return { ...record, courses: academy.courses.length };
          }),
        users:
          wanted.length < 2
            ? []
            : [...world.accounts.values()]
                .filter((a) => a.discoverable && !a.deleted && fits(a.name, a.username))
                .map((account) => userRecord(world, account)),
      };
    },
  ),

  route(
    'GET',
    '/resolve',
    { query: { kind: one('c', 'u'), ref: text(1, 64) } },
    ({ world, query }) => {
      // Ids are compared with the reference as sent, handles and usernames with the trimmed,
      // lower-case form.
      const ref = query.ref.replace(/^@/, '').toLowerCase();
      const found =
        query.kind === 'c'
          ? [...world.chats.values()].find(({ id, handle }) => id === query.ref || handle === ref)
          : [...world.accounts.values()].find((a) => a.id === query.ref || a.username === ref);
      const missing = query.kind === 'c' ? 'chat_not_found' : 'user_not_found';
      return found ? { id: found.id } : refuse(404, missing);
    },
  ),

  route('GET', '/communities/handle-check', { query: { h: text(1, 64) } }, ({ world, query }) => {
    if (!HANDLE.test(query.h)) return { ok: false, reason: 'bad_handle' };
    return handleTaken(world, query.h) ? { ok: false, reason: 'handle_taken' } : { ok: true };
  }),

  route(
    'POST',
    '/communities',
    {
      body: {
        id: text(36, 36),
        title: text(0, 200),
        about: text(0, 2000),
        handle: maybe(text(0, 64)),
        format: one('group', 'channel'),
        visibility: one('public', 'request', 'private'),
        signals: flag,
        brand_id: maybe(text(1, 64)),
      },
    },
    ({ world, me, body }) => {
      // The client picks the id, a UUID of 36 characters that loses its four dashes here, so it
      // can repeat a request whose answer got lost.
      const id = `c_${body.id.replaceAll('-', '')}`;
      const made = world.chats.get(id);
      // Must come before the checks: on a repeat, the handle is already taken by the very chat
      // that the first request made.
      if (made) return { chat: chatFor(world, made, me) };
      const { handle = null, title } = body;
      if (title.trim().length < 2) refuse(400, 'bad_title');
      // Only public communities need a handle; the other two kinds may go without.
      if (handle === null && body.visibility === 'public') refuse(400, 'handle_required');
      if (handle !== null && !HANDLE.test(handle)) refuse(400, 'bad_handle');
      if (handle !== null && handleTaken(world, handle)) refuse(409, 'handle_taken');
      const chat = addChat(world, {
        id,
        handle,
        title: title.trim(),
        about: body.about,
        kind: 'community',
        format: body.format,
        visibility: body.visibility,
        signals: body.signals,
        brand: body.brand_id ?? null,
        createdBy: me,
      });
      // The creator has to be a member before chatFor builds the answer for them.
      chat.members.set(me, newMember(me, 'owner', world.now()));
      return { chat: chatFor(world, chat, me) };
    },
  ),
];
