import { t } from '@/i18n';
import { DeadLink } from '../common/DeadLink';
import { Screen } from '../kit';

/** Shown for addresses that lead nowhere. */
export const NotFound = () => (
  <Screen>
    <DeadLink title={t('routeNotFound.title')} />
  </Screen>
);
