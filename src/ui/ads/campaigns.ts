import { ask } from '@/lib/ask';
import { type Dollars } from '@/lib/currency';
import { addition, decided, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { AdCampaignRecord } from '@/lib/records';
import { isUnderWay } from './status';

export interface AdDraft {
  title: string;
  body: string;
  /** Null for a text that isn't an amount. The server's refusal says what is valid. */
  budget_usd: Dollars | null;
  /** The community that the advertisement leads to. */
  chat: string;
}

/** The user's own campaigns. */
export async function fetchCampaigns(): Promise<AdCampaignRecord[]> {
  const answer = await ask('GET /ads');
  return answer.campaigns;
}

/** Stops an ad and refunds what it hasn't cost. The server refuses this once the ad has ended. */
export const stopCampaign = (id: string) => {
  const find = async () => (await fetchCampaigns()).find((one) => one.id === id);
  const runs = (campaign?: AdCampaignRecord) => !!campaign && isUnderWay(campaign.status);
  return once(
    'POST /ads/:id/stop',
    { id },
    {
      about: `stop ${id}`,
      before: async () => runs(await find()),
      made: async (ran) => {
        const now = await find();
        if (!ran || runs(now)) return null;
        return now?.status === 'rejected' ? decided() : true;
      },
    },
  );
};

/** Submits an advertisement. Its budget is taken from the wallet. */
export const submitAd = (ad: AdDraft) =>
  once(
    'POST /ads',
    { body: ad },
    {
      ...addition(
        'advertisement',
        fetchCampaigns,
        ({ title, body, target, budget }, { body: ad }) =>
          sameText(title, ad.title) &&
          sameText(body, ad.body) &&
          target?.id === ad.chat &&
          budget === ad.budget_usd,
      ),
      spends: true,
    },
  );
