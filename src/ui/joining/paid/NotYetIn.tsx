import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { Announced, Button, Empty, SafeScrollView } from '../../kit';
import { useTheme } from '../../theme';
import type { Obstacle } from './landing';
import { useSwitchAccount } from './switch-account';

interface NotYetInProps {
  id: string;
  session?: string;
  obstacle: Obstacle;
  onTryAgain: () => void;
}

/** Why a payment hasn't opened the community, and what helps. */
export function NotYetIn({ id, session, obstacle, onTryAgain }: NotYetInProps) {
  const theme = useTheme();
  const { isSwitching, switchTo } = useSwitchAccount(id, session);
  return (
    <SafeScrollView>
      {obstacle.kind === 'wrong_email' ? (
        <Empty
          icon="mail"
          title={t('join.yourSubscriptionIsLinkedToAnotherEmailAddress')}
          sub={t('join.subscriptionEmailMismatch', obstacle)}
          action={
            <Button
              title={t('join.signInWithYourSubscriptionEmailId')}
              loading={isSwitching}
              onPress={() => void switchTo(obstacle.paid)}
            />
          }
        />
      ) : obstacle.kind === 'banned' ? (
        <Empty icon="block" title={t('academy.youreBannedFromThisGroupHandle')} />
      ) : (
        <>
          <Empty
            icon="clock"
            title={t('join.yourSubscriptionIsBeingActivatedId')}
            sub={t('join.activationTakesAFewSecondsAfterPaymentId')}
            action={<Button title={t('join.tryAgainId')} onPress={onTryAgain} />}
          />
          <Announced center color={theme.danger} style={styles.refusal}>
            {obstacle.refusal === undefined ? null : errText(obstacle.refusal)}
          </Announced>
        </>
      )}
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({ refusal: { paddingHorizontal: 28 } });
