import { StyleSheet, View } from 'react-native';
import { Txt, underWhite } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

interface BalanceCardProps {
  label: string;
  /** The formatted amount. */
  amount: string;
  /** The text below the amount. */
  children: string;
}

/** A balance, shown at the top of a screen about money. */
export function BalanceCard({ label, amount, children }: BalanceCardProps) {
  const theme = useTheme();
  const ink = theme.accentInk;
  return (
    <View style={[styles.card, { backgroundColor: underWhite(theme, theme.accent) }]}>
      <Txt size={14} color={ink}>
        {label}
      </Txt>
      <Txt w="bold" size={34} color={ink} numberOfLines={1} adjustsFontSizeToFit>
        {amount}
      </Txt>
      <Txt size={13} color={ink}>
        {children}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { margin: 16, marginBottom: 0, padding: 18, gap: 4, borderRadius: radius.l },
});
