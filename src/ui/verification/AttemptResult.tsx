/*
 * Shows how a verification attempt ended, with an icon, a title and an explanation looked up by
 * status, and offers another try only after a rejection.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import type { VerifyAttemptRecord } from '@/lib/records';
import { Announced, Button, goBack, Icon, type IconName, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

/**
 * A pending attempt has no result to show, so callers must narrow the status with isSettled before
 * they render this.
 */
type Settled = Exclude<VerifyAttemptRecord['status'], 'pending'>;

/**
 * The type demands an entry for each settled status. The keys also decide at run time what
 * isSettled accepts, so texts and check can't drift apart.
 */
const RESULTS: Record<Settled, [icon: IconName, title: TextKey, text: TextKey]> = {
  verified: [
    'verified',
    'verify.yourAccountIsVerifiedProvider',
    'verify.ifYouMeetTheRequirementsForAnProvider',
  ],
  review: [
    'clock',
    'verify.yourRequestIsUnderReviewProvider',
    'verify.wellReviewItAndLetYouKnowProvider',
  ],
  declined: ['alert', 'verify.requestRejectedProvider', 'verify.checkTheCodeAndTryAgainProvider'],
};

/**
 * Gives false for "pending", which has no entry above. VerifyFlow then goes on showing the code.
 */
export const isSettled = (status: VerifyAttemptRecord['status']): status is Settled =>
  status in RESULTS;

/** The result of checking a code. */
export function AttemptResult({ status, onRetry }: { status: Settled; onRetry: () => void }) {
  const theme = useTheme();
  const [icon, title, text] = RESULTS[status];
  // Sets the danger colour and adds the retry button. The way back is there for every status.
  const isDeclined = status === 'declined';
  return (
    <View style={styles.result}>
      <Icon name={icon} size={64} color={isDeclined ? theme.danger : theme.accent} />
      <Announced w="bold" size={20} center>
        {t(title)}
      </Announced>
      <Txt dim={2} center>
        {t(text)}
      </Txt>
      <View style={styles.actions}>
        {isDeclined && <Button title={t('verify.tryAgainProvider')} onPress={onRetry} />}
        <Button kind="secondary" title={t('admin.backDevices')} onPress={goBack} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  result: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  actions: { alignSelf: 'stretch', gap: 10, marginTop: 12 },
});
