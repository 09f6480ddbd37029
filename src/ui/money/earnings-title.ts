import { t } from '@/i18n';
import { useFeature, useFeaturesKnown } from '@/lib/features';

/** Without payments nothing can be withdrawn. As a rule there are some: who waits to hear of it sees no other title first. */
export function useEarningsTitle(): string {
  const hasPayments = useFeature('payments');
  const isKnown = useFeaturesKnown();
  return t(
    hasPayments || !isKnown ? 'settings.myEarningsAndWithdrawalsSettings' : 'features.earnings',
  );
}
