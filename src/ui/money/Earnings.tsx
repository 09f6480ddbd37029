/*
 * Draws the earnings screen in layers: first an access check, then one load of `GET /earnings`,
 * then sections that all read the loaded record. The balance and the history appear for everyone
 * who gets past the load, while the withdrawing part, with its hooks and its two sheets, is
 * mounted only with `hasPayments`. No section changes the record itself: `reload` is passed down,
 * and sending a verification request calls it, so that the new state comes from the server.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { inOnePiece } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { ask } from '@/lib/ask';
import { cents, formatCents } from '@/lib/currency';
import { useEarningsAccess } from '@/lib/features';
import type { EarningsRecord } from '@/lib/records';
import { FeatureOff } from '../common/FeatureOff';
import {
  Button,
  Header,
  Hint,
  Row,
  SafeScrollView,
  Screen,
  Section,
  ScreenAwaited,
  Txt,
  useFailureNotice,
  useLoad,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { BalanceCard } from './BalanceCard';
import { EarningsHistory } from './EarningsHistory';
import { feeText } from './fees';
import { TrustSection } from './TrustSection';
import { useWithdrawal } from './use-withdrawal';
import { VerificationSheet } from './VerificationSheet';
import { WithdrawalSheet } from './WithdrawalSheet';

interface EarningsProps {
  title: string;
  hasPayments: boolean;
}

/** What an owner's communities have earned, and its withdrawal. */
export function Earnings({ title, hasPayments }: EarningsProps) {
  // The request belongs to `EarningsDetails`, which isn't mounted without access, so nothing is
  // asked of the server then. Moving `useLoad` up here would send it for everyone, and below this
  // return it would be a conditional hook.
  if (!useEarningsAccess()) return <FeatureOff title={title} />;
  return (
    <Screen>
      <Header title={title} />
      <EarningsDetails hasPayments={hasPayments} />
    </Screen>
  );
}

/** Without the payments feature, earnings are shown but can't be withdrawn. */
function EarningsDetails({ hasPayments }: { hasPayments: boolean }) {
  const { loaded, reload } = useLoad('earnings', () => ask('GET /earnings'));
  useFailureNotice(loaded);
  // Only a ready load has a `value`. Hooks must stay above this return, since the states before it
  // would otherwise run fewer of them.
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const earnings = loaded.value;
  return (
    <SafeScrollView>
      <Balance earnings={earnings} hasPayments={hasPayments} />
      {hasPayments && <Withdrawing earnings={earnings} reload={reload} />}
      <EarningsHistory payouts={earnings.payouts} ledger={earnings.ledger} />
    </SafeScrollView>
  );
}

interface BalanceProps {
  earnings: EarningsRecord;
  hasPayments: boolean;
}

function Balance({ earnings: { balance, trust }, hasPayments }: BalanceProps) {
  const { available, pending } = balance;
  // A missing `flagged` counts as zero, so neither the text about the review nor its hint appears.
  const flagged = balance.flagged ?? cents(0);
  const isReviewed = flagged !== 0;
  // Compared with null below, so a period of 0 days still gets its hint, while a missing one hides
  // it.
  const { hold_days: days } = trust;
  // The pending amount is named even if it is zero. The text about a review is appended without a
  // separator, so any space between the two has to come from the translation.
  const held = `${t('earnings.onHoldUntilTheHoldingPeriodEndsEarnings')} ${formatCents(pending)}`;
  return (
    <>
      <BalanceCard
        label={t(
          hasPayments ? 'earnings.availableToWithdrawEarnings' : 'features.availableBalance',
        )}
        amount={formatCents(available)}
      >
        {isReviewed ? held + t('earnings.inReviewEarnings', { arg1: formatCents(flagged) }) : held}
      </BalanceCard>
      {days != null && (
        <Hint>
          {t(
            trust.trusted
              ? 'earnings.holdingPeriodForEachPaymentInDaysEarnings'
              : 'earnings.holdingPeriodForEachPaymentInDaysAnnual',
            { LRM, hold_days: days },
          )}
        </Hint>
      )}
      {isReviewed && <Hint>{t('earnings.kelvorIsReviewingSomePaymentsTheyllBeEarnings')}</Hint>}
      {available < 0 && <Hint>{t('earnings.yourBalanceIsNegativeBecauseOfAEarnings')}</Hint>}
    </>
  );
}

interface WithdrawingProps {
  earnings: EarningsRecord;
  reload: () => void;
}

/**
 * The order of the cases matters: a block comes first and hides the button even if the
 * verification is approved. Next, an approved account gets the withdrawal button. Any other state
 * gets the button that opens the verification sheet, disabled while a request is pending.
 */
function Withdrawing({ earnings, reload }: WithdrawingProps) {
  const theme = useTheme();
  // Two values are called `kyc`. The one in `trust` is a state that chooses the button; this one
  // is the last request, which supplies the reason for a rejection and fills the form of the
  // sheet.
  const { trust, kyc, methods, min_payout: least, fee_percent: share } = earnings;
  // Used twice: the button takes `canBegin` and `begin`, and the whole object is spread into
  // `WithdrawalSheet`. Renaming a property in the hook therefore changes a prop of the sheet too.
  const withdrawal = useWithdrawal(earnings, reload);
  const [isVerifying, setIsVerifying] = useState(false);
  return (
    <>
      <View style={styles.action}>
        {trust.blocked ? (
          <Txt color={theme.danger}>
            {t('earnings.withdrawalsAreSuspendedForYourAccountContactEarnings')}
          </Txt>
        ) : trust.kyc === 'approved' ? (
          <Button
            title={t('earnings.requestAWithdrawalEarnings')}
            disabled={!withdrawal.canBegin}
            onPress={withdrawal.begin}
          />
        ) : (
          <Button
            title={verificationText(trust.kyc)}
            disabled={trust.kyc === 'pending'}
            onPress={() => setIsVerifying(true)}
          />
        )}
        {kyc?.status === 'rejected' && !!kyc.note && (
          <Txt size={13.5} color={theme.danger}>
            {`${t('earnings.reasonForRejectionEarnings')} ${inOnePiece(kyc.note)}`}
          </Txt>
        )}
        <Txt size={13} dim={3}>
          {`${t('earnings.minimumWithdrawalEarnings')} ${formatCents(least)}.`}
        </Txt>
      </View>
      <TrustSection trust={trust} />
      <Section title={t('earnings.withdrawalMethodsEarnings')}>
        {methods.map((method) => (
          <Row key={method.key} title={method.name} sub={feeText(method)} />
        ))}
      </Section>
      {share != null && (
        <Hint>{t('earnings.feeBreakdown', { percent: `${LRM}${formatNumber(share)}` })}</Hint>
      )}
      <VerificationSheet
        open={isVerifying}
        kyc={kyc}
        onClose={() => setIsVerifying(false)}
        onSent={() => {
          // The sheet doesn't close itself after sending. The button keeps its old text until the
          // reload brings a record with another state.
          setIsVerifying(false);
          reload();
        }}
      />
      <WithdrawalSheet earnings={earnings} {...withdrawal} />
    </>
  );
}

/**
 * A state without a case of its own, such as one for an account that has never asked, gets the
 * text for a first request. The caller handles 'approved' before, so it doesn't arrive here.
 */
function verificationText(state: string): string {
  if (state === 'pending') return t('earnings.verificationInReviewEarnings');
  return state === 'rejected'
    ? t('earnings.requestVerificationAgainEarnings')
    : t('earnings.verifyYourAccountToWithdrawEarnings');
}

const styles = StyleSheet.create({ action: { gap: 8, padding: 16, paddingBottom: 0 } });
