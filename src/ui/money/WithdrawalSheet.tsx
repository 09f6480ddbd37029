/*
 * Shows the form on which a user asks for a payout, and holds no state of its own. Everything but
 * the earnings comes from the withdrawal hook: typed text goes out through `edit` and comes back
 * in `form`, while `amount` returns as parsed cents, from which the fee line is worked out.
 * `refused` marks the field that stopped the last attempt. `send` does the checking, so the button
 * here needs just a method and a positive amount.
 */
import { t } from '@/i18n';
import { cents, formatCents } from '@/lib/currency';
import type { EarningsRecord } from '@/lib/records';
import {
  Button,
  FramedRows,
  LabelledInput,
  NumberNote,
  RowChoice,
  Sheet,
  SheetTitle,
  Txt,
} from '../kit';
import { feeOf, feeText } from './fees';
import { MethodFields } from './MethodFields';
import { sheetBody } from './sheet-body';
import type { Withdrawal } from './use-withdrawal';

/**
 * Counted in characters, not digits. Longer text is cut rather than rejected: a pasted
 * "123456.789" becomes "123456.7".
 */
const LONGEST_AMOUNT = 8;

interface WithdrawalSheetProps extends Withdrawal {
  earnings: EarningsRecord;
}

/** The form of a withdrawal: the amount, the method and the recipient. */
export function WithdrawalSheet({
  earnings: { balance, methods },
  isOpen,
  close,
  form,
  edit,
  refused,
  method,
  amount,
  isSending,
  send,
}: WithdrawalSheetProps) {
  // Both amounts are in cents. Without a method the fee is zero, but the line that shows it is
  // hidden then.
  const fee = method ? feeOf(amount, method) : cents(0);
  // For 5000 cents with a fixed fee of 100 plus 2%, the fee is 200 and 4800 is shown.
  const received = `${t('earnings.youReceiveEarnings')} ${formatCents(cents(Math.max(0, amount - fee)))}`;
  return (
    <Sheet
      keyboardAware
      tall
      open={isOpen}
      locked={isSending}
      onClose={close}
      accessibilityLabel={t('earnings.withdrawalRequest')}
      bodyStyle={sheetBody}
      footer={
        <Button
          title={t('earnings.requestWithdrawalEarnings')}
          disabled={!method || amount <= 0}
          loading={isSending}
          onPress={send}
        />
      }
    >
      <SheetTitle>{t('earnings.withdrawalRequest')}</SheetTitle>
      <Txt size={13.5} dim={2}>
        {t('earnings.amountInUsdYouHaveAvailableAndEarnings', {
          arg1: formatCents(balance.available),
        })}
      </Txt>
      <LabelledInput
        ltr
        dollars
        label={t('earnings.amountInUsdEarnings')}
        value={form.amount}
        refused={refused?.field === 'amount' ? refused : null}
        onChangeText={(text) => edit({ amount: text.slice(0, LONGEST_AMOUNT) })}
      />
      <NumberNote text={form.amount} kind="dollars" />
      <FramedRows>
        <RowChoice
          label={t('earnings.withdrawalMethodsEarnings')}
          options={methods.map((one) => ({ value: one.key, title: one.name, sub: feeText(one) }))}
          value={form.method}
          onChange={(key) => edit({ method: key })}
        />
      </FramedRows>
      {method && <MethodFields method={method} fields={form} edit={edit} refused={refused} />}
      {method && amount > 0 && (
        <Txt w="bold" accessibilityLiveRegion="polite">
          {fee === 0 ? received : received + t('earnings.fee2', { arg1: formatCents(fee) })}
        </Txt>
      )}
    </Sheet>
  );
}
