/*
 * Creates private groups in several languages, a live room in one of them, and a community to
 * which `u_sam` is invited without being a member. The table drives the groups, and the row number
 * also decides pictures, quiet times and unread messages. The room is added afterwards, to a group
 * looked up by id.
 */
import { TEXTS } from '../../texts';
import { addChat, type World } from '../../world';
import { speakers } from '../cast';
import type { Language } from '../dialogues';
import { avatar, DAY, HOUR, leaveUnread, MINUTE, people, talk, tell } from '../scenery';

/**
 * Mixes Latin and Arabic script, so it tests both shortening and the two writing directions.
 */
const LONG_TITLE =
  'The Society for the Preservation of Very Long Group Names and مجموعات ذات أسماء طويلة';

export function groups(world: World, longAgo: number) {
  const groups: [id: string, title: string, language: Language, owner: string, count: number][] = [
    ['g_rando', 'Les randonneurs du dimanche', 'fr', 'u_chloe', 240],
    ['g_cocina', 'Cocina en casa', 'es', 'u_lucia', 130],
    ['g_family', 'العائلة 🏡', 'ar', 'u_layla', 900],
    ['g_long', LONG_TITLE, 'en', 'u_peter', 24],
  ];
  groups.forEach(([id, title, language, owner, count], i) => {
    const chat = addChat(world, { id, title, visibility: 'private', createdBy: owner });
    if (i !== 2) chat.avatar = avatar(world, 40 + i);
    const guests = ['u_sam', 'u_layla', 'u_omar'];
    // In the family group `u_layla` is owner and guest at once; `people` keeps the owner's role.
    // Guests who are not speakers of the language are members but do not write.
    people(chat, { [owner]: { role: 'owner' } }, [...guests, ...speakers(language)], longAgo);
    // The groups fell silent 11, 22, 33 and 44 hours ago, in the order of the table.
    talk(world, chat, language, count, { quietFor: (i + 1) * 11 * HOUR });
    leaveUnread(chat, { u_sam: i === 0 ? 5 : 0, u_layla: i === 1 ? 2 : 0 });
  });

  const hikers = world.chats.get('g_rando')!;
  hikers.room = { live: true, mode: 'open', banned: [] };
  // Matches the age of the system message below; change both together.
  hikers.roomStartedAt = world.now() - 12 * MINUTE;
  // Comes after `leaveUnread`, so that call has not marked it as read.
  tell(world, hikers, [[12, 'u_chloe', TEXTS.roomStarted, { kind: 'system' }]]);

  const walks = addChat(world, {
    id: 'c_walks',
    kind: 'community',
    title: 'City Night Walks',
    about: 'Two hours, one lantern.',
    visibility: 'request',
    createdBy: 'u_ada',
    furtherMembers: 57,
  });
  people(walks, { u_ada: { role: 'owner' } }, ['u_jonas', 'u_ravi'], longAgo);
  talk(world, walks, 'en', 40, { quietFor: DAY });
  // Maps the chat to the account that invites. `u_sam` must stay out of the members above for the
  // invitation to be open.
  world.invitations.set('u_sam', new Map([['c_walks', 'u_ada']]));
}
