import { t, type TextKey } from '@/i18n';
import { dayLabel, inOnePiece } from '@/i18n/format';
import { textNamed } from '@/i18n/server';
import { formatCents } from '@/lib/currency';
import type { EarningsLedgerRecord, PayoutRecord } from '@/lib/records';
import { Pill, Row, Section, usePortions } from '../kit';
import { useTheme } from '../kit/look/theme';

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
  const { amount, fee, method_name: method, created_at: time, status } = payout;
  const note = payout.note ?? '';
  const isRejected = status === 'rejected';
  const feePart = fee ? t('earnings.fee', { arg1: formatCents(fee) }) : '';
  const state = isRejected
    ? t('earnings.rejectedEarnings')
    : t(status === 'paid' ? 'admin.transferredMoney' : 'earnings.transferInProgressEarnings');
  return (
    <Row
      title={[formatCents(amount), method].filter(Boolean).join(' · ')}
      sub={dayLabel(time) + feePart + (note === '' ? '' : ` · ${inOnePiece(note)}`)}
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
