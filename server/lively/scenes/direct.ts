/*
 * Creates private conversations between pairs of accounts, and puts a link into the saved chat of
 * two members. Every chat is marked as read once its messages are in.
 */
import { savedChat } from '../../api/chat';
import { callText, TEXTS } from '../../texts';
import { addChat, type World } from '../../world';
import type { Language } from '../dialogues';
import { HOUR, leaveUnread, people, talk, tell } from '../scenery';

export function directChats(world: World, longAgo: number) {
  const pairs: [a: string, b: string, language: Language, count: number][] = [
    ['u_sam', 'u_grace', 'en', 85],
    ['u_layla', 'u_omar', 'ar', 320],
    ['u_sam', 'u_chloe', 'fr', 12],
  ];
  for (const [a, b, language, count] of pairs) {
    // The id joins both account ids in the order of the pair, as in `dm_u_sam_u_grace`, so
    // swapping the two changes it.
    const chat = addChat(world, { id: `dm_${a}_${b}`, kind: 'dm', visibility: 'private' });
    people(chat, {}, [a, b], longAgo);
    // Ends 30 hours ago, leaving room for the two call notices at 29 and 28 hours, which thus come
    // last.
    talk(world, chat, language, count, { quietFor: 30 * HOUR });
    const system = { kind: 'system' } as const;
    tell(world, chat, [
      [29 * 60, a, TEXTS.missedCall, system],
      [28 * 60, b, callText(754), system],
    ]);
    leaveUnread(chat, {});
  }
  for (const id of ['u_sam', 'u_layla']) {
    const chat = savedChat(world, id);
    tell(world, chat, [[5 * 1440, id, 'https://example.com/reading-list']]);
    leaveUnread(chat, {});
  }
}
