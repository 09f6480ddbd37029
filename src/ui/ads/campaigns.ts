import { useRef } from 'react';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { type Dollars, toCents } from '@/lib/currency';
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

/** One that was stopped though the answer was lost can't be stopped again. */
export async function stopCampaign(id: string): Promise<void> {
  try {
    await ask('POST /ads/:id/stop', { id });
  } catch (error) {
    const now = (await fetchCampaigns().catch(() => [])).find((one) => one.id === id);
    if (!now || isUnderWay(now.status)) throw error;
  }
}

/** Its words don't count: the server may have tidied them. */
const isOf = ({ budget_usd: budget, chat }: AdDraft, made: AdCampaignRecord) =>
  budget !== null && toCents(made.budget) === toCents(budget) && made.target.id === chat;

/**
 * Hands in an advertisement. One whose answer was lost may be there already, with its budget taken from the wallet: it
 * is looked for before the same is handed in again. `known` are those from before, if the screen has them.
 */
export function useSubmission(
  known: readonly AdCampaignRecord[] | null,
): (ad: AdDraft) => Promise<void> {
  const uncertain = useRef<{ ad: string; before: readonly AdCampaignRecord[] }>(undefined);

  const hasArrived = async (ad: AdDraft, before: readonly AdCampaignRecord[]) => {
    const old = new Set(before.map(({ id }) => id));
    return (await fetchCampaigns()).some((made) => !old.has(made.id) && isOf(ad, made));
  };
  return async (ad) => {
    const written = JSON.stringify(ad);
    const last = uncertain.current?.ad === written ? uncertain.current : undefined;
    const before = last?.before ?? known ?? (await fetchCampaigns());
    if (!last || !(await hasArrived(ad, before))) {
      uncertain.current = { ad: written, before };
      try {
        await ask('POST /ads', { body: ad });
      } catch (error) {
        if (isRefusal(error)) uncertain.current = undefined;
        throw error;
      }
    }
    uncertain.current = undefined;
  };
}
