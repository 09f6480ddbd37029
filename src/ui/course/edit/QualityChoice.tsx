/*
 * Draws one checkbox row for each entry of `QUALITIES`, with the space that an hour of video takes
 * in that quality alone. It holds no state: the chosen keys come in through `chosen`, and a press
 * only reports its key through `onToggle`, so the owner decides what the new choice is.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { FramedRows, Icon, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { estimateBytes, gbText, isOffered, QUALITIES } from '../manage/qualities';

interface QualityChoiceProps {
  /**
   * Keys of `QUALITIES`, matched against each row's `k`.
   */
  chosen: readonly string[];
  /** The video's shortest side. Higher qualities can't be made from it. */
  shortestSide: number;
  /**
   * Locks all rows, as during an upload, whose qualities were handed over when it began. The rows
   * aren't faded for this.
   */
  disabled: boolean;
  onToggle: (key: string) => void;
}

/** The qualities in which students can watch. */
export function QualityChoice({ chosen, shortestSide, disabled, onToggle }: QualityChoiceProps) {
  const theme = useTheme();
  return (
    <FramedRows role="group" aria-label={t('course.edit.lessonVideoLid')}>
      {QUALITIES.map(({ k, label }) => {
        // Independent of `isHigher`: a key that is in `chosen` shows its check mark even if its
        // row can't be pressed.
        const isChosen = chosen.includes(k);
        // Fades the row and locks it. The owner passes 9999 for an unknown side, so that value
        // stands for a video without a known limit.
        const isHigher = !isOffered(k, shortestSide);
        return (
          <Press
            key={k}
            dim={false}
            haptic={false}
            disabled={disabled || isHigher}
            accessibilityRole="checkbox"
            accessibilityState={{ checked: isChosen }}
            onPress={() => onToggle(k)}
            style={[styles.row, { backgroundColor: theme.surface }]}
          >
            <View style={[styles.content, isHigher && styles.higher]}>
              <View
                style={[
                  styles.box,
                  isChosen
                    ? { backgroundColor: theme.accent, borderColor: theme.accent }
                    : { borderColor: theme.ink3 },
                ]}
              >
                {isChosen && <Icon name="check" size={15} color={theme.surface} />}
              </View>
              <View style={styles.words}>
                <Txt>{label}</Txt>
                <Txt size={12.5} dim={3}>
                  {t('course.edit.perHourLid', { arg1: gbText(estimateBytes([k], 3600)) })}
                </Txt>
              </View>
            </View>
          </Press>
        );
      })}
    </FramedRows>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 56, justifyContent: 'center', paddingHorizontal: 14, paddingVertical: 8 },
  content: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  higher: { opacity: 0.4 },
  box: {
    width: 22,
    height: 22,
    borderRadius: 6,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  words: { flex: 1, minWidth: 0 },
});
