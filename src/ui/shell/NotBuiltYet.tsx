import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { Button, Empty, goBack, Header, SafeScrollView, Screen } from '../kit';
import { missingScreen } from './missing-screens';

const ELSEWHERE = ['link', 'tabs.communitiesLabel'] as const;

const TABS = ['explore'];

interface NotBuiltYetProps {
  /** The route's name, given by the router. */
  segment?: string;
  children?: ReactNode;
}

/** A title and a way back: so that nothing leads nowhere while screens are still missing. */
export function NotBuiltYet({ segment = '', children }: NotBuiltYetProps) {
  const [icon, title] = missingScreen(segment) ?? ELSEWHERE;
  const isTab = TABS.includes(segment);
  return (
    <Screen>
      <Header title={t(title)} back={!isTab} />
      <SafeScrollView contentContainerStyle={children === undefined && styles.centred}>
        {children ?? (
          <Empty
            icon={icon}
            title={t(title)}
            sub={t('api.feature_disabled')}
            action={isTab ? null : <Button title={t('common.back')} onPress={goBack} />}
          />
        )}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { flexGrow: 1, justifyContent: 'center' } });
