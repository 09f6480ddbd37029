/*
 * Lists a community's paid subscribers and ends the renewals of the chosen ones. The chosen ids
 * live in the parent and arrive as `selection`, while the ids to send are worked out again on each
 * render. Pressing a row changes the choice. The button asks for agreement, calls `endRenewals`,
 * then clears the choice and tells the parent through `onChanged`.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import type { PaidSubscriberRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { askFirst, Button, Hint, Row, Section, useChange, usePortions } from '../../kit';
import { endRenewals } from './paid-calls';
import { SubscriberRow } from './SubscriberRow';

/** The user's id, if their renewal can be turned off. */
const renewing = ({ user_id: id, renews }: PaidSubscriberRecord): string | null =>
  renews && id ? id : null;

interface SubscribersProps {
  chatId: string;
  subscribers: PaidSubscriberRecord[];
  /** The ids of the chosen subscribers. */
  selection: [chosen: ReadonlySet<string>, choose: (next: ReadonlySet<string>) => void];
  onChanged: () => void;
}

/** The subscribers. The owner can choose some and turn their renewal off. */
export function Subscribers({ chatId, subscribers, selection, onChanged }: SubscribersProps) {
  const [shown, more] = usePortions(subscribers);
  const [chosen, setChosen] = selection;
  const [isEnding, change] = useChange();
  // Taken from all subscribers, not just the portion shown, and without ids that no longer renew.
  // With `a` and `b` chosen and `b` no longer renewing, only `a` is counted and sent.
  const ids = subscribers.map(renewing).filter((id) => id !== null && chosen.has(id)) as string[];

  const toggle = (id: string) => {
    // A copy, since the set belongs to the parent and is read-only here.
    const next = new Set(chosen);
    // `delete` returns false if the id wasn't in the set, so one press adds it and the next
    // removes it.
    if (!next.delete(id)) next.add(id);
    setChosen(next);
  };
  const endChosen = async () => {
    const message =
      ids.length === 1
        ? t('chat.paid.theMemberStaysInTheCommunityUntilId')
        : t('chat.paid.theSelectedMembersStayInTheCommunityId', { length: ids.length });
    const isAgreed = await askFirst(t('chat.paid.turnOffRenewalId'), message, {
      text: t('chat.paid.turnOffRenewal'),
      style: 'destructive',
    });
    if (!isAgreed) return;
    await change(() => endRenewals(chatId, ids), {
      done: ({ cancelled }) => {
        // The call can succeed without ending a renewal, and then the toast says so.
        const isDone = Boolean(cancelled);
        toast(
          t(
            isDone
              ? 'chat.paid.renewalTurnedOffId'
              : 'chat.paid.noneOfTheSelectedSubscriptionsCanBeId',
          ),
        );
        setChosen(new Set());
        onChanged();
      },
    });
  };

  return (
    <>
      <Section title={t('chat.paid.subscribersId', { length: formatNumber(subscribers.length) })}>
        {subscribers.length === 0 && <Row title={t('chat.paid.noSubscribersYetId')} />}
        {shown.map((subscriber, index) => {
          // Null without a user id or a renewal, and then the row gets no `onToggle`.
          const id = renewing(subscriber);
          return (
            <SubscriberRow
              key={subscriber.user_id || index}
              subscriber={subscriber}
              isChosen={id !== null && chosen.has(id)}
              onToggle={id === null ? undefined : () => toggle(id)}
            />
          );
        })}
        {more}
      </Section>
      {subscribers.some(({ renews }) => renews) && (
        <Hint>{t('chat.paid.selectOneOrMoreMembersToTurnId')}</Hint>
      )}
      {ids.length > 0 && (
        <View style={styles.end}>
          <Button
            kind="danger"
            title={t('chat.paid.turnOffRenewalForSelected', { count: ids.length })}
            loading={isEnding}
            onPress={() => void endChosen()}
          />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({ end: { padding: 16 } });
