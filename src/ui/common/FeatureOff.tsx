import { t } from '@/i18n';
import { useFeaturesKnown } from '@/lib/features';
import { Empty, Header, type IconName, Screen } from '../kit';
import { AccountAwaited } from './AccountAwaited';

interface FeatureOffProps {
  title: string;
  icon?: IconName;
  text?: string;
}

/** Shown instead of a screen whose feature is off for the account, or isn't known yet. */
export function FeatureOff({
  title,
  icon = 'lock',
  text = t('api.feature_disabled'),
}: FeatureOffProps) {
  const isKnown = useFeaturesKnown();
  return (
    <Screen>
      <Header title={title} />
      {isKnown ? <Empty icon={icon} title={text} /> : <AccountAwaited />}
    </Screen>
  );
}
