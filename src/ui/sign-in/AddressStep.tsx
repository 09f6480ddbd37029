/*
 * Draws the step in which a user enters an e-mail address and asks for a code. The address, the
 * error, the running work and the countdown all live in the `form` passed in, so this step can
 * unmount without losing them. The keyboard's submit key and the button both call `form.request`,
 * and the field is locked while any work runs.
 */
import { t } from '@/i18n';
import { Button, Input, Txt, usePageTitle } from '../kit';
import { Appear } from './Appear';
import { FieldNote } from './FieldNote';
import { form as layout } from './layout';
import type { EmailCode } from './use-email-code';
import { useFocusedField } from './use-focused-field';

export interface AddressWords {
  title: string;
  subtitle: string;
  /** The field's name for screen readers. */
  addressLabel: string;
}

interface AddressStepProps {
  form: EmailCode;
  isLogin: boolean;
  words: AddressWords;
}

export function AddressStep({ form, isLogin, words }: AddressStepProps) {
  const field = useFocusedField(form.work !== null);
  usePageTitle(words.title);
  // A login is never held back by the countdown here. Otherwise, with 30 seconds left, the button
  // is disabled and its title counts them down; at 0 it offers to send again.
  const mustWait = !isLogin && form.secondsLeft > 0;
  return (
    <Appear style={layout}>
      <Txt w="bold" size={26} accessibilityRole="header" aria-level={1}>
        {words.title}
      </Txt>
      <Txt dim={2}>{words.subtitle}</Txt>
      <Input
        ltr
        ref={field}
        value={form.address}
        onChangeText={form.setAddress}
        onSubmitEditing={form.request}
        blurOnSubmit={false}
        returnKeyType="next"
        editable={form.work === null}
        placeholder={t('email.nameExampleComEmail')}
        accessibilityLabel={words.addressLabel}
        keyboardType="email-address"
        autoComplete="email"
        autoCapitalize="none"
        autoCorrect={false}
      />
      <FieldNote error={form.error} />
      <Button
        title={
          mustWait
            ? t('email.requestANewCodeInSEmail', { left: form.secondsLeft })
            : t('email.sendCodeEmail')
        }
        onPress={form.request}
        loading={form.work === 'send'}
        disabled={mustWait}
      />
    </Appear>
  );
}
