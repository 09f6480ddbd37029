import { StyleSheet } from 'react-native';
import { useTheme } from '../theme';
import { underWhite } from './fills';
import { Press } from './Press';
import { Txt } from './Txt';

interface ChipProps {
  children: string;
  /** A second line. */
  sub?: string;
  /** For one of several to choose from; a chip without it does something at once. */
  isOn?: boolean;
  onPress: () => void;
}

/** Chips to choose from stand in a row with the role "radiogroup". */
export function Chip({ children, sub, isOn, onPress }: ChipProps) {
  const theme = useTheme();
  const ink = isOn ? theme.accentInk : theme.ink;
  const fill = underWhite(theme, theme.accent);
  const isChoice = isOn !== undefined;
  return (
    <Press
      accessibilityRole={isChoice ? 'radio' : 'button'}
      accessibilityState={isChoice ? { checked: isOn } : undefined}
      haptic={!isChoice}
      onPress={onPress}
      style={[
        styles.chip,
        isOn
          ? { backgroundColor: fill, borderColor: fill }
          : { backgroundColor: theme.surface, borderColor: theme.line },
      ]}
    >
      <Txt w="bold" size={14} color={ink} center>
        {children}
      </Txt>
      {sub !== undefined && (
        <Txt size={12.5} color={ink} center>
          {sub}
        </Txt>
      )}
    </Press>
  );
}

const styles = StyleSheet.create({
  chip: {
    minHeight: 44,
    minWidth: 56,
    justifyContent: 'center',
    borderRadius: 14,
    borderWidth: 1,
    paddingHorizontal: 12,
    paddingVertical: 6,
  },
});
