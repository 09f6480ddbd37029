import { type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { FocusArea, settledCard } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

interface ConsoleCardProps {
  /** Nothing is left to decide. */
  isSettled?: boolean;
  /** The screen was opened for this card. */
  isWanted?: boolean;
  children: ReactNode;
  /** The buttons for decisions. */
  actions?: ReactNode;
}

export function ConsoleCard({
  isSettled = false,
  isWanted = false,
  children,
  actions,
}: ConsoleCardProps) {
  const theme = useTheme();
  const words = useId();
  return (
    <FocusArea
      about={words}
      style={[
        styles.card,
        isSettled ? settledCard(theme) : { backgroundColor: theme.surface },
        isWanted && [styles.wanted, { borderColor: theme.accent }],
      ]}
    >
      <View id={words} style={styles.content}>
        {children}
      </View>
      {actions}
    </FocusArea>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 12, marginBottom: 12, borderRadius: radius.l, padding: 14, gap: 12 },
  /** The padding makes up for the border, so that the content stays in line with other cards. */
  wanted: { borderWidth: 2, padding: 12 },
  content: { gap: 6 },
});
