import { useState } from 'react';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { readUsd, toCents } from '@/lib/currency';
import type { Done, EarningsRecord } from '@/lib/records';
import { toast, useChange } from '../kit';
import { NO_FIELDS, type PayoutFields, payoutDetails } from './payout-details';

interface Form extends PayoutFields {
  /** Dollars, as typed. */
  amount: string;
  method: string | null;
}

/** The form of a withdrawal. What was typed about the own account stays while the screen is there. */
export function useWithdrawal(earnings: EarningsRecord, onSent: () => void) {
  const { balance, methods, payouts, min_payout: least } = earnings;
  const [isOpen, setIsOpen] = useState(false);
  const [form, setForm] = useState<Form>({ ...NO_FIELDS, amount: '', method: null });
  const [isSending, change] = useChange();
  const method = methods.find(({ key }) => key === form.method);
  const amount = readUsd(form.amount);

  const edit = (typed: Partial<Form>) => setForm({ ...form, ...typed });
  const begin = () => {
    const wholeDollars = String(Math.floor(balance.available / 100));
    edit({ amount: wholeDollars, method: methods[0]?.key ?? null, other: '' });
    setIsOpen(true);
  };
  const send = () => {
    if (!method) return;
    const written = payoutDetails(method.key, form);
    if ('fault' in written) return toast(t(written.fault), 'err');
    if (toCents(amount) > balance.available) {
      return toast(t('earnings.theAmountExceedsYourAvailableBalanceEarnings'), 'err');
    }
    const request = { amount, method: method.key, details: written.details };
    void change(() => ask<Done>('POST', '/earnings/payout', request), {
      done: () => {
        setIsOpen(false);
        toast(t('earnings.weReceivedYourWithdrawalRequestWellTransferEarnings'));
        onSent();
      },
    });
  };

  return {
    /** One request at a time, and none below the least amount. */
    canBegin: balance.available >= least && !payouts.some(({ status }) => status === 'pending'),
    begin,
    isOpen,
    close: () => setIsOpen(false),
    form,
    edit,
    method,
    amount: toCents(amount),
    isSending,
    send,
  };
}

export type Withdrawal = ReturnType<typeof useWithdrawal>;
