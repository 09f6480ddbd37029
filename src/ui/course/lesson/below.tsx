/*
 * Supplies the pieces of a lesson's screen that explain a playback problem, act on the current
 * moment, choose a quality and lead to the neighbouring lessons. They keep no state of their own:
 * the play record, the position and the session come in as props, and the user's choices go back
 * through callbacks. Moving to another lesson is the exception, as it navigates directly. Times
 * and heights get a left-to-right mark in front, so that they keep their order inside
 * right-to-left text.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration, inOnePiece } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { router } from '@/lib/navigation';
import type { LessonPlayRecord } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { screenOf } from '@/lib/screens';
import { useStore } from '@/lib/store';
import { Button, ChipChoice, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import type { PlaySession } from './use-play-session';

interface TroubleProps {
  /**
   * Just the fields read here, so a caller needn't have the whole session.
   */
  session: Pick<PlaySession, 'play' | 'error' | 'isRenewing'>;
  /** "none": the lesson has no video that can be played. */
  video: 'there' | 'failed' | 'none';
  onRetry: () => void;
}

/** Why the video doesn't play, and what the user can do. */
export function Trouble({ session, video, onRetry }: TroubleProps) {
  const theme = useTheme();
  const { play, error, isRenewing } = session;
  // A session error shows even while the video is there, for example when a renewal failed during
  // playback.
  if (video === 'there' && error === null) return null;
  // The session's own error goes before the general text. Retrying loads a new session, so the
  // button needs a lesson that requires one, and either a failed video or an error. With "none"
  // and no error there is nothing to retry, and the text stands alone.
  return (
    <>
      <Txt color={theme.danger}>{error ?? t('course.lesson.cannotPlaySource')}</Txt>
      {play.session_required && (video === 'failed' || error !== null) && (
        <Button
          kind="secondary"
          title={t('security.retry')}
          loading={isRenewing}
          onPress={onRetry}
        />
      )}
    </>
  );
}

interface AtThisMomentProps {
  lesson: LessonPlayRecord['lesson'];
  /** In whole seconds. */
  position: number;
  onAsk: () => void;
  onShare: () => void;
}

/** The actions for the current moment. Only the team can share it in the community. */
export function AtThisMoment({ lesson, position, onAsk, onShare }: AtThisMomentProps) {
  const mayShare = useStore(({ chats }) => isTeam(chats[lesson.chat_id]));
  // Used in both titles. The first one adds the closing bracket after it, so its translated text
  // has to bring the opening one.
  const time = LRM + duration(position);
  return (
    <>
      <View style={styles.ask}>
        <Button
          icon="question"
          title={`${t('course.lesson.askAboutThisMomentLid')}${time})`}
          onPress={onAsk}
        />
        <Txt size={13} dim={2}>
          {t('course.lesson.yourQuestionWillBePostedInTheLid')}
        </Txt>
      </View>
      {mayShare && (
        <Button
          icon="share"
          kind="secondary"
          title={t('course.lesson.shareThisMomentInChatLid', { arg1: time })}
          onPress={onShare}
        />
      )}
    </>
  );
}

interface QualitiesProps {
  /**
   * Each height becomes a chip such as "720p", in the given order after the automatic choice. An
   * empty list leaves that choice alone.
   */
  heights: number[];
  value: number | 'auto';
  onChange: (quality: number | 'auto') => void;
}

/**
 * The chosen chip follows `value`, so a tap shows as chosen once the caller passes the new quality
 * back.
 */
export function Qualities({ heights, value, onChange }: QualitiesProps) {
  const label = t('course.lesson.qualityLid');
  return (
    <View style={styles.qualities}>
      <Txt size={13} dim={2}>
        {label}
      </Txt>
      <ChipChoice
        actsAtOnce
        label={label}
        options={[
          ['auto', t('admin.automaticMoney')],
          ...heights.map((height) => [height, `${LRM}${height}p`] as const),
        ]}
        value={value}
        onChange={onChange}
      />
    </View>
  );
}

/**
 * Replaces the screen instead of adding one, so "back" doesn't lead through every lesson watched
 * on the way.
 */
const watch = (lessonId: string) => router.replace(screenOf('course/lesson', lessonId));

interface AroundLessonProps {
  play: LessonPlayRecord;
  /** In whole seconds. */
  position: number;
  /**
   * Also in seconds. 0 means that it isn't known yet, and hides the line with the times.
   */
  length: number;
}

/** The lesson's description, and the lessons before and after it. */
export function AroundLesson({ play, position, length }: AroundLessonProps) {
  const theme = useTheme();
  // Missing values count as the stricter case: no `source` is treated like an upload, and the
  // notice on protection disappears only if the flag is exactly false. A lesson with the source
  // "youtube" never shows it.
  const { lesson, prev, next, source, protect_download: isProtected } = play;
  return (
    <>
      {!!lesson.about && (
        <View style={[styles.about, { backgroundColor: theme.surface }]}>
          <Txt textFlow="content">{lesson.about}</Txt>
        </View>
      )}
      {(prev || next) && (
        <View style={styles.ways}>
          {prev && (
            <Button
              kind="secondary"
              title={t('course.lesson.previousLid')}
              onPress={() => watch(prev.id)}
              style={styles.previous}
            />
          )}
          {next && (
            <Button
              title={t('course.lesson.nextLid', { title: inOnePiece(next.title) })}
              onPress={() => watch(next.id)}
              style={styles.next}
            />
          )}
        </View>
      )}
      {length > 0 && (
        <Txt size={13} dim={2} center>
          {t('course.lesson.ofLid', {
            arg1: LRM + duration(position),
            arg2: LRM + duration(length),
          })}
        </Txt>
      )}
      {(!source || source === 'upload') && isProtected !== false && (
        <Txt size={12.5} dim={3} center>
          {t('course.lesson.contentIsProtectedFromDownloadsAndScreenLid')}
        </Txt>
      )}
    </>
  );
}

/**
 * The next lesson's button starts at 55% of the row and takes twice the share of free space. If
 * the two don't fit side by side, they wrap, and each fills its own line.
 */
const styles = StyleSheet.create({
  ask: { gap: 6 },
  qualities: { gap: 6 },
  about: { borderRadius: radius.l, padding: 14 },
  ways: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  previous: { flexGrow: 1 },
  next: { flexGrow: 2, flexBasis: '55%' },
});
