/*
 * Shows payout requests to staff as a list of cards and lets them confirm the transfer of a
 * pending one or reject it. A card works out the sum to transfer from the amount and the fee, then
 * hands a request to the ask callback from its props; pressing a button sends nothing to the
 * server by itself. Whoever receives that request can run its send with a text, which leads to
 * decideWithdrawal. The list comes in through props too, so this code neither loads nor refreshes
 * it.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dayLabel, inOnePiece } from '@/i18n/format';
import { cents, formatCents } from '@/lib/currency';
import type { StaffPayoutRecord } from '@/lib/records';
import { copyOut } from '@/lib/share/links';
import { Button, Facts, type Load, Pill, Press, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import { ConsoleList } from '../ConsoleList';
import { decideWithdrawal } from './decisions';
import type { NoteRequest } from './NoteSheet';
import { OwnerName, ownerName } from './OwnerName';
import { moneyStatus } from './statuses';

interface WithdrawalsProps {
  list: Load<StaffPayoutRecord[]>;
  ask: (request: NoteRequest) => void;
}

export const Withdrawals = ({ list, ask }: WithdrawalsProps) => (
  <ConsoleList
    list={list}
    keyOf={({ id }) => id}
    none={{ icon: 'chart', title: t('admin.noWithdrawalRequestsMoney') }}
  >
    {(payout) => <Withdrawal payout={payout} ask={ask} />}
  </ConsoleList>
);

function Withdrawal({
  payout,
  ask,
}: { payout: StaffPayoutRecord } & Pick<WithdrawalsProps, 'ask'>) {
  // The default applies only to undefined, so a fee of null gets through and means unreadable.
  // With an amount of 5000 and a fee of 150, 4850 is formatted as the transfer; with no fee it is
  // the full 5000.
  const { id, amount, fee = cents(0), status, details, note } = payout;
  const isPending = status === 'pending';
  // A missing fee is 0. An unreadable one hides the amount, so that nobody transfers too much.
  const transfer = fee == null ? '–' : formatCents(cents(amount - fee));
  const owner = ownerName(payout);
  // The key holds the id and the choice, so confirming and rejecting the same payout are two
  // distinct requests. The title of a confirmation names the sum and the owner, because the
  // transfer itself is made by hand outside the app.
  const decide = (paid: boolean) =>
    ask({
      key: `payout ${id} ${paid}`,
      about: { list: 'payouts', id },
      title: paid
        ? t('admin.confirmTransferOfToMoney', { arg1: transfer, name: owner })
        : t('admin.reasonForRejectionVisibleToTheCommunityMoney'),
      send: (text) => decideWithdrawal(id, paid, text),
    });
  // The confirm button needs a readable fee, since without it the sum to transfer is unknown.
  // Rejecting needs no sum and stays possible. A payout with any status other than pending has no
  // buttons.
  return (
    <ConsoleCard
      isSettled={!isPending}
      actions={
        isPending && (
          <>
            {fee != null && (
              <Button
                small
                title={t('admin.confirmTransferCompletedMoney')}
                about={owner}
                onPress={() => decide(true)}
              />
            )}
            <Button
              small
              kind="ghost"
              title={t('admin.rejectAndReturnFundsToBalanceMoney')}
              about={owner}
              onPress={() => decide(false)}
            />
          </>
        )
      }
    >
      <View style={styles.head}>
        <Txt w="bold" size={18}>
          {transfer}
        </Txt>
        <Pill text={moneyStatus(status)} />
        <Txt size={12.5} dim={3} style={styles.time}>
          {dayLabel(payout.created_at)}
        </Txt>
      </View>
      <Txt size={14} dim={2}>
        {t('admin.withdrawalSummary', {
          amount: formatCents(amount),
          fee: fee == null ? '–' : formatCents(fee),
          method: payout.method_name || t('admin.noWithdrawalMethodMoney'),
        })}
      </Txt>
      <OwnerName owner={payout} />
      <Facts
        size={14}
        dim={2}
        of={[payout.email, payout.full_name, payout.full_name ? payout.country : undefined]}
      />
      {!!details && <Details text={details} />}
      {!!note && <Txt size={14}>{`${t('admin.noteMoney')} ${inOnePiece(note)}`}</Txt>}
    </ConsoleCard>
  );
}

/** The recipient's details. A press copies them. */
function Details({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <Press
      onPress={() => void copyOut(text, t('admin.copiedMoney'))}
      style={[styles.details, { backgroundColor: theme.surface2 }]}
    >
      <Txt selectable size={14} textFlow="content">
        {text}
      </Txt>
      <Txt size={12.5} dim={3}>
        {t('admin.tapToCopyMoney')}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  time: { marginStart: 'auto' },
  details: { borderRadius: radius.s, padding: 12, gap: 4 },
});
