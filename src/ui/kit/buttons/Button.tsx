/*
 * Draws a filled or bare button with a title, and optionally an icon, on top of Press. The kind
 * picks a pair of colours, fill and ink, from the theme. While loading, the same content stays in
 * place but turns transparent, a spinner lies over it and Press is disabled. Whatever isn't used
 * here, such as onPress or testID, is handed on to Press.
 */
import { ActivityIndicator, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { direction } from '@/i18n';
import { labelled } from '@/i18n/format';
import { underWhite } from '../look/fills';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { radius, type Theme, useTheme } from '../look/theme';
import { Txt } from '../text/Txt';
import { Press, type PressProps } from './Press';

export type ButtonKind = 'primary' | 'secondary' | 'danger' | 'ghost';

export interface ButtonProps {
  title: string;
  /**
   * What it acts on. Screen readers say it after the title, to tell the same buttons of a list
   * apart.
   */
  about?: string;
  onPress?: PressProps['onPress'];
  kind?: ButtonKind;
  /** Shows a spinner and ignores presses. */
  loading?: boolean;
  disabled?: boolean;
  icon?: IconName;
  style?: StyleProp<ViewStyle>;
  /**
   * At least 38 high. The hitSlop of 3 on each side brings the area that takes touches to 38 + 3 +
   * 3 = 44.
   */
  small?: boolean;
  singleLine?: boolean;
  /**
   * Replaces the title and `about` together. Even an empty string does, since only null and
   * undefined fall back.
   */
  accessibilityLabel?: string;
  accessibilityHint?: string;
  testID?: string;
}

/**
 * There is no default case: under strict checks, TypeScript then reports a new kind that has no
 * colours yet.
 */
const colours = (theme: Theme, kind: ButtonKind): [fill: string, ink: string] => {
  switch (kind) {
    case 'primary':
      return [underWhite(theme, theme.accent), theme.accentInk];
    case 'secondary':
      return [theme.surface2, theme.ink];
    case 'danger':
      return [underWhite(theme, theme.danger), '#fff'];
    case 'ghost':
      return ['transparent', theme.accent];
  }
};

export function Button({
  title,
  about,
  kind = 'primary',
  loading,
  disabled,
  icon,
  style,
  small,
  singleLine,
  accessibilityLabel,
  ...rest
}: ButtonProps) {
  const theme = useTheme();
  const [fill, ink] = colours(theme, kind);
  const isBusy = !!loading;
  // The spinner is drawn in `ink`, not in this colour, or it would vanish along with the title.
  const shown = isBusy ? 'transparent' : ink; // transparent, so that the button keeps its width
  // The rest is spread first, so the label, the busy state and `disabled` worked out here have the
  // last word.
  return (
    <Press
      {...rest}
      accessibilityLabel={accessibilityLabel ?? (about ? labelled(title, about) : title)}
      accessibilityState={{ busy: isBusy }}
      disabled={isBusy || !!disabled}
      hitSlop={small ? 3 : undefined}
      style={[
        styles.button,
        small && styles.small,
        { backgroundColor: fill },
        kind === 'secondary' && { ...styles.edge, borderColor: theme.line },
        style,
      ]}
    >
      {icon && <Icon name={icon} size={small ? 18 : 20} color={shown} />}
      <Txt
        w="bold"
        size={small ? 14 : 16}
        color={shown}
        center
        numberOfLines={singleLine ? 1 : undefined}
        style={styles.title}
      >
        {title}
      </Txt>
      {isBusy && <ActivityIndicator color={ink} size="small" style={StyleSheet.absoluteFill} />}
    </Press>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 52,
    maxWidth: '100%',
    borderRadius: radius.m,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 18,
    paddingVertical: 8,
  },
  small: { minHeight: 38, paddingHorizontal: 14, paddingVertical: 6 },
  edge: { borderWidth: StyleSheet.hairlineWidth },
  title: { flexShrink: 1, writingDirection: direction }, // also if a foreign name comes first
});
