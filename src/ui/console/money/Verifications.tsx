/*
 * Shows owners with their verification status and payout details, and lets staff approve, reject
 * or set how withdrawals are treated. Approval and trust run at once through the shared `changes`,
 * each under its own key, so one can run while the other does. Rejection takes another path: it
 * hands a request to `ask`, and the parent's sheet collects the note and sends it. The outcomes
 * reload the parent's lists.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { PayoutTrust, StaffKycRecord } from '@/lib/records';
import { Button, ChipChoice, type Load, Pill, Txt, type useChanges } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import { ConsoleList } from '../ConsoleList';
import { decided } from '../decided';
import { trustOf, trustOwner, rejectOwner, verifyOwner } from './decisions';
import type { NoteRequest } from './NoteSheet';
import { OwnerName, ownerName } from './OwnerName';
import { moneyStatus } from './statuses';

interface VerificationsProps {
  list: Load<StaffKycRecord[]>;
  /**
   * Opens the note sheet and sends nothing yet; `send` in the request runs once staff confirm
   * there.
   */
  ask: (request: NoteRequest) => void;
  changes: ReturnType<typeof useChanges>;
  reload: () => void;
}

export function Verifications({ list, ask, changes, reload }: VerificationsProps) {
  const [changing, change] = changes;
  return (
    <ConsoleList
      list={list}
      keyOf={({ user_id: id }) => id}
      none={{ icon: 'chart', title: t('admin.noVerificationRequestsMoney') }}
      state={changing}
    >
      {(owner) => {
        // The bare id is the key for approval and `trustOf(id)` the one for the trust level.
        // Sharing one key would make the approval button show progress while a trust level is
        // saved.
        const { user_id: id } = owner;
        return (
          <Verification
            owner={owner}
            isVerifying={changing.has(id)}
            savedTrust={changing.get(trustOf(id))}
            onVerify={() =>
              void change(
                id,
                () => verifyOwner(id),
                decided(t('admin.verificationApprovedMoney'), reload),
              )
            }
            onTurnDown={() =>
              ask({
                key: `kyc ${id}`,
                about: { list: 'kyc', id },
                title: t('admin.reasonForRejectingVerificationMoney'),
                // The note arrives trimmed and may be empty, as the sheet doesn't demand one.
                send: (note) => rejectOwner(id, note),
              })
            }
            onTrust={(trust) =>
              void change(
                { of: trustOf(id), to: trust },
                () => trustOwner(id, trust),
                decided(t('admin.savedMoney'), reload),
              )
            }
          />
        );
      }}
    </ConsoleList>
  );
}

interface VerificationProps {
  owner: StaffKycRecord;
  /**
   * Covers approval only. A rejection shows its progress in the sheet, not on the card.
   */
  isVerifying: boolean;
  /** The level that is being saved or waits for that. */
  savedTrust: string | undefined;
  onVerify: () => void;
  onTurnDown: () => void;
  onTrust: (trust: PayoutTrust) => void;
}

function Verification({
  owner,
  isVerifying,
  savedTrust,
  onVerify,
  onTurnDown,
  onTrust,
}: VerificationProps) {
  const theme = useTheme();
  // An owner without a stored level counts as 'auto'. The status decides only about the approve
  // and reject buttons: they stay for a rejected owner, who can still be approved, and go once the
  // owner is approved, while the trust choice is there for everyone.
  const { full_name: fullName, status, payout_trust: trust = 'auto' } = owner;
  // Tells the buttons of different cards apart, through `about` and the label of the choice. It
  // can differ from the full name in the heading, which comes from the verification itself.
  const name = ownerName(owner);
  return (
    <ConsoleCard
      actions={
        <>
          {status !== 'approved' && (
            <>
              <Button
                small
                title={t('admin.approveVerificationMoney')}
                about={name}
                loading={isVerifying}
                onPress={onVerify}
              />
              <Button
                small
                kind="ghost"
                title={t('admin.rejectMoney')}
                about={name}
                onPress={onTurnDown}
              />
            </>
          )}
          <View style={styles.trust}>
            <Txt size={14} dim={2}>
              {t('admin.withdrawalsMoney')}
            </Txt>
            <ChipChoice
              actsAtOnce
              label={`${t('admin.withdrawalsMoney')} ${name}`}
              options={[
                ['auto', t('admin.automaticMoney')],
                ['trusted', t('admin.trustedMoney')],
                ['blocked', t('admin.blockedMoney')],
              ]}
              value={trust}
              warning="blocked"
              saving={savedTrust}
              onChange={(level) => {
                // Compares with the level being saved, or else with the stored one. If 'auto' is
                // stored and 'blocked' is being saved, pressing 'blocked' again does nothing, but
                // pressing 'auto' is sent, so staff can go back before the first change has
                // finished.
                if (level !== (savedTrust ?? trust)) onTrust(level);
              }}
            />
          </View>
        </>
      }
    >
      <View style={styles.head}>
        <Txt w="bold" size={16} style={styles.name}>
          {fullName}
        </Txt>
        <Pill text={moneyStatus(status)} />
      </View>
      <OwnerName lead={owner.country} owner={owner} />
      {!!owner.email && (
        <Txt size={14} dim={2}>
          {owner.email}
        </Txt>
      )}
      {!!owner.payout_method && (
        <View style={[styles.method, { backgroundColor: theme.surface2 }]}>
          <Txt selectable size={14} textFlow="content">
            {owner.payout_method}
          </Txt>
        </View>
      )}
    </ConsoleCard>
  );
}

/**
 * The name takes the free width and may shrink below its text's length, which keeps the status
 * pill inside the row.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  name: { flex: 1, minWidth: 0 },
  method: { borderRadius: radius.s, padding: 12 },
  trust: { gap: 8 },
});
