import { t } from '@/i18n';

/** Without payments nothing can be withdrawn. */
export const earningsTitle = (hasPayments: boolean): string =>
  t(hasPayments ? 'settings.myEarningsAndWithdrawalsSettings' : 'features.earnings');
