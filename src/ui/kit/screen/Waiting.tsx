import { useEffect, useState } from 'react';
import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { useIsLate } from '../loading/use-is-late';
import { useTheme } from '../look/theme';

const PATIENCE_MS = 250;

/** How many are seen. */
let turning = 0;

/**
 * Turns while something loads. What comes soon comes without it: it would only flicker. Its room is kept. Where one
 * follows another, as when a screen loads once its account is there, it goes on turning.
 */
export function Waiting({ style }: { style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  const [goesOn] = useState(() => turning > 0);
  const isLate = useIsLate(true, PATIENCE_MS);
  const isSeen = goesOn || isLate;
  useEffect(() => {
    if (!isSeen) return undefined;
    turning += 1;
    return () => {
      turning -= 1;
    };
  }, [isSeen]);
  return <ActivityIndicator color={theme.accent} style={[style, { opacity: isSeen ? 1 : 0 }]} />;
}
