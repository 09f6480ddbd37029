/*
 * Renders one spending record as text, with the status picking both a label and its colour. It
 * keeps no state, so new figures appear only when the parent passes a new record. A new limit
 * travels the other way, from BudgetField straight to onLimit.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { type Dollars, formatUsd } from '@/lib/currency';
import { gbLabel } from '@/lib/pricing';
import type { BrandChatSpendRecord } from '@/lib/records';
import { Txt } from '../kit';
import { type Theme, useTheme } from '../kit/look/theme';
import { BudgetField } from './BudgetField';

/**
 * Bytes in 1024 × 1024 × 1024, so 1,610,612,736 used bytes reach gbLabel as 1.5.
 */
const GB = 1_073_741_824;

/** Shows parts of a cent, which matter here. */
const exact = (amount: Dollars): string => formatUsd(amount, { precision: 4 });

function stateOf(status: string, theme: Theme): [text: string, colour: string] {
  switch (status) {
    case 'normal':
      return [t('brand.statusNormal'), theme.accent];
    case 'near_limit':
      return [t('brand.statusNear'), theme.warn];
    case 'stopped':
      return [t('brand.statusStopped'), theme.danger];
    default:
      // A status without a case is shown as it came, untranslated and in the accent colour, so the
      // line is not lost.
      return [status, theme.accent];
  }
}

interface ChatSpendingProps {
  spending: BrandChatSpendRecord;
  /** The name of the change that is being saved. */
  running: string | null;
  /**
   * Gets an amount that BudgetField has already checked, so it is neither null nor equal to the
   * current limit.
   */
  onLimit: (limit: Dollars) => void;
}

/** What one group or channel has cost this month, and its limit. */
export function ChatSpending({ spending, running, onLimit }: ChatSpendingProps) {
  const theme = useTheme();
  // The id is compared with running: a match shows the progress in this block, while another name
  // only disables its button.
  const { id, title, ai, storage, other, month_limit: limit } = spending;
  const [state, colour] = stateOf(spending.status, theme);
  return (
    <View style={styles.block}>
      <Txt w="bold" size={16} accessibilityRole="header" aria-level={3}>
        {title}
      </Txt>
      <Txt w="bold" size={14} color={colour}>
        {state}
      </Txt>
      <Txt size={14} dim={2}>
        {t('brand.spendingBreakdown', { ai: exact(ai), storage: exact(storage) })}
      </Txt>
      {other > 0 && (
        <Txt size={14} dim={2}>
          {t('brand.otherSpending', { amount: exact(other) })}
        </Txt>
      )}
      <Txt size={14} dim={2}>
        {t('brand.storageUsed', {
          used: gbLabel(spending.used_bytes / GB),
          free: gbLabel(spending.free_bytes / GB),
        })}
      </Txt>
      <BudgetField
        of={title}
        limit={limit}
        isSaving={running === id}
        disabled={running !== null}
        onSave={onLimit}
      />
    </View>
  );
}

const styles = StyleSheet.create({ block: { gap: 4, paddingHorizontal: 16, paddingVertical: 12 } });
