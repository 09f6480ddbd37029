/*
 * Draws the step in which the mailed code is entered, checked or asked for again. It keeps no
 * state of its own: digits, error, countdown and running work come from `form`, and each button
 * calls one of its methods. The button for verifying is there only while all digits are in and
 * nothing is running.
 */
import { t } from '@/i18n';
import { CODE_LENGTH } from '@/lib/email-code';
import { Button, Txt, usePageTitle } from '../kit';
import { Appear } from './Appear';
import { CodeField } from './CodeField';
import { FieldNote } from './FieldNote';
import { form as layout } from './layout';
import { useCopiedCode } from './use-copied-code';
import type { EmailCode } from './use-email-code';
import type { ShakeStyle } from './use-shake';

interface CodeStepProps {
  form: EmailCode;
  isLogin: boolean;
  boxesStyle: ShakeStyle;
}

export function CodeStep({ form, isLogin, boxesStyle }: CodeStepProps) {
  const title = t('email.enterTheCodeEmail');
  usePageTitle(title);
  // A hook must be called in every render, so a login passes null instead of skipping the call.
  // The text about automatic pasting below is left out for logins too.
  useCopiedCode(isLogin ? null : form.sentTo, form.fill);
  const isBusy = form.work !== null;
  // The countdown holds back just the button for a new code. With 20 seconds left and no work
  // running, pasting and changing the address are still possible; running work disables all three.
  const isWaiting = form.secondsLeft > 0;
  return (
    <Appear style={layout}>
      <Txt w="bold" size={26} accessibilityRole="header" aria-level={1}>
        {title}
      </Txt>
      <Txt dim={2} selectable>
        {`${t('email.weSentTheCodeToEmail')}\n${form.sentTo}`}
      </Txt>
      <CodeField form={form} style={boxesStyle} />
      <FieldNote
        error={form.error}
        progress={form.work === 'verify' ? t('email.verifyingEmail') : null}
      />
      {!isLogin && (
        <Txt dim={2} center>
          {t('emailAccounts.androidAutoPaste')}
        </Txt>
      )}
      <Button
        kind="secondary"
        title={t('emailAccounts.pasteCode')}
        onPress={form.paste}
        disabled={isBusy}
      />
      {form.digits.length === CODE_LENGTH && !isBusy && (
        <Button title={t('emailAccounts.verifyCode')} onPress={form.verify} />
      )}
      <Button
        kind="ghost"
        title={
          isWaiting
            ? t('email.requestANewCodeInSEmail', { left: form.secondsLeft })
            : t('email.sendANewCodeEmail')
        }
        onPress={form.resend}
        loading={form.work === 'send'}
        disabled={isWaiting || isBusy}
      />
      <Button
        kind="ghost"
        title={t('email.changeEmailAddressEmail')}
        onPress={form.changeAddress}
        disabled={isBusy}
      />
    </Appear>
  );
}
