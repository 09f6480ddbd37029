import type { Ref } from 'react';
import { Platform, type StyleProp, StyleSheet, type TextInput, type TextStyle } from 'react-native';
import { contentFlow, t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { toast } from '@/lib/toast';
import { hasRealKeyboard } from '@/platform/keyboard';
import { DigitInput } from '../../kit';
import { useInterfaceScale, useTheme } from '../../kit/look/theme';
import { isSendingKey, type KeyPress, LONGEST_TEXT } from './rules';

export const TEXT_SIZE = 16.5;
const LINE = 24;
const PADDING = 12;
/**
 * Arabic letters and emoji reach this far below their line. Without the room, browsers let the
 * field scroll by it.
 */
const DESCENT = 1;

/** At normal text size. Larger text gets fewer lines, so that the field takes no more height. */
const MOST_LINES = 5;

/** Height of a field with this many lines. Buttons beside it have the height of one line. */
export const useFieldHeight = (lines = 1): number =>
  lines * Math.ceil(LINE * useInterfaceScale()) + 2 * PADDING;

/** Forced colors make a transparent border visible, but not a border image. */
const NO_LINE = Platform.select({
  web: { borderImage: 'linear-gradient(transparent, transparent) 1' } as TextStyle,
});

/** Aligns the field by the direction of its text, an empty one by that of the interface. */
function layOf(text: string): TextStyle {
  const writingDirection = contentFlow(text);
  return { textAlign: writingDirection === 'rtl' ? 'right' : 'left', writingDirection };
}

export interface TextFieldProps {
  ref: Ref<TextInput>;
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
  editable: boolean;
  onSubmit: () => void;
  onBlur?: () => void;
  onFocus?: () => void;
  style?: StyleProp<TextStyle>;
}

/** Grows with its text up to a few lines, then scrolls. */
export function TextField({ placeholder, onChangeText, onSubmit, style, ...rest }: TextFieldProps) {
  const theme = useTheme();
  const lines = Math.min(MOST_LINES, Math.floor(MOST_LINES / useInterfaceScale()));
  const heights = { minHeight: useFieldHeight(), maxHeight: useFieldHeight(lines) };
  const enterSends = usePrefs((prefs) => prefs.enterSends);
  const sendsByKey = Platform.OS === 'web' && (enterSends || hasRealKeyboard());
  const sendsByReturn = Platform.OS !== 'web' && enterSends;
  const change = (text: string) => {
    // A long pasted text has just been cut off.
    const isFull = text.length >= LONGEST_TEXT && rest.value.length < LONGEST_TEXT;
    if (isFull) toast(t('privateRequests.textTooLong'));
    onChangeText(text);
  };
  return (
    <DigitInput
      {...rest}
      multiline
      autoComplete="off" // or browsers keep unsent text, even after sign-out
      maxLength={LONGEST_TEXT}
      onChangeText={change}
      placeholder={placeholder}
      placeholderTextColor={theme.dark ? theme.ink2 : theme.ink3}
      accessibilityLabel={placeholder}
      submitBehavior={sendsByReturn ? 'submit' : 'newline'}
      returnKeyType={enterSends ? 'send' : 'default'}
      onSubmitEditing={sendsByReturn ? onSubmit : undefined}
      onKeyPress={(event) => {
        if (!sendsByKey || !isSendingKey(event.nativeEvent as KeyPress)) return;
        event.preventDefault();
        onSubmit();
      }}
      style={[styles.field, NO_LINE, heights, { color: theme.ink }, layOf(rest.value), style]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    minWidth: 0,
    fontSize: TEXT_SIZE,
    lineHeight: LINE,
    paddingHorizontal: 4,
    // Borders as padding: they don't scroll, so that only whole lines show.
    paddingTop: 0,
    paddingBottom: DESCENT,
    borderTopWidth: PADDING,
    borderBottomWidth: PADDING - DESCENT,
    borderColor: 'transparent',
    // No focus outline: the caret shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
