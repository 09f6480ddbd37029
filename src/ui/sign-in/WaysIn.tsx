/*
 * Offers Apple, Google and email, in that order, without the providers that aren't available here.
 * Apple and Google run through useOutsideSignIn, whose running provider dims or disables all the
 * buttons; email only opens its own screen.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { AppleButton } from '@/platform/apple-sign-in';
import { offersGoogle } from '@/platform/google-sign-in';
import { Button } from '../kit';
import { useTheme } from '../kit/look/theme';
import { Appear } from './Appear';
import { useOutsideSignIn } from './use-outside-sign-in';

/** The buttons that sign in. */
export function WaysIn() {
  const { dark } = useTheme();
  const { offersApple, running, signIn } = useOutsideSignIn();
  // True for either provider: during a sign-in with Apple, the Google button is disabled too, but
  // shows no loading state.
  const isBusy = running !== null;
  // Email has the primary style only where Google isn't offered.
  return (
    <Appear style={styles.buttons}>
      {offersApple && (
        <AppleButton isDark={dark} isDimmed={isBusy} onPress={() => signIn('apple')} />
      )}
      {offersGoogle && (
        <Button
          title={t('welcome.continueWithGoogleWelcome')}
          onPress={() => signIn('google')}
          loading={running === 'google'}
          disabled={isBusy}
        />
      )}
      <Button
        kind={offersGoogle ? 'ghost' : 'primary'}
        title={t('welcome.continueWithEmailWelcome')}
        onPress={() => router.push('/(auth)/email')}
        disabled={isBusy}
      />
    </Appear>
  );
}

const styles = StyleSheet.create({ buttons: { gap: 10 } });
