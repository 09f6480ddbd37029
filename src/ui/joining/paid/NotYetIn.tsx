/*
 * Explains why a buyer isn't in the community yet and offers the fitting way on. A ban leaves
 * nothing to do, a payment under another address leads to a change of account, and everything else
 * is treated as an activation that can be tried again.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { useStore } from '@/lib/store';
import { Announced, Button, Empty, SafeScrollView } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { Obstacle } from './landing';
import { useSwitchAccount } from './switch-account';

interface NotYetInProps {
  id: string;
  session?: string;
  obstacle: Obstacle;
  onTryAgain: () => void;
}

/** Says why a payment hasn't opened the community, and what helps. */
export function NotYetIn({ id, session, obstacle, onTryAgain }: NotYetInProps) {
  const theme = useTheme();
  // May be undefined while no account data is in the store. The comparison below is then skipped.
  const current = useStore(({ me }) => me?.email);
  const { isSwitching, switchTo } = useSwitchAccount(id, session);
  if (obstacle.kind === 'banned') {
    return <Empty icon="block" title={t('academy.youreBannedFromThisGroupHandle')} />;
  }
  const { paid, refusal } = obstacle;
  // Both addresses must be known to speak of a mismatch, so an unknown payment address ends in the
  // waiting view. Capitals are ignored, because a different spelling of the same address shouldn't
  // make the user sign out.
  if (paid && current && paid.toLowerCase() !== current.toLowerCase()) {
    return (
      <SafeScrollView>
        <Empty
          icon="mail"
          title={t('join.yourSubscriptionIsLinkedToAnotherEmailAddress')}
          sub={t('join.subscriptionEmailMismatch', { paid, current })}
          action={
            <Button
              title={t('join.signInWithYourSubscriptionEmailId')}
              loading={isSwitching}
              onPress={() => void switchTo(paid)}
            />
          }
        />
      </SafeScrollView>
    );
  }
  // The refusal is optional: without one, the notice gets null and the text about waiting stands
  // alone.
  return (
    <SafeScrollView>
      <Empty
        icon="clock"
        title={t('join.yourSubscriptionIsBeingActivatedId')}
        sub={t('join.activationTakesAFewSecondsAfterPaymentId')}
        action={<Button title={t('join.tryAgainId')} onPress={onTryAgain} />}
      />
      <Announced center color={theme.danger} style={styles.refusal}>
        {refusal === undefined ? null : errText(refusal)}
      </Announced>
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({ refusal: { paddingHorizontal: 28 } });
