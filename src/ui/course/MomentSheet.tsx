/*
 * Lets the user type a time within a lesson and an optional message before sharing it. The caller
 * holds the moment, and each edit sends back a changed copy through onChange, so the sheet has
 * nothing to reset. Null closes it, which also discards what was typed.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button, Input, LeftToRight, Sheet, Txt } from '../kit';
import type { Moment } from './outline';

/**
 * Removes what isn't a digit before cutting, so a pasted "1:23" with at most 2 becomes "12", not
 * "1". An emptied field gives ''.
 */
const digits = (typed: string, most: number) => typed.replace(/\D/g, '').slice(0, most);

interface MomentSheetProps {
  /** Null while the sheet is closed. */
  moment: Moment | null;
  /**
   * Gets the whole moment on each edit, or null when the sheet is closed.
   */
  onChange: (moment: Moment | null) => void;
  /**
   * Gets the minutes, seconds and text still as typed. The caller converts and trims them, and
   * also closes the sheet.
   */
  onSend: (moment: Moment) => void;
}

/** Asks for a moment of a lesson and a text, to share in the community. */
export const MomentSheet = ({ moment, onChange, onSend }: MomentSheetProps) => (
  <Sheet
    open={moment !== null}
    onClose={() => onChange(null)}
    keyboardAware
    accessibilityLabel={t('course.atWhatTimeId')}
    footer={moment && <Button title={t('course.sendToChatId')} onPress={() => onSend(moment)} />}
  >
    {moment && (
      <View style={styles.form}>
        <Txt w="bold" size={17} textFlow="content">
          {moment.lesson.title}
        </Txt>
        <Txt dim={2}>{t('course.atWhatTimeId')}</Txt>
        <LeftToRight style={styles.time}>
          <Input
            ltr
            accessibilityLabel={t('course.minutes')}
            value={moment.minutes}
            onChangeText={(typed) => onChange({ ...moment, minutes: digits(typed, 3) })}
            keyboardType="number-pad"
            selectTextOnFocus
            style={styles.number}
          />
          <Txt w="bold" size={20}>
            :
          </Txt>
          <Input
            ltr
            accessibilityLabel={t('course.seconds')}
            value={moment.seconds}
            onChangeText={(typed) => onChange({ ...moment, seconds: digits(typed, 2) })}
            keyboardType="number-pad"
            selectTextOnFocus
            style={styles.number}
          />
        </LeftToRight>
        <Input
          value={moment.text}
          onChangeText={(text) => onChange({ ...moment, text })}
          placeholder={t('course.messageWithTheLinkOptionalId')}
          maxLength={500}
          multiline
        />
      </View>
    )}
  </Sheet>
);

/**
 * The time's row is laid out inside LeftToRight, so minutes stay before seconds in right-to-left
 * languages too.
 */
const styles = StyleSheet.create({
  form: { paddingHorizontal: 16, paddingBottom: 12, gap: 12 },
  time: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  number: { width: 84, textAlign: 'center' },
});
