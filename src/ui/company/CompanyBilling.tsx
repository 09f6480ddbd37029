/*
 * Loads a company's billing record and spreads it over the wallet, the chats and the managers. One
 * useShownChange serves all three, so they share a single running change, and its name tells each
 * part whether to show progress or just to disable its buttons. After a save the record is fetched
 * again, and the new amounts come back down as props.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { saveMonthLimit } from '@/lib/brand-api';
import { type Dollars, formatUsd } from '@/lib/currency';
import { errText } from '@/lib/error-texts';
import type { BrandBillingRecord, BrandDetailsRecord } from '@/lib/records';
import { ListAwaited, Section, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { BudgetField } from './BudgetField';
import { ChatSpending } from './ChatSpending';
import { Managers } from './Managers';
import { Note } from './Note';
import { useBilling } from './use-billing';
import { useShownChange } from './use-shown-change';

/** The company's wallet, what its groups cost, and its managers. */
export function CompanyBilling({ details }: { details: BrandDetailsRecord }) {
  const { id } = details.brand;
  // The retry button uses reload, while refresh returns a promise that useShownChange awaits, so a
  // change stays running until the new amounts have arrived.
  const { loaded, reload, refresh } = useBilling(details);
  const [running, change] = useShownChange(refresh);
  // Ends here only while there are no amounts at all. If a later load fails, the record stays
  // ready and carries the failure, which the wallet shows below its amounts.
  if (loaded.kind !== 'ready') {
    return (
      <Section title={t('brand.wallet')}>
        <View style={styles.block}>
          <ListAwaited loaded={loaded} retry={reload} />
        </View>
      </Section>
    );
  }
  // In the calls of saveMonthLimit below, null as the chat sets the limit of the company itself,
  // and a chat's id sets the limit of that chat.
  const billing = loaded.value;
  return (
    <>
      <Section title={t('brand.wallet')}>
        <CompanyWallet
          billing={billing}
          failure={loaded.failure}
          running={running}
          onLimit={(limit) => change('company', () => saveMonthLimit(id, null, limit))}
        />
      </Section>
      <Section ofWords title={t('brand.groupSpending')}>
        {billing.chats.length === 0 && <Note>{t('brand.noGroups')}</Note>}
        {billing.chats.map((chat) => (
          <ChatSpending
            key={chat.id}
            spending={chat}
            running={running}
            onLimit={(limit) => change(chat.id, () => saveMonthLimit(id, chat.id, limit))}
          />
        ))}
      </Section>
      <Managers companyId={id} billing={billing} running={running} change={change} />
    </>
  );
}

interface CompanyWalletProps {
  billing: BrandBillingRecord;
  /** The error of the last load. With one, the amounts may be out of date. */
  failure?: unknown;
  running: string | null;
  onLimit: (limit: Dollars) => void;
}

function CompanyWallet({ billing, failure, running, onLimit }: CompanyWalletProps) {
  const theme = useTheme();
  // The balance may be negative: -3 is shown in the danger colour, while exactly 0 keeps the
  // normal one.
  const { balance, month_spent: spent, month_limit: limit } = billing;
  return (
    <View style={styles.block}>
      <Txt w="bold" size={28} color={balance < 0 ? theme.danger : theme.ink}>
        {formatUsd(balance)}
      </Txt>
      <Txt dim={2}>{t('brand.monthSpent', { amount: formatUsd(spent, { precision: 4 }) })}</Txt>
      <BudgetField
        limit={limit}
        isSaving={running === 'company'}
        disabled={running !== null}
        onSave={onLimit}
      />
      {failure !== undefined && (
        <Txt color={theme.danger} accessibilityLiveRegion="polite">
          {errText(failure)}
        </Txt>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ block: { gap: 4, paddingHorizontal: 16, paddingVertical: 12 } });
