import { useState } from 'react';
import { t } from '@/i18n';
import { plainNumber } from '@/i18n/typed-number';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { PaidSettingsRecord, PlanKind } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useChange } from '../../kit';
import { type PaidMembership, savePlans } from './paid-calls';
import {
  PLAN_KINDS,
  PLAN_TEXTS,
  type PlanEntry,
  type Plans,
  plansOf,
  planWithoutPrice,
  pricesOf,
} from './plans';

/**
 * The form for a community's plans: the server's values with the owner's edits. Edits last until
 * they are saved, also while other screens are open.
 */
export function usePlans(
  chatId: string,
  saved: PaidSettingsRecord['plan'],
  onSaved: (now: PaidMembership) => void,
) {
  const [edits, setEdits] = useState<Partial<Record<PlanKind, Partial<PlanEntry>>>>({});
  const [isSaving, change] = useChange();
  const withEdits = (known: Plans): Plans => ({
    month: { ...known.month, ...edits.month },
    year: { ...known.year, ...edits.year },
    once: { ...known.once, ...edits.once },
  });
  const plans = withEdits(plansOf(saved));

  const edit = (kind: PlanKind, entry: Partial<PlanEntry>) =>
    setEdits({ ...edits, [kind]: { ...edits[kind], ...entry } });

  const save = (sells: boolean) => {
    const unpriced = planWithoutPrice(plans);
    if (unpriced) {
      if (plainNumber(plans[unpriced].price, 'dollars') === null) {
        return toast(t('common.whichAmount'), 'err');
      }
      const arg1 = t(PLAN_TEXTS[unpriced].short);
      return toast(t('chat.paid.enterAPriceForThePlan', { arg1 }), 'err');
    }
    if (sells && !PLAN_KINDS.some((kind) => plans[kind].isOn)) {
      return toast(t('chat.paid.turnOnAtLeastOnePlanId'), 'err');
    }
    // All prices are sent, and the owner may have changed another one on another device.
    const newest = async () => plansOf((await ask('GET /chats/:id/paid', { id: chatId })).plan);
    const prices = async () => pricesOf(withEdits(await newest()));
    void change(() => insist(async () => savePlans(chatId, sells ? await prices() : null)), {
      done: (now) => {
        onSaved(now);
        setEdits((now) => (now === edits ? {} : now)); // the owner may have typed more
        toast(t(sells ? 'chat.paid.plansSavedId' : 'chat.paid.paidSubscriptionsTurnedOffId'));
      },
    });
  };
  return { plans, edit, isSaving, save };
}
