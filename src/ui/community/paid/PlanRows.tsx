/*
 * Draws a row with a switch for each plan and, while it is on, a price field with a note about the
 * number. The rows hold no state: edits go up through `onChange`, and the new values come back in
 * `plans`. The hint below depends on the saving that the annual plan offers.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { PlanKind } from '@/lib/records';
import { Hint, Input, NumberNote, Row, Section, Switch, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { annualSaving, PLAN_KINDS, PLAN_TEXTS, type PlanEntry, type Plans } from './plans';

/**
 * Counted in characters, including the decimal point: '12345.678' is cut to '12345.6'. The cut is
 * made when text arrives, so it applies to pasted text too.
 */
const LONGEST_PRICE = 7;

/**
 * Each edit names its plan and carries only the part that changed, either the switch or the price
 * text.
 */
interface PlanRowsProps {
  plans: Plans;
  onChange: (kind: PlanKind, change: Partial<PlanEntry>) => void;
}

/** The plans with their switches and prices. */
export function PlanRows({ plans, onChange }: PlanRowsProps) {
  const theme = useTheme();
  // Worked out from the plans being edited, so the hint follows the typing. Zero selects the
  // general hint instead of one that promises a saving.
  const saving = annualSaving(plans);
  return (
    <>
      <Section ofWords title={t('chat.paid.subscriptionPlansId')}>
        {PLAN_KINDS.map((kind) => {
          const { isOn, price } = plans[kind];
          const title = t(PLAN_TEXTS[kind].title);
          return (
            <View key={kind} style={{ backgroundColor: theme.surface }}>
              <Row
                title={title}
                sub={t(PLAN_TEXTS[kind].sub)}
                right={<Switch value={isOn} onValueChange={(on) => onChange(kind, { isOn: on })} />}
              />
              {isOn && (
                <View style={styles.price}>
                  <Txt dim={2}>$</Txt>
                  <Input
                    ltr
                    dollars
                    accessibilityLabel={`${title} ($)`}
                    value={price}
                    onChangeText={(text) => onChange(kind, { price: text.slice(0, LONGEST_PRICE) })}
                    style={styles.field}
                  />
                </View>
              )}
              {isOn && <NumberNote text={price} kind="dollars" style={styles.note} />}
            </View>
          );
        })}
      </Section>
      <Hint>
        {saving === 0
          ? t('chat.paid.pricesAreInUsDollarsToEncourageId')
          : t('chat.paid.subscribersSaveWithTheAnnualPlanComparedId', { saving })}
      </Hint>
    </>
  );
}

const styles = StyleSheet.create({
  price: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingBottom: 12,
  },
  field: { flex: 1 },
  note: { paddingHorizontal: 16, paddingBottom: 12 },
});
