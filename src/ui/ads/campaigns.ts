import { ask } from '@/lib/ask';
import { type Dollars } from '@/lib/currency';
import { addition, decided, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { AdCampaignRecord } from '@/lib/records';
import { isUnderWay } from './status';

export interface AdDraft {
  title: string;
  body: string;
  /** Null for a text that is no amount: the server says what it takes. */
  budget_usd: Dollars | null;
  /** The community that it leads to. */
  chat: string;
}

/** The user's own. */
export async function fetchCampaigns(): Promise<AdCampaignRecord[]> {
  const answer = await ask('GET /ads');
  return answer.campaigns;
}

/** Gives back what it hasn't cost. A second time is refused. */
export const stopCampaign = (id: string) =>
  once(
    'POST /ads/:id/stop',
    { id },
    {
      about: `stop ${id}`,
      before: fetchCampaigns,
      made: async () => {
        const now = (await fetchCampaigns()).find((one) => one.id === id);
        if (now && isUnderWay(now.status)) return null;
        return now?.status === 'rejected' ? decided() : true;
      },
    },
  );

/** Hands in an advertisement, whose budget is taken from the wallet. */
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
