/*
 * Lays out an optional sign, a title with an optional second line, and a switch in one row. It
 * keeps no state: the caller gets each toggle through `onChange` and must pass the new value back
 * as `isOn`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Switch, Txt } from '..';
import { useTheme } from '../look/theme';

interface SwitchLineProps {
  /** Before the title. */
  sign?: ReactNode;
  title: string;
  /**
   * Only undefined leaves this line out.
   */
  sub?: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
}

/**
 * A switch in a form that is saved later. Unlike in a `Row`, only a tap on the switch toggles it.
 */
export function SwitchLine({ sign, title, sub, isOn, onChange }: SwitchLineProps) {
  const theme = useTheme();
  // The sign and the texts are hidden from screen readers because the switch carries the title as
  // its label and `sub` as its hint. Otherwise they would be read twice.
  return (
    <View style={[styles.line, { backgroundColor: theme.surface }]}>
      {sign !== undefined && (
        <View aria-hidden style={styles.sign}>
          {sign}
        </View>
      )}
      <View aria-hidden style={styles.texts}>
        <Txt size={16}>{title}</Txt>
        {sub !== undefined && (
          <Txt size={13} dim={3}>
            {sub}
          </Txt>
        )}
      </View>
      <Switch
        accessibilityLabel={title}
        accessibilityHint={sub}
        value={isOn}
        onValueChange={onChange}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  sign: { width: 32, alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
});
