/*
 * Turns typed text into a monthly limit and hands it to the caller once it reads as a valid,
 * different amount. The text lives in local state, and readMonthLimit derives next from it on each
 * render. Saving changes nothing in here: the field waits until the parent passes the new limit.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { type Dollars, toCents, usdToType } from '@/lib/currency';
import { Button, Input, NumberNote, Txt } from '../kit';
import { readMonthLimit } from './month-limit';

interface BudgetFieldProps {
  /** Whose limit it is, if there are several fields. */
  of?: string;
  limit: Dollars;
  isSaving: boolean;
  disabled: boolean;
  onSave: (limit: Dollars) => void;
}

/** The field for a monthly limit. */
export function BudgetField({ of, limit, isSaving, disabled, onSave }: BudgetFieldProps) {
  const [text, setText] = useState(() => usdToType(toCents(limit)));
  const [shown, setShown] = useState(limit);
  // Runs during render, so the old text is not painted next to a new limit. Without updating shown
  // too, this branch would repeat on each render without end.
  if (limit !== shown) {
    // The limit has been changed.
    setShown(limit);
    setText(usdToType(toCents(limit)));
  }
  // Null keeps the button disabled: with a limit of 50, typing 50 gives null and typing 60 gives
  // 60. An amount above 100,000 also gives null.
  const next = readMonthLimit(text, limit);
  const label = t('brand.monthLimit');
  const save = t('academy.manage.saveId');
  return (
    <View style={styles.field}>
      <Txt aria-hidden size={13} dim={2}>
        {label}
      </Txt>
      <View style={styles.row}>
        <Input
          ltr
          dollars
          editable={!isSaving}
          accessibilityLabel={commaList([label, of])}
          value={text}
          onChangeText={setText}
          style={styles.amount}
        />
        <Button
          small
          title={save}
          accessibilityLabel={commaList([save, of])}
          disabled={disabled || next === null}
          loading={isSaving}
          onPress={() => next !== null && onSave(next)}
        />
      </View>
      <NumberNote text={text} kind="dollars" />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 4, marginTop: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  amount: { flex: 1, minWidth: 0 },
});
