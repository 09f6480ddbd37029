/*
 * Loads three lists at once, whichever tab is open, so that each tab's chip can show its count.
 * The open tab draws its list and either runs a change through the shared `changes` or asks for a
 * note by setting `asked`, which opens the sheet. The lists, changes and request live here, above
 * the tabs, because a tab is unmounted when another is chosen. Decisions end in the common
 * `reload`.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { ConsolePage } from '../../common/ConsolePage';
import { type Load, TabChips, TextColumn, useChanges, useLoad } from '../../kit';
import { loadPayments, loadVerifications, loadWithdrawals } from './decisions';
import { type NoteRequest, NoteSheet } from './NoteSheet';
import { Payments } from './Payments';
import { Verifications } from './Verifications';
import { Withdrawals } from './Withdrawals';

/** Withdrawals, verifications of owners, and suspicious payments. */
export const AdminMoney = () => (
  <ConsolePage title={t('settings.earningsAndWithdrawalsSettings')}>
    <Money />
  </ConsolePage>
);

type Tab = 'payouts' | 'kyc' | 'payments';

/** Removes names, accounts and addresses from the screen when staff lose the right to see them. */
const FOR_STAFF = { untilDenied: true };

const isPending = ({ status }: { status: string }) => status === 'pending';

/** Whether the list may have such an item. Before it has loaded, anything is possible. */
const mayHave = <Item,>({ loaded }: Load<Item[]>, isIt: (item: Item) => boolean) =>
  loaded.kind !== 'ready' || loaded.value.some(isIt);

function Money() {
  const [tab, setTab] = useState<Tab>('payouts');
  const [asked, setAsked] = useState<NoteRequest | null>(null);
  const changes = useChanges();
  const withdrawals = useLoad('payouts', loadWithdrawals, FOR_STAFF);
  const verifications = useLoad('kyc', loadVerifications, FOR_STAFF);
  const payments = useLoad('payments', loadPayments, FOR_STAFF);
  // Renews the hidden tabs as well, so their counts don't stay behind after a decision.
  const reload = () => {
    withdrawals.reload();
    verifications.reload();
    payments.reload();
  };

  // Tells whether the subject of the note can still be decided. A withdrawal must be pending, but
  // an owner only has to be unapproved: one already rejected still counts as open, matching the
  // buttons on the owner's card. When this turns false, the sheet closes.
  const isLeft = ({ list, id }: NoteRequest['about']) =>
    list === 'payouts'
      ? mayHave(withdrawals, (payout) => payout.id === id && isPending(payout))
      : mayHave(verifications, (owner) => owner.user_id === id && owner.status !== 'approved');

  // With a count of 0, as before loading, the chip shows the bare label.
  const chip = (key: Tab, label: string, count: number) => ({
    key,
    isWhole: true,
    label: count > 0 ? t('admin.moneyTabCount', { tab: label, count }) : label,
  });
  // Counts only pending items, since these two lists can also hold decided ones.
  const waiting = (list: typeof withdrawals | typeof verifications) =>
    list.loaded.kind === 'ready' ? list.loaded.value.filter(isPending).length : 0;
  // Counts the whole list, whatever the state of each payment.
  const suspicious = payments.loaded.kind === 'ready' ? payments.loaded.value.length : 0;
  return (
    <>
      <TextColumn>
        <TabChips
          chips={[
            chip('payouts', t('admin.withdrawalRequestsMoney'), waiting(withdrawals)),
            chip('kyc', t('admin.verificationMoney'), waiting(verifications)),
            chip('payments', t('admin.paymentsOnHoldMoney'), suspicious),
          ]}
          selected={tab}
          onSelect={(key) => setTab(key as Tab)}
        />
      </TextColumn>
      {tab === 'payouts' && <Withdrawals list={withdrawals} ask={setAsked} />}
      {tab === 'kyc' && (
        <Verifications list={verifications} ask={setAsked} changes={changes} reload={reload} />
      )}
      {tab === 'payments' && <Payments list={payments} changes={changes} reload={reload} />}
      <NoteSheet
        asked={asked}
        isSettled={asked !== null && !isLeft(asked.about)}
        onClose={() => setAsked(null)}
        reload={reload}
      />
    </>
  );
}
