/*
 * Loads the campaigns and sends decisions about them, with a check that reads the list again to
 * learn whether a decision took effect.
 */
import { ask } from '@/lib/ask';
import { becoming, decidedBefore } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { StaffCampaignRecord } from '@/lib/records';

export async function loadCampaigns(): Promise<StaffCampaignRecord[]> {
  const answer = await ask('GET /admin/ads');
  return answer.campaigns;
}

const BECOMES = { approve: 'active', pause: 'paused', reject: 'rejected' } as const;

export type AdAction = keyof typeof BECOMES;

const hasEnded = (status: string): boolean => ['done', 'rejected'].includes(status);

/** The server refuses a repeated decision, and any decision about an ad that has ended. */
export const decideAd = (id: string, action: AdAction) =>
  once(
    'POST /admin/ads/:id',
    { id, body: { action } },
    becoming(`ad ${id}`, async () => {
      // For `pause`, a campaign now 'paused' gives true, a 'rejected' one goes to `decidedBefore`,
      // and one still 'active' or no longer listed gives null.
      const now = (await loadCampaigns()).find((campaign) => campaign.id === id);
      if (now?.status === BECOMES[action]) return true;
      return now && hasEnded(now.status) ? decidedBefore() : null;
    }),
  );
