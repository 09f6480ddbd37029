import { useEffect, useState } from 'react';
import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { useIsLate } from '../loading/use-is-late';
import { useTheme } from '../look/theme';

const PATIENCE_MS = 250;

/** How many spinners are visible. */
let turning = 0;

/**
 * A spinner. It takes its space at once but appears a little later, since it would only flicker
 * before a fast answer. One that follows another appears at once, such as when a screen loads after
 * its account.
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
