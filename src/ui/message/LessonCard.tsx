/*
 * Draws a pressable card for a message tied to a lesson. Title and moment arrive as props and show
 * at once, while the poster and the length come from a record that `useCard` loads for this user,
 * chat and lesson. As long as that record is null, the card is complete except for these two, and
 * it can already be pressed, because opening the lesson needs only its id and the moment.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { LessonCardRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { openScreen } from '../common/open-screen';
import { Press, Txt, useLoad } from '../kit';
import { useTheme } from '../kit/look/theme';
import { lessonCardKey, loadLessonCard } from './lesson-card';
import { LessonThumbnail } from './LessonThumbnail';

export interface LessonCardProps {
  lessonId: string;
  chatId: string;
  /** The moment that the message is about, in seconds. */
  at: number;
  title: string;
  /** The message asks something about the lesson. */
  question: boolean;
  mine: boolean;
  width: number;
  protectedContent: boolean;
}

/** Null as long as there is no answer. */
function useCard(chatId: string, lessonId: string): LessonCardRecord | null {
  const userId = useStore((state) => state.me?.id);
  // Without a user id there is no key to load under. The `userId!` in the loader below counts on
  // `useLoad` leaving it alone in that case.
  const key = userId ? lessonCardKey(userId, chatId, lessonId) : null;
  const { loaded } = useLoad(key, () => loadLessonCard(userId!, chatId, lessonId));
  // Every state other than ready gives null, so a load that failed looks the same to the card as
  // one still running.
  return loaded.kind === 'ready' ? loaded.value : null;
}

/** Keeps the height of a line that is still loading, or the messages would move. */
const AWAITED = '\u00A0';

const time = (seconds: number) => LRM + duration(seconds);

/** A message about a lesson, or about a moment in it. A press plays the lesson from there. */
export function LessonCard({
  lessonId,
  chatId,
  at,
  title,
  question,
  mine,
  width,
  protectedContent,
}: LessonCardProps) {
  const theme = useTheme();
  const card = useCard(chatId, lessonId);
  // Zero stands both for a missing record and for a lesson without a length. The JSX tells them
  // apart through `card`: no record keeps a blank line, a record with 0 drops the line, and one
  // with 90 shows it.
  const length = card?.duration ?? 0;
  // Translucent, so that it tints whatever colour the bubble has. It also lies behind the poster
  // in messages from others.
  const shade = theme.dark ? 'rgba(255,255,255,0.07)' : 'rgba(0,0,0,0.07)';
  const detail = { size: 11.5, color: mine ? theme.mineInk : theme.ink2 };
  // The route takes whole seconds as text: 83.7 opens the lesson with `t` set to '83'.
  const open = () => openScreen('course/lesson', lessonId, { t: String(Math.floor(at)) });
  return (
    <Press
      haptic={false}
      onPress={open}
      style={[styles.card, { width, backgroundColor: mine ? shade : theme.surface2 }]}
    >
      <LessonThumbnail
        uri={card?.poster_url}
        protectedContent={protectedContent}
        style={{ width: width / 3, aspectRatio: 1.6, backgroundColor: shade }}
      />
      <View style={styles.texts}>
        <Txt w="bold" size={12} color={mine ? theme.mineLink : theme.accent}>
          {question ? t('Bubble.lessonQuestionBubble') : t('Bubble.fromTheCourseBubble')}
        </Txt>
        {!!title && (
          <Txt
            w="bold"
            size={14}
            numberOfLines={2}
            cacheText={!protectedContent}
            color={mine ? theme.mineInk : theme.ink}
          >
            {title}
          </Txt>
        )}
        {(!card || length > 0) && (
          <Txt {...detail}>
            {card ? t('course.card.duration', { time: time(length) }) : AWAITED}
          </Txt>
        )}
        {at > 0 && <Txt {...detail}>{t('course.card.at', { time: time(at) })}</Txt>}
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    padding: 7,
    borderRadius: 12,
    maxWidth: '100%',
  },
  texts: { flex: 1 },
});
