import { t } from '@/i18n';
import { DeadLink } from '../common/DeadLink';
import { Screen } from '../kit';

export const NotFound = () => (
  <Screen>
    <DeadLink title={t('routeNotFound.title')} />
  </Screen>
);
