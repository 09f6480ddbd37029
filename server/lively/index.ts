/*
 * Populates the given world in place: feature switches and accounts first, then one scene function
 * after another. The scenes return nothing to each other and share state through the world alone,
 * finding accounts, chats and companies by fixed string ids. Their order therefore matters:
 * `channels` creates `c_gold` before `companyAccounts` books spending on it, and `emojiPacks`
 * rewrites a message that must already be in `c_photo`. Times are counted back from `world.now()`,
 * with `longAgo`, 400 days back, as the usual founding date.
 */
import { addAccount, type World } from '../world';
import { GUESTS, PEOPLE } from './cast';
import { avatar, DAY } from './scenery';
import { academies } from './scenes/academies';
import { advertising } from './scenes/advertising';
import { books } from './scenes/books';
import { channels } from './scenes/channels';
import { companies, companyAccounts, eveningClasses } from './scenes/companies';
import { ownDevices } from './scenes/devices';
import { directChats } from './scenes/direct';
import { emojiPacks } from './scenes/emoji';
import { groups } from './scenes/groups';
import { lessons } from './scenes/lessons';
import { markets } from './scenes/markets';
import { money } from './scenes/money';
import { neighbours, teamwork } from './scenes/neighbours';
import { photographers } from './scenes/photographers';
import { requests } from './scenes/requests';
import { signals } from './scenes/signals';
import { staffDesk } from './scenes/staff';
import { supervision } from './scenes/supervision';
import { withdrawals } from './scenes/withdrawals';

/** Fills the world of `npm start`: the same at each start, with messages until just now. */
export function settle(world: World) {
  const longAgo = world.now() - 400 * DAY;
  const features = [
    'payments',
    'ads',
    'device_linking',
    'device_enforcement',
    'integrations_external',
    'storage_v2_ops',
  ];
  for (const name of features) world.features[name] = true;
  world.deviceControls = { limits: true, platforms: true, capture: true };
  PEOPLE.forEach(([id, name, username], i) => {
    const account = addAccount(world, { id, name, username });
    // Guests are matched by display name, not by id, so a name changed in one list alone makes the
    // account keep the email that `addAccount` gave it.
    account.email = GUESTS.find((guest) => guest.name === name)?.email ?? account.email;
    // Positions 1, 4, 7 and so on stay without a picture, so both kinds of account occur.
    if (i % 3 !== 1) account.avatar = avatar(world, i + 1);
  });
  addAccount(world, { id: 'u_helper', name: 'مساعد البيان', username: 'albayan_helper' });
  world.accounts.get('u_ingrid')!.platformAdmin = true;
  world.accounts.get('u_sam')!.bio = 'Film cameras, long walks, short messages.';
  const layla = world.accounts.get('u_layla')!;
  layla.bio = 'أكتب عن الأسواق والقهوة، بهذا الترتيب.';

  companies(world);
  markets(world, longAgo);
  photographers(world, longAgo);
  channels(world, longAgo);
  signals(world, longAgo);
  books(world, longAgo);
  lessons(world, longAgo);
  academies(world, longAgo);
  money(world, longAgo);
  withdrawals(world);
  groups(world, longAgo);
  neighbours(world, longAgo);
  requests(world);
  teamwork(world);
  emojiPacks(world);
  directChats(world, longAgo);
  supervision(world);
  eveningClasses(world, longAgo);
  companyAccounts(world);
  advertising(world);
  ownDevices(world);
  staffDesk(world);
}
