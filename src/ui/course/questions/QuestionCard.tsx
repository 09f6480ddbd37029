/*
 * Draws one question of a student as a card: who asked and when, the text, a link to the moment in
 * the lesson, and the actions. It keeps no state of its own. Marking goes out through `onMark`,
 * and the card changes its look when the parent passes a question with another `answered`.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { clock, dateTime, duration, joinFacts } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { LRM } from '@/i18n/text';
import { openChatScreen } from '@/lib/navigation';
import type { LessonQuestionRecord } from '@/lib/records';
import { openScreen } from '../../common/open-screen';
import { Button, columns, Icon, Press, settledCard, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface QuestionCardProps {
  chatId: string;
  question: LessonQuestionRecord;
  /**
   * Shows the marking button as busy; the reply button and the link to the lesson aren't affected.
   */
  isChanging: boolean;
  /**
   * Gets the state that is wanted, not the present one: the button passes `!answered`.
   */
  onMark: (answered: boolean) => void;
}

/** A student's question, with buttons to watch its moment and to reply. */
export function QuestionCard({ chatId, question, isChanging, onMark }: QuestionCardProps) {
  const theme = useTheme();
  // `t` is renamed because the translation function has that name here. The moment is in seconds
  // and may have a fraction: 83.7 opens the lesson at 83, and the label is made from the same 83.
  // Without a `seq` there is no message to open in the chat, so the reply button is left out.
  const { user, created_at: askedAt, text, lesson_title: lesson, t: moment, seq } = question;
  const { answered } = question;
  // The left-to-right mark keeps the @ in front of the username within right-to-left text.
  const handle = user.username ? `${LRM}@${user.username}` : '';
  // Falls back to the handle, and is empty if the user has neither name nor username. The buttons
  // also get it as `about`.
  const name = user.name ? localizeDisplayName(user.name) : handle;
  const day = dateTime(askedAt, { day: 'numeric', month: 'short' });
  return (
    <View style={[columns.text, styles.place]}>
      <View
        style={[styles.card, answered ? settledCard(theme) : { backgroundColor: theme.surface }]}
      >
        <View style={styles.head}>
          <Txt w="bold" numberOfLines={1} style={styles.name}>
            {name}
          </Txt>
          <Txt size={12.5} dim={3}>
            {`${day} ${clock(askedAt)}`}
          </Txt>
        </View>
        <Txt textFlow="content">{text}</Txt>
        <Press
          onPress={() =>
            openScreen('course/lesson', question.lesson_id, { t: String(Math.floor(moment)) })
          }
          style={[styles.lesson, { backgroundColor: theme.accentSoft }]}
        >
          <Icon name="play" size={16} color={theme.accent} />
          <Txt w="bold" size={13} color={theme.accent} style={styles.title}>
            {joinFacts([lesson, LRM + duration(Math.floor(moment))])}
          </Txt>
        </Press>
        <View style={styles.actions}>
          {seq != null && (
            <Button
              small
              title={t('course.questions.replyInChatId')}
              about={name}
              onPress={() => openChatScreen(chatId, seq)}
            />
          )}
          <Button
            small
            kind="secondary"
            loading={isChanging}
            about={name}
            title={t(
              answered ? 'course.questions.moveBackToUnansweredId' : 'course.questions.answeredId',
            )}
            onPress={() => onMark(!answered)}
          />
        </View>
      </View>
    </View>
  );
}

/**
 * `name` takes the width that the date leaves and is cut to one line there. `minWidth: 0` lets a
 * long text become narrower than its content instead of pushing its neighbours out of the row.
 */
const styles = StyleSheet.create({
  place: { paddingHorizontal: 12, paddingBottom: 12 },
  card: { borderRadius: radius.l, padding: 14, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flex: 1, minWidth: 0 },
  lesson: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: radius.m,
  },
  title: { flexShrink: 1, minWidth: 0 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
