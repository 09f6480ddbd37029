/*
 * Sets up companies, the many groups of one of them, and the money of two others. `settle` calls
 * the three functions at different moments: `companies` first, because later chats name a company
 * in `brand`, and `companyAccounts` after the scenes whose chats it charges. What links them is
 * ids such as `br_evenings` and `c_gold`, so these must stay the same in each place.
 */
import { dollars } from '../../../src/lib/records/money';
import { fund, spend } from '../../api/company';
import { addChat, type Chat, type World } from '../../world';
import { avatar, DAY, leaveUnread, people, talk } from '../scenery';

/** Companies: some guests run several, some one, some none. */
export function companies(world: World) {
  const all = [
    {
      id: 'br_bayan',
      name: 'البيان المالي',
      handle: 'albayan_fin',
      avatar: avatar(world, 77),
      verified: true,
      about: 'تعليم وتحليل مالي باللغة العربية',
      managers: ['u_layla'],
    },
    {
      id: 'br_darkroom',
      name: 'Darkroom & Daughters',
      handle: 'darkroom',
      avatar: avatar(world, 31),
      verified: false,
      about: 'Film, paper, chemistry, and somebody who answers the phone.',
      managers: ['u_sam', 'u_layla'],
    },
    {
      id: 'br_walks',
      name: 'The Northern Society for Long Walks and Short Speeches',
      handle: 'northern_society_long_walks',
      avatar: null,
      verified: false,
      about: 'Sundays, whatever the weather.',
      managers: ['u_sam', 'u_omar'],
    },
    {
      id: 'br_evenings',
      name: 'Evening College',
      handle: 'evening_college',
      avatar: avatar(world, 64),
      verified: true,
      about:
        'Classes for people who work all day: pottery, sums, singing and the sky. ' +
        'Come as you are, leave when you like, and bring a friend who says that it is too late to learn.',
      managers: ['u_grace'],
    },
  ];
  // Writes the records straight into the world under their ids. The managers overlap on purpose of
  // coverage: `u_sam` and `u_layla` run two each, `u_omar` and `u_grace` one.
  for (const company of all) world.brands.set(company.id, company);
}

/**
 * The position of a row matters: it forms the chat's id and handle, sets how long the chat has
 * been quiet, and decides which groups get the request and the ban in `eveningClasses`. Add new
 * rows at the end.
 */
const CLASSES: [name: string, furtherMembers: number, more?: Partial<Chat>][] = [
  ['Announcements', 5210, { format: 'channel' }],
  ['Pottery for Impatient People', 120],
  ['Sums Without Tears', 64, { visibility: 'request' }],
  ['The Sky Above the Car Park', 310],
  ['Beginners’ Choir', 28, { visibility: 'request' }],
  ['Letters to the Editor', 17],
  ['Sourdough and Other Pets', 845],
  ['Bookkeeping, for subscribers', 39, { accessMode: 'subscribers' }],
  ['الخط العربي للمبتدئين', 96],
  ['Repairing What Others Throw Away, with a Very Long Name', 230],
];

/** A company with many groups, in which "member" has each possible status. */
export function eveningClasses(world: World, longAgo: number) {
  const chats = CLASSES.map(([name, furtherMembers, more], i) => {
    const chat = addChat(world, {
      id: `c_evening_${i}`,
      handle: `evening_${i}`,
      title: `Evening College | ${name}`,
      furtherMembers,
      brand: 'br_evenings',
      createdBy: 'u_grace',
      createdAt: longAgo,
      ...more,
    });
    // Rows 0, 3, 6 and 9 get a picture; the others show how a group looks without one.
    if (i % 3 === 0) chat.avatar = avatar(world, 110 + i);
    people(chat, { u_grace: { role: 'owner' } }, ['u_ada', 'u_ravi'], longAgo);
    // The quiet time grows by a day with each row, from 3 days to 12, which spreads the groups out
    // in time.
    talk(world, chat, 'en', 8, { quietFor: (i + 3) * DAY });
    leaveUnread(chat, {});
    return chat;
  });
  // Row 4 is the choir, which admits on request, and row 5 the letters group. `u_sam` is in
  // neither, as `people` adds just the owner and two others.
  chats[4]!.joinRequests.set('u_sam', { at: world.now() - DAY });
  chats[5]!.banned.add('u_sam');
}

/** One company with a balance, one in debt; groups below, near and above their budget. */
export function companyAccounts(world: World) {
  fund(world, 'br_bayan', { balance: dollars(141.27), monthLimit: dollars(60) });
  fund(world, 'br_darkroom', { balance: dollars(-3.4) });
  // Together 15.5032 dollars of a limit of 18, about 86 percent, so this group is near its budget.
  spend(world, 'c_markets', {
    ai: dollars(12.4032),
    storage: dollars(3.1),
    usedBytes: 41 * GB,
    monthLimit: dollars(18),
  });
  // 5.2504 dollars against a limit of 5: the group above its budget.
  spend(world, 'c_gold', { ai: dollars(5.0004), other: dollars(0.25), monthLimit: dollars(5) });
  // An amount far below a cent, for checking how tiny sums are displayed, and no limit.
  spend(world, 'c_signals', { ai: dollars(0.00005), usedBytes: GB / 2 });
}

/**
 * Two to the power of 30. It may stand below its use because `companyAccounts` reads it when
 * called, after the module has loaded.
 */
const GB = 1_073_741_824;
