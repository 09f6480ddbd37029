/*
 * Draws an icon and a title side by side as one pressable row without a fill of its own. The press
 * itself, its role and its feedback come from Press.
 */
import { StyleSheet } from 'react-native';
import { Icon } from '../look/Icon';
import { legible } from '../look/legible';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';
import { Press } from './Press';

/** Adds a line to a form. Some titles begin with "+ ", which the icon replaces. */
export function AddButton({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  // The row is see-through, so the accent is fitted to the page's background. Icon and title share
  // the result.
  const ink = legible(theme.accent, theme.bg);
  return (
    <Press onPress={onPress} style={styles.button}>
      <Icon name="plus" size={20} color={ink} />
      <Txt w="bold" color={ink}>
        {title.replace(/^\+ /, '')}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  button: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
});
