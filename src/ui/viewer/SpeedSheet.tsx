/*
 * Lets the user pick a playback rate and switch looping in one sheet. It keeps no state: both
 * values come in as props and go back through the setters, so the owner decides what the player
 * does with them. Picking a rate closes the sheet, while the loop switch leaves it open.
 */
import { StyleSheet } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { LRM } from '@/i18n/text';
import { Row, RowChoice, Sheet, Switch, Txt } from '../kit';

/**
 * The number is both the option's value and its picture, so 1.5 is handed to `setRate` and also
 * drawn, formatted, before the × sign. Options appear in this order.
 */
const RATES: readonly [rate: number, name: TextKey][] = [
  [0.5, 'viewer.slowViewer'],
  [1, 'viewer.normal'],
  [1.5, 'viewer.fastViewer'],
  [2, 'viewer.veryFastViewer'],
];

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
      <RowChoice
        actsAtOnce
        label={t('viewer.playbackSpeedViewer')}
        options={RATES.map(([value, name]) => ({
          value,
          title: t(name),
          picture: (
            <Txt w="bold" style={styles.rate}>
              {`${LRM}${formatNumber(value)}×`}
            </Txt>
          ),
        }))}
        value={rate}
        onChange={(next) => {
          setRate(next);
          onClose();
        }}
      />
      <Row
        icon="forward"
        title={t('viewer.loopVideoViewer')}
        right={<Switch value={loops} onValueChange={setLoops} />}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  heading: { paddingHorizontal: 16, paddingVertical: 8 },
  rate: { minWidth: 44 },
});
