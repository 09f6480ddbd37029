import { useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { tellError } from '@/lib/checking';
import { type Dollars, readUsd, toCents } from '@/lib/currency';
import { addition } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { EarningsRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useChange } from '../kit';
import { NO_FIELDS, type PayoutField, type PayoutFields, payoutDetails } from './payout-details';

interface Form extends PayoutFields {
  /** Dollars, as typed. */
  amount: string;
  method: string | null;
}

/** The field that stopped the last attempt. A new object at each attempt. */
export interface Refused {
  field: PayoutField | 'amount';
}

interface PayoutRequest {
  amount: Dollars;
  method: string;
  details: string;
}

const isWaiting = ({ payouts }: EarningsRecord) =>
  payouts.some(({ status }) => status === 'pending');

/** The server doesn't return a payout's details, so the amount and the method identify it. */
const requestPayout = (request: PayoutRequest, methodName: string) =>
  once(
    'POST /earnings/payout',
    { body: request },
    addition(
      'payout',
      async () => (await ask('GET /earnings')).payouts,
      ({ amount, method_name = methodName }, { body }) =>
        amount === toCents(body.amount) && method_name === methodName,
    ),
  );

/** The form of a withdrawal. The recipient's details stay while the screen is mounted. */
export function useWithdrawal(earnings: EarningsRecord, reload: () => void) {
  const { balance, methods, min_payout: least } = earnings;
  const [isOpen, setIsOpen] = useState(false);
  const [form, setForm] = useState<Form>({ ...NO_FIELDS, amount: '', method: null });
  /** The last request's answer was lost. The form then keeps its content. */
  const [isInDoubt, setIsInDoubt] = useState(false);
  const [refused, setRefused] = useState<Refused | null>(null);
  const [isSending, change] = useChange();
  const method = methods.find(({ key }) => key === form.method);
  const amount = readUsd(form.amount);

  // One request at a time. The waiting one may have had its answer lost, or be another device's.
  if (isOpen && !isSending && isWaiting(earnings)) setIsOpen(false);

  const edit = (typed: Partial<Form>) => {
    setForm({ ...form, ...typed });
    setRefused(null);
  };
  const refuse = (field: Refused['field'], reason: TextKey) => {
    setRefused({ field });
    toast(t(reason), 'err');
  };
  const begin = () => {
    const wholeDollars = String(Math.floor(balance.available / 100));
    if (!isInDoubt) edit({ amount: wholeDollars, method: methods[0]?.key ?? null, other: '' });
    setIsInDoubt(false);
    setIsOpen(true);
  };
  const send = () => {
    if (!method) return;
    const written = payoutDetails(method.key, form);
    if ('fault' in written) return refuse(written.field, written.fault);
    if (toCents(amount) > balance.available) {
      return refuse('amount', 'earnings.theAmountExceedsYourAvailableBalanceEarnings');
    }
    const request = { amount, method: method.key, details: written.details };
    void change(() => requestPayout(request, method.name), {
      inDoubt: () => {
        setIsOpen(false);
        setIsInDoubt(true);
      },
      done: () => {
        setIsOpen(false);
        toast(t('earnings.weReceivedYourWithdrawalRequestWellTransferEarnings'));
        reload();
      },
      failed: (error) => {
        tellError(error);
        if (isRefusal(error)) reload(); // the balance or the requests may have changed
      },
    });
  };

  return {
    /** One request at a time, and none below the minimum. */
    canBegin: balance.available >= least && !isWaiting(earnings),
    begin,
    isOpen,
    close: () => setIsOpen(false),
    form,
    edit,
    refused,
    method,
    amount: toCents(amount),
    isSending,
    send,
  };
}

export type Withdrawal = ReturnType<typeof useWithdrawal>;
