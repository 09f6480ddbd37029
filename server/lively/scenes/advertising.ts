/*
 * Gives `u_sam` a list of advertising campaigns for the chat `c_photo`, then books credit in the
 * same account's wallet. The table holds what differs between campaigns, and `advertising` adds
 * the defaults, the owner and the dates.
 */
import { dollars } from '../../../src/lib/records/money';
import { addCampaign, type Campaign } from '../../api/ad';
import { bookInWallet } from '../../api/wallet';
import type { World } from '../../world';
import { DAY } from '../scenery';

const CAMPAIGNS: Partial<Campaign>[] = [
  { title: 'Film is not dead, it only smells like it', status: 'pending', budget: dollars(12.5) },
  {
    title: 'Weekend Photographers: bring any camera',
    body: 'One theme a week, no prizes.',
    status: 'active',
    views: 4210,
    budget: dollars(20),
  },
  { title: 'Walks for people with cameras', status: 'paused', views: 812, budget: dollars(10) },
  { title: 'Last summer’s exhibition', status: 'done', views: 2500, budget: dollars(5) },
  {
    title: 'BUY LENSES NOW!!!',
    status: 'rejected',
    budget: dollars(30),
    note: 'Capital letters and exclamation marks make no friends. Please write it anew.',
  },
];

/** The member's advertisements, one for each state, and a wallet to pay further ones from. */
export function advertising(world: World) {
  // Defaults stand before the spread and fixed fields after it, so an entry may set its budget but
  // not its advertiser. Creation dates follow the position in the table: 1, 10, 19, 28 and 37 days
  // ago, which makes reordering entries change their age.
  CAMPAIGNS.forEach((campaign, i) =>
    addCampaign(world, {
      title: '',
      budget: dollars(5),
      ...campaign,
      advertiser: 'u_sam',
      chat: 'c_photo',
      createdAt: world.now() - (i * 9 + 1) * DAY,
    }),
  );
  bookInWallet(world, 'u_sam', { kind: 'free', amount: dollars(60), at: world.now() - DAY });
}
