/*
 * Edits one payout method: its name, whether it is on, and its two fees. The card keeps no state;
 * each edit goes up through onChange as a part with just the changed field, and the new value
 * comes back through method.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { Input, NumberNote, Switch, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import type { PricingForm } from './form';

/**
 * Taken from the form and not from the price list, so both fees are texts as typed, and an
 * unfinished entry such as "1." isn't turned into a number between two key presses.
 */
type Method = PricingForm['methods'][number];

interface MethodCardProps {
  method: Method;
  isDisabled: boolean;
  onChange: (part: Partial<Method>) => void;
}

/** A payout method for owners, with its fees. */
export function MethodCard({ method, isDisabled, onChange }: MethodCardProps) {
  const theme = useTheme();
  const { name, enabled } = method;
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <View style={styles.head}>
        <Input
          accessibilityLabel={t('admin.withdrawalMethodsPricing')}
          maxLength={80}
          editable={!isDisabled}
          value={name}
          onChangeText={(text) => onChange({ name: text })}
          style={styles.name}
        />
        <Switch
          accessibilityLabel={name}
          disabled={isDisabled}
          value={enabled}
          onValueChange={(isOn) => onChange({ enabled: isOn })}
        />
      </View>
      <View style={styles.fees}>
        <Fee
          label={t('admin.flatFeePricing')}
          of={name}
          value={method.fixed}
          isDisabled={isDisabled}
          onChange={(fixed) => onChange({ fixed })}
        />
        <Fee
          label={t('admin.percentagePricing')}
          of={name}
          value={method.percent}
          isDisabled={isDisabled}
          onChange={(percent) => onChange({ percent })}
        />
      </View>
    </View>
  );
}

interface FeeProps {
  label: string;
  /**
   * The name of the method. The fee fields have the same labels on every card, so a screen reader
   * needs it to tell them apart.
   */
  of: string;
  value: string;
  isDisabled: boolean;
  onChange: (text: string) => void;
}

/**
 * The visible label is hidden from screen readers, because the label of the input already contains
 * it.
 */
const Fee = ({ label, of, value, isDisabled, onChange }: FeeProps) => (
  <View style={styles.fee}>
    <Txt size={13} dim={2} aria-hidden>
      {label}
    </Txt>
    <Input
      ltr
      keyboardType="decimal-pad"
      accessibilityLabel={commaList([of, label])}
      editable={!isDisabled}
      value={value}
      onChangeText={onChange}
    />
    <NumberNote text={value} kind="exact" />
  </View>
);

/**
 * Two fees need 120 + 12 + 120 = 252 of width to stand side by side; in less they wrap.
 */
const styles = StyleSheet.create({
  card: { borderRadius: radius.l, padding: 14, gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, minWidth: 0 },
  fees: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  fee: { flexGrow: 1, flexBasis: 120, gap: 4 },
});
