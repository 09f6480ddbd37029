/*
 * Edits the options of a poll that is being written. The rows belong to the form: typing, adding,
 * removing and marking the right answer all go up through change, and the new rows come back as
 * props. Kept here are only the text fields, for moving the focus, and the rows of the first
 * render, which tell new rows from old ones.
 */
import { useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { commaList } from '@/i18n/format';
import { AddButton, IconButton, Input, Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import {
  FEWEST_ROWS,
  LONGEST_OPTION,
  MOST_ROWS,
  type OptionRow,
  type PollForm,
  withoutRow,
  withRow,
} from './poll-form';
import { CORRECT, Tick } from './Tick';

interface OptionFieldsProps {
  form: PollForm;
  /**
   * Takes only the parts that differ. An edit to one row still passes a whole new rows array.
   */
  change: (part: Partial<PollForm>) => void;
}

/**
 * Index 0 gives "poll.option1New". The cast hides a missing key from the type checker, so raising
 * MOST_ROWS needs a text for each new place.
 */
const placeOf = (index: number): string => t(`poll.option${index + 1}New` as TextKey);

/**
 * 0, 1 and 2 have texts of their own, and larger numbers are filled in: with 2 of 12 rows used,
 * arg1 is 10.
 */
function roomText(left: number): string {
  if (left === 0) return t('poll.youveReachedTheMaximumNumberOfOptionsNew');
  if (left === 1) return t('poll.youCanAdd1MoreOptionNew');
  if (left === 2) return t('poll.youCanAdd2MoreOptionsNew');
  return t('poll.youCanAddMoreOptionsNew', { arg1: left });
}

/** The options, one line each. In a quiz one of them is marked as the right answer. */
export function OptionFields({ form, change }: OptionFieldsProps) {
  const theme = useTheme();
  const { rows, quiz } = form;
  const left = MOST_ROWS - rows.length;
  // Keyed by row id and not by place, since places shift when a row above is removed.
  const fields = useRef(new Map<number, TextInput>());
  /** The initial rows. Rows added later get the focus. */
  const [first] = useState(rows);

  // The id as key lets a field keep its focus and state when another row goes.
  const row = ({ id, text }: OptionRow, index: number) => (
    <View key={id} style={styles.row}>
      {quiz && (
        <Press
          accessibilityRole="radio"
          accessibilityState={{ checked: id === form.correct }}
          accessibilityLabel={commaList([
            t('Poll.correctAnswerPoll'),
            text.trim() || placeOf(index),
          ])}
          onPress={() => change({ correct: id })}
          style={styles.button}
        >
          <Tick isOn={id === form.correct} color={CORRECT} ring={theme.ink2} />
        </Press>
      )}
      <Input
        ref={(field) => {
          // React passes null when the field goes away, which drops its entry. The return key
          // looks up the next row here; the last row has none and falls back to its own id, so the
          // focus stays.
          if (field) fields.current.set(id, field);
          else fields.current.delete(id);
        }}
        autoFocus={!first.some((one) => one.id === id)}
        maxLength={LONGEST_OPTION}
        placeholder={placeOf(index)}
        value={text}
        onChangeText={(next) =>
          change({ rows: rows.map((one) => (one.id === id ? { id, text: next } : one)) })
        }
        submitBehavior="submit"
        returnKeyType="next"
        onSubmitEditing={() => fields.current.get(rows[index + 1]?.id ?? id)?.focus()}
        style={styles.field}
      />
      {rows.length > FEWEST_ROWS && (
        <IconButton
          icon="close"
          label={commaList([t('EmojiGifPanel.removeEmojigifpanel'), placeOf(index)])}
          size={18}
          color={theme.ink2}
          onPress={() => change(withoutRow(form, id))}
        />
      )}
    </View>
  );

  return (
    <>
      {rows.map(row)}
      {left > 0 && (
        <AddButton title={t('poll.addAnOptionNew')} onPress={() => change(withRow(form))} />
      )}
      <Txt size={12.5} dim={2}>
        {roomText(left)}
      </Txt>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  field: { flex: 1, minWidth: 0 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
