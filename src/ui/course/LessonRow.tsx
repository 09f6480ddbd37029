/*
 * Draws one lesson of a course as a pressable row, with its picture, length, watched part, title
 * and status. What a press does is up to the caller. The row differs between watching and picking
 * only in whether an unplayable lesson is dimmed.
 */
import { StyleSheet, View } from 'react-native';
import { commaList, duration } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { LessonRecord } from '@/lib/records';
import { isPlayable, lessonDuration, lessonThumbnail } from '@/lib/records/course';
import { columns, CutText, Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { LessonThumbnail } from '../message/LessonThumbnail';
import { lessonStatus } from './outline';

interface LessonRowProps {
  lesson: LessonRecord;
  /**
   * Turns off text caching for the title and status, and is passed on to the picture.
   */
  protectedContent: boolean;
  /** The user chooses a lesson to share: then even one without a video can be pressed. */
  isPicking: boolean;
  /**
   * Also called for a dimmed row, so that the caller can explain why the lesson doesn't play.
   */
  onPress: () => void;
}

export function LessonRow({ lesson, protectedContent, isPicking, onPress }: LessonRowProps) {
  const theme = useTheme();
  const { title, progress } = lesson;
  // 0 or less means that no length is known: the badge, the bar and the spoken length are then all
  // left out.
  const length = lessonDuration(lesson);
  const status = lessonStatus(lesson);
  // The check of the length also protects the division for the bar. At position 150 of 600 the bar
  // is 25% wide; at 620 it would be 103%, so it is capped at 100%. A finished lesson has no bar
  // and is marked as completed on the picture instead.
  const isBegun = !!progress && !progress.done && length > 0;
  // The spoken label joins title, status and length, since the badge on the picture is separate
  // from the texts. The badge starts with a left-to-right mark, which keeps the time in order
  // within right-to-left text.
  return (
    <View style={[columns.text, styles.place]}>
      <Press
        accessibilityLabel={commaList([title, status, length > 0 && duration(length)])}
        onPress={onPress}
        style={[
          styles.row,
          { backgroundColor: theme.surface },
          !isPicking && !isPlayable(lesson) && styles.resting,
        ]}
      >
        <LessonThumbnail
          uri={lessonThumbnail(lesson)}
          completed={progress?.done}
          protectedContent={protectedContent}
          style={styles.picture}
        >
          {length > 0 && (
            <View style={styles.length}>
              <Txt size={10.5} color="#fff">
                {LRM + duration(length)}
              </Txt>
            </View>
          )}
          {isBegun && (
            <View style={styles.track}>
              <View
                style={[
                  styles.watched,
                  {
                    width: `${Math.min(100, (progress.pos / length) * 100)}%`,
                    backgroundColor: theme.accent,
                  },
                ]}
              />
            </View>
          )}
        </LessonThumbnail>
        <View style={styles.texts}>
          <CutText w="bold" lines={2} cacheText={!protectedContent}>
            {title}
          </CutText>
          <CutText size={13} dim={2} lines={1} cacheText={!protectedContent}>
            {status}
          </CutText>
        </View>
      </Press>
    </View>
  );
}

/**
 * The badge sits 7 above the picture's edge and the track is 4 high, which leaves 3 between them.
 * `start` and `end` follow the writing direction.
 */
const styles = StyleSheet.create({
  place: { paddingHorizontal: 12, paddingBottom: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 10, borderRadius: 14 },
  resting: { opacity: 0.55 },
  picture: { width: 96, height: 54 },
  length: {
    position: 'absolute',
    bottom: 7,
    end: 4,
    paddingHorizontal: 4,
    borderRadius: 4,
    backgroundColor: 'rgba(0,0,0,0.72)',
  },
  track: {
    position: 'absolute',
    bottom: 0,
    start: 0,
    end: 0,
    height: 4,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
  watched: { height: 4 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
});
