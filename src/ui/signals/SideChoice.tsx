import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { SignalRecord } from '@/lib/records';
import { SIDE_AR } from '@/lib/signal';
import { legible, Press, Txt, chosenByArrows } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { BUY, SELL } from './SignalCard';

const SIDES = [
  ['buy', BUY],
  ['sell', SELL],
] as const;

interface SideChoiceProps {
  side: SignalRecord['side'];
  onChange: (side: SignalRecord['side']) => void;
}

export function SideChoice({ side, onChange }: SideChoiceProps) {
  const theme = useTheme();
  return (
    <View
      {...chosenByArrows}
      accessibilityRole="radiogroup"
      accessibilityLabel={t('signal.directionNew')}
      style={styles.sides}
    >
      {SIDES.map(([one, colour]) => {
        const isOn = one === side;
        const fill = legible(colour, '#ffffff');
        return (
          <Press
            key={one}
            accessibilityRole="radio"
            accessibilityState={{ checked: isOn }}
            onPress={() => onChange(one)}
            style={[styles.side, { borderColor: fill }, isOn && { backgroundColor: fill }]}
          >
            <Txt w="bold" size={16} center color={isOn ? '#fff' : legible(colour, theme.bg)}>
              {SIDE_AR[one]}
            </Txt>
          </Press>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  sides: { flexDirection: 'row', gap: 10 },
  side: {
    flex: 1,
    minHeight: 48,
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: radius.m,
  },
});
