/*
 * Creates two channels: an official one with a few announcements, and one that belongs to the
 * company `br_bayan` and has a post for each of sixty days. Posts are computed from fixed tables
 * and the day number, without random numbers.
 */
import { addChat, type World } from '../../world';
import { speakers } from '../cast';
import { avatar, leaveUnread, people, tell } from '../scenery';

export function channels(world: World, longAgo: number) {
  const news = addChat(world, {
    id: 'c_kelvor',
    kind: 'community',
    format: 'channel',
    title: 'Kelvor',
    about: 'What is new in the app.',
    handle: 'kelvor',
    official: true,
    createdBy: 'u_ingrid',
    createdAt: longAgo,
    furtherMembers: 48_210,
  });
  people(news, { u_ingrid: { role: 'owner' } }, ['u_sam', 'u_layla', 'u_omar'], longAgo);
  // Times are in minutes, and a day has 1,440, so the first post is 24 days old.
  tell(world, news, [
    [24 * 1440, 'u_ingrid', 'Voice rooms are here: start one from the menu of your group.'],
    [18 * 1440, 'u_ingrid', 'You can now schedule messages up to a year ahead.'],
    [12 * 1440, 'u_ingrid', 'Polls can be quizzes. Try one in your community!'],
    [
      6 * 1440,
      'u_ingrid',
      'Thank you for 40,000 readers 💙',
      { reactions: { '❤️': ['u_sam', 'u_layla'] } },
    ],
  ]);
  leaveUnread(news, {});

  const gold = addChat(world, {
    id: 'c_gold',
    kind: 'community',
    format: 'channel',
    title: 'البيان المالي | نبض الذهب',
    about: 'سعر الذهب في دقيقة، كل صباح.',
    avatar: avatar(world, 9),
    handle: 'gold_pulse',
    brand: 'br_bayan',
    createdBy: 'u_layla',
    createdAt: longAgo,
    furtherMembers: 5210,
  });
  // Has no role, so `people` makes this an ordinary member and then lays the mute fields over it.
  const silent = { muted: true, mute: { mode: 'all' as const, until: null, keep: [] } };
  const team = { u_layla: { role: 'owner' }, u_omar: { role: 'admin' }, u_sam: silent } as const;
  people(gold, team, speakers('ar'), longAgo);
  // Counts down so that the oldest price is stored first.
  for (let day = 60; day > 0; day -= 1) {
    // Stays between 2,380 and 2,469. Day 60 gives 2,220 % 90 = 60, hence 2,440; day 59 gives
    // 2,403.
    const price = 2380 + ((day * 37) % 90);
    const text = `سعر الأونصة صباح اليوم: ${price} دولارًا`;
    // Posts are 24 hours apart, and the latest, for day 1, is 1,020 minutes or 17 hours old.
    tell(world, gold, [[day * 1440 - 420, day % 2 ? 'u_omar' : 'u_layla', text]]);
  }
  leaveUnread(gold, { u_sam: 12 });
}
