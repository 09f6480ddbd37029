import { StyleSheet, View } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { LRM } from '@/i18n/text';
import { Icon, type IconName, Press, Sheet, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

const RATES: readonly [rate: number, name: TextKey][] = [
  [0.5, 'viewer.slowViewer'],
  [1, 'viewer.normal'],
  [1.5, 'viewer.fastViewer'],
  [2, 'viewer.veryFastViewer'],
];

const CHOSEN = '#4AA3F0';
const NOT_CHOSEN = '#8A939C';

interface SpeedSheetProps {
  open: boolean;
  onClose: () => void;
  rate: number;
  setRate: (rate: number) => void;
  loops: boolean;
  setLoops: (loops: boolean) => void;
}

/** How fast a video plays, and whether it begins again at its end. */
export function SpeedSheet({ open, onClose, rate, setRate, loops, setLoops }: SpeedSheetProps) {
  return (
    <Sheet open={open} onClose={onClose} accessibilityLabel={t('viewer.playbackSpeedViewer')}>
      <Txt w="bold" size={17} accessibilityRole="header" style={styles.heading}>
        {t('viewer.playbackSpeedViewer')}
      </Txt>
      <View accessibilityRole="radiogroup">
        {RATES.map(([one, name]) => (
          <Choice
            key={one}
            role="radio"
            title={t(name)}
            start={`${LRM}${formatNumber(one)}×`}
            isChosen={one === rate}
            onPress={() => {
              setRate(one);
              onClose();
            }}
          />
        ))}
      </View>
      <Choice
        role="switch"
        title={t('viewer.loopVideoViewer')}
        icon="forward"
        isChosen={loops}
        onPress={() => setLoops(!loops)}
      />
    </Sheet>
  );
}

interface ChoiceProps {
  role: 'radio' | 'switch';
  title: string;
  start?: string;
  icon?: IconName;
  isChosen: boolean;
  onPress: () => void;
}

function Choice({ role, title, start, icon, isChosen, onPress }: ChoiceProps) {
  const theme = useTheme();
  return (
    <Press
      accessibilityRole={role}
      accessibilityLabel={start ? `${start} ${title}` : title}
      accessibilityState={{ checked: isChosen }}
      onPress={onPress}
      style={styles.row}
    >
      <View style={styles.start}>
        {icon && <Icon name={icon} color={isChosen ? CHOSEN : NOT_CHOSEN} />}
        {start && (
          <Txt w="bold" color={theme.ink}>
            {start}
          </Txt>
        )}
      </View>
      <Txt style={styles.title}>{title}</Txt>
      {isChosen && <Icon name="check" color={CHOSEN} />}
    </Press>
  );
}

const styles = StyleSheet.create({
  heading: { paddingHorizontal: 20, paddingVertical: 8 },
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 8,
  },
  start: { minWidth: 44 },
  title: { flex: 1 },
});
