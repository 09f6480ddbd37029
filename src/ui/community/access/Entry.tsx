import { StyleSheet, View } from 'react-native';
import { IconButton, Row } from '../../kit';
import { useTheme } from '../../kit/look/theme';

interface EntryProps {
  title: string;
  sub?: string;
  /** The name of the delete button, for screen readers. */
  action: string;
  isBusy: boolean;
  onPress?: () => void;
  onDelete: () => void;
}

/** A key or a source, with a button that deletes it. */
export function Entry({ title, sub, action, isBusy, onPress, onDelete }: EntryProps) {
  const theme = useTheme();
  return (
    <View style={[styles.entry, { backgroundColor: theme.surface }]}>
      <View style={styles.words}>
        <Row title={title} sub={sub} chevron={false} onPress={onPress} />
      </View>
      <IconButton
        icon="trash"
        label={action}
        color={theme.danger}
        disabled={isBusy}
        onPress={onDelete}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  entry: { flexDirection: 'row', alignItems: 'center', paddingEnd: 6 },
  words: { flex: 1, minWidth: 0 },
});
