import { StyleSheet } from 'react-native';
import { SafeKeyboardScrollView, useStepBack } from '../kit';
import { AddressStep, type AddressWords } from './AddressStep';
import { CodeStep } from './CodeStep';
import { type EmailCodeOptions, useEmailCode } from './use-email-code';
import { useShake } from './use-shake';

type EmailVerificationProps = AddressWords & Omit<EmailCodeOptions, 'onRefused'>;

/** Proves that an e-mail address is the user's own: it takes the address, then the code that was mailed there. */
export function EmailVerification({
  title,
  subtitle,
  addressLabel,
  ...options
}: EmailVerificationProps) {
  const [shaken, shake] = useShake();
  const form = useEmailCode({ ...options, onRefused: shake });
  const isLogin = !!options.login;
  useStepBack(form.sentTo !== null, form.changeAddress);
  return (
    <SafeKeyboardScrollView bottomOffset={20} contentContainerStyle={styles.content}>
      {form.sentTo === null ? (
        <AddressStep form={form} isLogin={isLogin} words={{ title, subtitle, addressLabel }} />
      ) : (
        <CodeStep form={form} isLogin={isLogin} boxesStyle={shaken} />
      )}
    </SafeKeyboardScrollView>
  );
}

const styles = StyleSheet.create({ content: { padding: 22 } });
