/*
 * Shows a code as a row of boxes with a transparent input stretched over them. What is typed goes
 * to `form.type` and comes back as `form.digits`, which both the input and the boxes read, so the
 * two can't disagree. Screen readers meet just the input, as the boxes are hidden from them. While
 * any work runs the input is locked and no box is marked as next.
 */
import { Platform, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { t } from '@/i18n';
import { CODE_LENGTH } from '@/lib/email-code';
import { DigitInput, fieldEdge, LeftToRight, Txt } from '../kit';
import { type Theme, useTheme } from '../kit/look/theme';
import type { EmailCode } from './use-email-code';
import { useFocusedField } from './use-focused-field';
import type { ShakeStyle } from './use-shake';

/**
 * The indexes of the boxes, which also serve as their keys: a length of 4 would give 0, 1, 2, 3.
 */
const PLACES = Array.from({ length: CODE_LENGTH }, (_, place) => place);

interface CodeFieldProps {
  form: EmailCode;
  style: ShakeStyle;
}

/** One box for each digit. The input is an invisible field above, which accepts a pasted text. */
export function CodeField({ form, style }: CodeFieldProps) {
  const theme = useTheme();
  const { work, digits, error } = form;
  const field = useFocusedField(work !== null);

  return (
    <Animated.View style={style}>
      <LeftToRight style={styles.boxes}>
        {PLACES.map((place) => (
          <View
            key={place}
            aria-hidden
            accessibilityElementsHidden
            importantForAccessibility="no-hide-descendants"
            style={[
              styles.box,
              { backgroundColor: theme.surface },
              edge(theme, place === digits.length && work === null, error !== ''),
            ]}
          >
            <Txt w="bold" size={24} center style={styles.digit}>
              {digits[place] ?? ''}
            </Txt>
          </View>
        ))}
      </LeftToRight>
      <DigitInput
        ref={field}
        value={digits}
        onChangeText={form.type}
        onSubmitEditing={form.verify}
        blurOnSubmit={false}
        editable={work === null}
        accessibilityLabel={t('emailAccounts.codeLabel')}
        aria-disabled={work !== null}
        aria-busy={work === 'verify'}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        autoCorrect={false}
        spellCheck={false}
        caretHidden
        selectionColor="transparent"
        style={styles.field}
      />
    </Animated.View>
  );
}

/**
 * The next box wins over the error: after a refusal with no digits left, the first box has the
 * thick accent edge and the others the danger colour. With three digits entered, place 3 is next.
 * Once all are in, `digits.length` matches no place, so no box is marked.
 */
const edge = (theme: Theme, isNext: boolean, isWrong: boolean): ViewStyle => ({
  borderWidth: isNext ? 2 : 1,
  borderColor: isNext ? theme.accent : isWrong ? theme.danger : fieldEdge(theme),
});

/** No outline: the next digit's box shows the focus. */
const unframed = Platform.select({ web: { outlineStyle: 'none' } as object as TextStyle });

/**
 * The field covers the boxes because it is absolute and comes after them in the tree, and
 * `pointerEvents: 'none'` keeps the boxes out of the way of taps. Outside the web `unframed` is
 * undefined, and spreading that adds nothing.
 */
const styles = StyleSheet.create({
  boxes: { flexDirection: 'row', gap: 6, pointerEvents: 'none' },
  box: {
    flex: 1,
    minHeight: 58,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  digit: { fontVariant: ['tabular-nums'] },
  field: {
    ...StyleSheet.absoluteFill,
    color: 'transparent',
    backgroundColor: 'transparent',
    ...unframed,
  },
});
