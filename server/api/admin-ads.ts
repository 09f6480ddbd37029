/*
 * Lets platform staff list the campaigns of all advertisers and approve, pause or reject one. It
 * changes the same campaign objects that ad.ts reads, so a decision takes effect with the next
 * request.
 */
import { demandPlatformAdmin } from '../access';
import { one } from '../checks';
import { refuse, route } from '../router';
import { campaignRecord, campaignsOf, endCampaign } from './ad';

/** The staff's actions, and the states that allow them. */
const FROM = {
  approve: ['pending', 'paused'],
  pause: ['active'],
  reject: ['pending', 'active', 'paused'],
};

export const adminAdRoutes = [
  route('GET', '/admin/ads', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      campaigns: [...campaignsOf(world).values()]
        .sort((a, b) => b.createdAt - a.createdAt)
        .map((campaign) => ({
          ...campaignRecord(world, campaign),
          advertiser: world.accounts.get(campaign.advertiser)?.name ?? '',
          created_at: campaign.createdAt,
        })),
    };
  }),

  route(
    'POST',
    '/admin/ads/:id',
    { body: { action: one('approve', 'pause', 'reject') } },
    ({ world, me, at, body: { action } }) => {
      demandPlatformAdmin(world, me);
      const campaign = campaignsOf(world).get(at.id);
      // A done or rejected campaign is in none of these lists, so it can't be revived or refunded
      // again.
      if (!campaign || !FROM[action].includes(campaign.status)) return refuse(404, 'not_found');
      // Only a rejection moves money: with 4 of a budget of 10 spent, 6 goes back.
      if (action === 'reject') endCampaign(world, campaign, 'rejected');
      else campaign.status = action === 'approve' ? 'active' : 'paused';
    },
  ),
];
