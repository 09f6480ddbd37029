import { StyleSheet } from 'react-native';
import { SafeKeyboardScrollView, useStepBack } from '../kit';
import { AddressStep, type AddressWords } from './AddressStep';
import { CodeStep } from './CodeStep';
import { type EmailCodeOptions, useEmailCode } from './use-email-code';
import { useShake } from './use-shake';

type Options = Omit<EmailCodeOptions, 'onRefused'>;

export type Verification = ReturnType<typeof useEmailVerification>;

/** The form's state, for owners of a window that may unmount the form. */
export function useEmailVerification(options: Options) {
  const [shaken, shake] = useShake();
  const form = useEmailCode({ ...options, onRefused: shake });
  return { form, shaken, isLogin: !!options.login };
}

interface VerificationFormProps extends Verification {
  words: AddressWords;
}

export function VerificationForm({ form, shaken, isLogin, words }: VerificationFormProps) {
  useStepBack(form.sentTo !== null, form.changeAddress);
  return (
    <SafeKeyboardScrollView bottomOffset={20} contentContainerStyle={styles.content}>
      {form.sentTo === null ? (
        <AddressStep form={form} isLogin={isLogin} words={words} />
      ) : (
        <CodeStep form={form} isLogin={isLogin} boxesStyle={shaken} />
      )}
    </SafeKeyboardScrollView>
  );
}

/** Asks for an e-mail address and the code mailed to it, which proves that it is the user's own. */
export function EmailVerification({
  title,
  subtitle,
  addressLabel,
  ...options
}: AddressWords & Options) {
  const verification = useEmailVerification(options);
  return <VerificationForm {...verification} words={{ title, subtitle, addressLabel }} />;
}

const styles = StyleSheet.create({ content: { padding: 22 } });
