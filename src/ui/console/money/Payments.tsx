/*
 * Shows payments with the reasons for suspicion, and lets staff hold or release one or block its
 * owner's withdrawals. Each card only reports presses; the list turns them into changes under
 * separate keys, one for the payment and one for the owner's trust. The same keys are read back
 * from `changing` to show progress on the right button. The outcome shows a notice and reloads
 * through the parent.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { dayLabel } from '@/i18n/format';
import { localizeDisplayName, textNamed } from '@/i18n/server';
import { formatCents } from '@/lib/currency';
import type { MembershipPaymentRecord } from '@/lib/records';
import { Button, Facts, legible, type Load, Pill, Txt, type useChanges } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import { ConsoleList } from '../ConsoleList';
import { decided } from '../decided';
import { holdPayment, trustOf, trustOwner } from './decisions';

/**
 * Only the table's own keys count; any other kind, or none, is labelled as monthly.
 */
const KINDS: Readonly<Record<string, TextKey>> = {
  year: 'admin.annualMoney',
  once: 'admin.oneTimeMoney',
};

/** The reasons why a payment is suspicious. */
const FLAGS: Readonly<Record<string, TextKey>> = {
  no_3ds: 'admin.no3dSecureVerificationMoney',
  first_yearly: 'admin.theFirstSubscriberInACommunityWithMoney',
  card_reuse: 'admin.sameCardUsedInMultipleNewCommunitiesMoney',
  same_device: 'admin.theSubscriberUsesTheSameDeviceAsMoney',
  never_opened: 'admin.paidButNeverOpenedTheCommunityMoney',
  dispute: 'admin.paymentDisputeMoney',
  refunded: 'admin.refundedMoney',
};

interface PaymentsProps {
  list: Load<MembershipPaymentRecord[]>;
  /**
   * Owned by the parent, so a change that is still running shows its progress again after staff
   * leave this tab and return.
   */
  changes: ReturnType<typeof useChanges>;
  reload: () => void;
}

export function Payments({ list, changes, reload }: PaymentsProps) {
  const [changing, change] = changes;
  return (
    <ConsoleList
      list={list}
      keyOf={({ id }) => id}
      none={{ icon: 'chart', title: t('admin.noPaymentsOnHoldMoney') }}
      state={changing}
    >
      {(payment) => {
        // A hold belongs to one payment, but trust belongs to the owner. Blocking from one card
        // therefore shows progress on all cards of that owner, while holding marks a single card.
        // The notice is chosen by the state before the change: a payment on hold is sent `false`
        // and reported as released.
        const { id, hold, owner_id: owner } = payment;
        return (
          <Payment
            payment={payment}
            isHolding={changing.has(`hold ${id}`)}
            isBlocking={changing.get(trustOf(owner ?? '')) === 'blocked'}
            onHold={() =>
              void change(
                `hold ${id}`,
                () => holdPayment(id, !hold),
                decided(
                  t(hold ? 'admin.holdReleasedMoney' : 'admin.paymentPlacedOnHoldMoney'),
                  reload,
                ),
              )
            }
            onBlock={
              owner
                ? () =>
                    void change(
                      { of: trustOf(owner), to: 'blocked' },
                      () => trustOwner(owner, 'blocked'),
                      decided(t('admin.withdrawalsBlockedForThisAccountMoney'), reload),
                    )
                : undefined
            }
          />
        );
      }}
    </ConsoleList>
  );
}

interface PaymentProps {
  payment: MembershipPaymentRecord;
  isHolding: boolean;
  /**
   * True only while the level being saved is 'blocked'. Saving 'trusted' for the same owner on the
   * verifications tab uses the same key but shows no progress here.
   */
  isBlocking: boolean;
  onHold: () => void;
  /**
   * Absent when the payment has no owner id, and then the button isn't shown.
   */
  onBlock?: () => void;
}

function Payment({ payment, isHolding, isBlocking, onHold, onBlock }: PaymentProps) {
  const theme = useTheme();
  const { hold, kind = '', owner_name: name = '' } = payment;
  // A comma-separated list: 'no_3ds,dispute' becomes two lines. Splitting an empty text still
  // gives one empty piece, which the filter below removes, so a payment without flags shows no
  // stray bullet.
  const flags = payment.flags ?? '';
  // Computed for text on the card's surface. The disputed pill has another background, so it needs
  // its own call.
  const warning = legible(theme.danger, theme.surface);
  const amount = formatCents(payment.amount);
  const holdText = t(
    hold ? 'admin.confirmPaymentAndReleaseHoldMoney' : 'admin.placePaymentOnHoldMoney',
  );
  return (
    <ConsoleCard
      actions={
        <>
          <Button
            key={hold ? 'release' : 'hold'} // a new button: a double tap can't undo the change
            small
            kind={hold ? 'primary' : 'ghost'}
            title={holdText}
            about={amount}
            loading={isHolding}
            onPress={onHold}
          />
          {onBlock && (
            <Button
              small
              kind="ghost"
              title={t('admin.blockOwnersWithdrawalsMoney')}
              about={localizeDisplayName(name)}
              loading={isBlocking}
              onPress={onBlock}
            />
          )}
        </>
      }
    >
      <View style={styles.head}>
        <Txt w="bold" size={18}>
          {amount}
        </Txt>
        <Pill
          text={Object.hasOwn(KINDS, kind) ? textNamed(KINDS, kind) : t('admin.monthlyMoney')}
        />
        {Boolean(payment.disputed) && (
          <Pill
            text={t('admin.disputedMoney')}
            color={legible(theme.danger, theme.surface2)}
            bg={theme.surface2}
          />
        )}
        <Txt size={12.5} dim={3} style={styles.time}>
          {dayLabel(payment.created_at)}
        </Txt>
      </View>
      <Facts
        size={14}
        dim={2}
        of={[payment.chat_title || t('admin.deletedCommunityMoney'), localizeDisplayName(name)]}
      />
      {flags
        .split(',')
        .filter(Boolean)
        .map((flag) => (
          <Txt key={flag} size={14} color={warning}>
            {`• ${textNamed(FLAGS, flag)}`}
          </Txt>
        ))}
    </ConsoleCard>
  );
}

/**
 * The automatic start margin pushes the date to the far end of the row, in either reading
 * direction.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  time: { marginStart: 'auto' },
});
