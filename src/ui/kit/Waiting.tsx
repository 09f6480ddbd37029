import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { useTheme } from '../theme';
import { useIsLate } from './use-is-late';

const PATIENCE_MS = 250;

/** Turns while something loads. What comes soon comes without it: it would only flicker. Its room is kept. */
export function Waiting({ style }: { style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  const isLate = useIsLate(true, PATIENCE_MS);
  return <ActivityIndicator color={theme.accent} style={[style, { opacity: isLate ? 1 : 0 }]} />;
}
