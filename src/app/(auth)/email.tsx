import { useLocalSearchParams } from 'expo-router';
import { t } from '@/i18n';
import { signInByEmailOnDesktop } from '@/lib/device-link-desktop';
import { requestOtp, verifyOtp } from '@/lib/store';
import { isDesktop } from '@/platform/desktop';
import { Header, Screen } from '@/ui/kit';
import { isAwaited } from '@/ui/sign-in/awaited-address';
import { EmailVerification } from '@/ui/sign-in/EmailVerification';

export default function EmailScreen() {
  const { email } = useLocalSearchParams<{ email?: string }>();
  return (
    <Screen>
      <Header />
      <EmailVerification
        login
        title={t('email.whatsYourEmailAddressEmail')}
        subtitle={t('email.wellSendYouA6DigitCodeEmail')}
        addressLabel={t('email.whatsYourEmailAddressEmail')}
        initialEmail={email}
        isAwaited={!!email && isAwaited(email)}
        requestCode={requestOtp}
        verifyCode={isDesktop ? signInByEmailOnDesktop : verifyOtp}
      />
    </Screen>
  );
}
