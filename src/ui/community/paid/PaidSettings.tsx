/*
 * Lets the owner set up paid membership and follow its results. The page first checks that
 * payments are switched on and that the chat may sell membership, then loads settings and
 * subscribers in one go. The loaded plan feeds the editable form of `usePlans`, which gets `show`
 * to put its result back into the loaded data. The link, the figures and the subscribers appear
 * only while the saved plan is enabled.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { cents, formatCents } from '@/lib/currency';
import { useFeature } from '@/lib/features';
import { router } from '@/lib/navigation';
import type { ChatRecord, EarningsBalance, PaidSettingsRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { CommunityPage } from '../../common/CommunityPage';
import { FeatureOff } from '../../common/FeatureOff';
import {
  askFirst,
  Button,
  Hint,
  Row,
  SafeKeyboardScrollView,
  Section,
  ScreenAwaited,
  useLoad,
} from '../../kit';
import { loadPaid } from './paid-calls';
import { PlanRows } from './PlanRows';
import { Subscribers } from './Subscribers';
import { SubscriptionLink } from './SubscriptionLink';
import { usePlans } from './use-plans';

/** Paid membership, for the owner: plans and prices, the link, earnings and subscribers. */
export function PaidSettings({ id }: { id: string }) {
  // Undefined while the chat isn't in the store, so the page can be drawn without a subtitle.
  const subtitle = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  const title = t('chat.info.paidSubscriptionId');
  // The store hook must stay above this return: React needs the same hooks in the same order,
  // whether payments are on or off.
  if (!useFeature('payments')) return <FeatureOff title={title} />;
  // The key on `Membership` gives each chat a fresh state, so that neither selected subscribers
  // nor edited prices carry over to another chat.
  return (
    <CommunityPage
      id={id}
      title={title}
      subtitle={subtitle}
      may={({ canSellMembership }) => canSellMembership}
    >
      {(chat) => <Membership key={id} chat={chat} />}
    </CommunityPage>
  );
}

function Membership({ chat }: { chat: ChatRecord }) {
  const { loaded, reload, show } = useLoad(chat.id, () => loadPaid(chat.id), { untilFailed: true });
  // Null until the data is there. `usePlans` is a hook and has to run before the early return
  // below, so it must cope with a missing plan.
  const plan = loaded.kind === 'ready' ? loaded.value.settings.plan : null;
  const form = usePlans(chat.id, plan, show);
  // Held here and passed down as a pair of value and setter, so that a selection survives when
  // `Subscribers` is unmounted, for instance while a reload shows the waiting screen.
  const selection = useState<ReadonlySet<string>>(new Set());
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const { settings, subscribers } = loaded.value;
  return (
    <SafeKeyboardScrollView>
      {settings.configured === false && (
        <Hint>{t('chat.paid.paidSubscriptionsAreUnavailableForNowId')}</Hint>
      )}
      <PlansForm settings={settings} form={form} />
      {settings.plan?.enabled && (
        <>
          <SubscriptionLink url={settings.share_url} chatTitle={chatTitle(chat)} />
          <Figures settings={settings} />
          <Subscribers
            chatId={chat.id}
            subscribers={subscribers}
            selection={selection}
            onChanged={reload}
          />
        </>
      )}
    </SafeKeyboardScrollView>
  );
}

interface PlansFormProps {
  settings: PaidSettingsRecord;
  form: ReturnType<typeof usePlans>;
}

function PlansForm({ settings, form }: PlansFormProps) {
  const { plans, edit, isSaving, save } = form;
  // Follows the saved settings, not the switches being edited. A missing plan counts as off, and
  // the main button then offers to turn subscriptions on.
  const isOn = settings.plan?.enabled === true;
  // Only turning off asks first. Saving and turning on are the same call, `save(true)`.
  const turnOff = async () => {
    const isAgreed = await askFirst(
      t('chat.paid.turnOffPaidSubscriptions'),
      t('chat.paid.theSubscriptionPageWillCloseCurrentSubscribersId'),
      { text: t('chat.paid.turnOffPaidSubscriptionsId'), style: 'destructive' },
    );
    if (isAgreed) save(false);
  };
  return (
    <>
      <PlanRows plans={plans} onChange={edit} />
      <Hint>{t('chat.paid.subscriptionFee', { percent: settings.fee_percent })}</Hint>
      <View style={styles.buttons}>
        <Button
          title={t(isOn ? 'chat.paid.savePlansId' : 'chat.paid.turnOnPaidSubscriptionsId')}
          loading={isSaving}
          onPress={() => save(true)}
        />
        {isOn && (
          <Button
            kind="ghost"
            title={t('chat.paid.turnOffPaidSubscriptionsId')}
            disabled={isSaving}
            onPress={() => void turnOff()}
          />
        )}
      </View>
    </>
  );
}

/**
 * A negative available amount is shown as zero, and flagged money counts as pending. With 500
 * cents below zero available, 1200 pending and 300 flagged, the line shows 0 and 1500 cents,
 * formatted as currency.
 */
const balanceText = ({ available, pending, flagged }: EarningsBalance): string =>
  t('chat.paid.availablePendingId', {
    arg1: formatCents(cents(Math.max(0, available))),
    arg2: formatCents(cents(pending + (flagged ?? 0))),
  });

const Figures = ({ settings: { stats, balance } }: { settings: PaidSettingsRecord }) => (
  <>
    <Section title={t('chat.paid.last30DaysId')}>
      <Row title={t('chat.paid.activeSubscribersId')} value={formatNumber(stats.subscribers)} />
      <Row title={t('chat.paid.grossPaymentsId')} value={formatCents(stats.gross_30d)} />
      <Row title={t('chat.paid.yourNetEarningsId')} value={formatCents(stats.net_30d)} />
    </Section>
    <Section>
      <Row
        icon="chart"
        title={t('settings.myEarningsAndWithdrawalsSettings')}
        sub={balanceText(balance)}
        onPress={() => router.push('/earnings')}
      />
    </Section>
  </>
);

const styles = StyleSheet.create({ buttons: { gap: 8, padding: 16 } });
