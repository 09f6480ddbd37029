import type { ReactNode } from 'react';
import { t } from '@/i18n';
import { usePlatformStaff } from '@/lib/features';
import { useStore } from '@/lib/store';
import { Empty, Header, Screen } from '../kit';
import { AccountAwaited } from './AccountAwaited';

interface ConsolePageProps {
  title: string;
  subtitle?: string;
  /** At the header's end. */
  action?: ReactNode;
  /** Mounted only for the platform's staff, so that nobody else sends its server calls. */
  children: ReactNode;
}

/** The frame of every staff screen. Its content disappears when the user loses the right. */
export function ConsolePage({ title, subtitle, action, children }: ConsolePageProps) {
  const isStaff = usePlatformStaff();
  const isKnown = useStore(({ me }) => me !== null);
  return (
    <Screen>
      <Header title={title} subtitle={subtitle} right={isStaff && action} />
      {isStaff ? (
        children
      ) : isKnown ? (
        <Empty icon="lock" title={t('api.platform_admin_only')} />
      ) : (
        <AccountAwaited />
      )}
    </Screen>
  );
}
