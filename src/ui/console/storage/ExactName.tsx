import { Platform, StyleSheet, Text, TextInput, type TextStyle } from 'react-native';
import { contentFlow, direction, inputAlignment } from '@/i18n';
import { isLatinText } from '@/i18n/text';
import { fieldEdge } from '../../kit';
import { fonts, latinFonts } from '../../kit/look/fonts';
import { radius, useInterfaceScale, useTheme } from '../../kit/look/theme';

const SIZE = 16;

const lettersOf = (text: string) => (isLatinText(text) ? latinFonts : fonts);

/** A name with exactly its own characters. Other texts of the app change digits to 0 to 9. */
export function ExactName({ children }: { children: string }) {
  const theme = useTheme();
  const fontSize = 18 * useInterfaceScale();
  return (
    <Text
      selectable
      allowFontScaling={false}
      accessibilityRole="header"
      aria-level={2}
      style={{
        color: theme.ink,
        fontFamily: lettersOf(children).bold,
        fontSize,
        textAlign: 'left', // phones mirror it, to where reading begins
        writingDirection: contentFlow(children),
      }}
    >
      {children}
    </Text>
  );
}

interface ExactNameFieldProps {
  label: string;
  value: string;
  editable: boolean;
  onChangeText: (text: string) => void;
}

/** A field that doesn't change the typed name. */
export function ExactNameField(props: ExactNameFieldProps) {
  const { label, ...rest } = props;
  const theme = useTheme();
  const scale = useInterfaceScale();
  return (
    <TextInput
      {...rest}
      accessibilityLabel={label}
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      spellCheck={false}
      allowFontScaling={false}
      style={[
        styles.field,
        {
          minHeight: 32 + 24 * scale,
          fontFamily: lettersOf(rest.value).regular,
          fontSize: SIZE * scale,
          color: theme.ink,
          borderColor: fieldEdge(theme),
          backgroundColor: theme.bg,
        },
        Platform.OS === 'web' && ({ outlineColor: theme.accent } as TextStyle),
      ]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    borderWidth: 1,
    borderRadius: radius.m,
    paddingHorizontal: 14,
    paddingVertical: 10,
    textAlign: inputAlignment,
    writingDirection: direction,
  },
});
