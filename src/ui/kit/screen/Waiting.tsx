import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { useIsLate } from '../loading/use-is-late';
import { useTheme } from '../look/theme';

const PATIENCE_MS = 250;

/** Turns while something loads. What comes soon comes without it: it would only flicker. Its room is kept. */
export function Waiting({ style }: { style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  const isLate = useIsLate(true, PATIENCE_MS);
  return <ActivityIndicator color={theme.accent} style={[style, { opacity: isLate ? 1 : 0 }]} />;
}
