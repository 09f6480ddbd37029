/*
 * Shows the withdrawal requests and the ledger as two sections, each left out if its list is
 * empty. Both lists pass through `usePortions`, which returns the entries to draw now and an
 * element that is placed after them. Ledger lines become plain rows named by their kind, while a
 * request also shows its fee, note and state.
 */
import { t, type TextKey } from '@/i18n';
import { dayLabel, joinFacts } from '@/i18n/format';
import { textNamed } from '@/i18n/server';
import { cents, formatCents } from '@/lib/currency';
import type { EarningsLedgerRecord, PayoutRecord } from '@/lib/records';
import { Pill, Row, Section, usePortions } from '../kit';
import { useTheme } from '../kit/look/theme';

/**
 * Keyed by the `kind` of a ledger line. A new kind needs an entry here to get a text from this
 * table.
 */
const KINDS: Readonly<Record<string, TextKey>> = {
  payout: 'earnings.withdrawalRequest',
  payout_reversed: 'earnings.balanceReturnedAfterARejectedWithdrawalEarnings',
  refund: 'earnings.memberRefundEarnings',
  dispute_fee: 'earnings.disputeFeeEarnings',
  adjust: 'earnings.adjustmentEarnings',
};

interface EarningsHistoryProps {
  payouts: PayoutRecord[];
  ledger: EarningsLedgerRecord[];
}

export function EarningsHistory({ payouts, ledger }: EarningsHistoryProps) {
  // Both calls stand before the checks for empty lists, because hooks must run in the same order
  // at each render, even when a section is hidden.
  const [shownPayouts, morePayouts] = usePortions(payouts);
  const [shownLines, moreLines] = usePortions(ledger);
  return (
    <>
      {payouts.length > 0 && (
        <Section ofWords title={t('admin.withdrawalRequestsMoney')}>
          {shownPayouts.map((payout) => (
            <Payout key={payout.id} payout={payout} />
          ))}
          {morePayouts}
        </Section>
      )}
      {ledger.length > 0 && (
        <Section title={t('earnings.recentTransactionsEarnings')}>
          {shownLines.map(({ kind, at, amount }, index) => (
            <Row
              key={index}
              title={textNamed(KINDS, kind)}
              sub={dayLabel(at)}
              value={formatCents(amount)}
            />
          ))}
          {moreLines}
        </Section>
      )}
    </>
  );
}

function Payout({ payout }: { payout: PayoutRecord }) {
  const theme = useTheme();
  const { amount, method_name: method, created_at: time, note, status } = payout;
  // A missing fee is treated like a fee of zero: `joinFacts` then gets `false` in its place
  // instead of a text about the fee.
  const fee = payout.fee ?? cents(0);
  const isRejected = status === 'rejected';
  // Only 'rejected' and 'paid' are told apart; every other status reads as a transfer in progress,
  // including one added later.
  const state = isRejected
    ? t('earnings.rejectedEarnings')
    : t(status === 'paid' ? 'admin.transferredMoney' : 'earnings.transferInProgressEarnings');
  // The filter drops a missing or empty method name, so the title is then the amount alone,
  // without a trailing dot.
  return (
    <Row
      title={[formatCents(amount), method].filter(Boolean).join(' · ')}
      sub={joinFacts([
        dayLabel(time),
        fee !== 0 && t('earnings.feeEarnings', { arg1: formatCents(fee) }),
        note,
      ])}
      right={
        isRejected ? (
          <Pill text={state} color={theme.danger} bg={theme.surface2} />
        ) : (
          <Pill text={state} />
        )
      }
    />
  );
}
