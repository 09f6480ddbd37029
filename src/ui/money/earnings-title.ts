import { t } from '@/i18n';
import { useFeature, useFeaturesKnown } from '@/lib/features';

/**
 * Without payments, nothing can be withdrawn. Until the features are known it assumes payments, as
 * most users have them: the title rarely changes.
 */
export function useEarningsTitle(): string {
  const hasPayments = useFeature('payments');
  const isKnown = useFeaturesKnown();
  return t(
    hasPayments || !isKnown ? 'settings.myEarningsAndWithdrawalsSettings' : 'features.earnings',
  );
}
