/*
 * Tells how far the server is with a lesson's video, as one line of text, and offers to start a
 * failed conversion again. `stateOf` turns the record into the text, while `VideoState` adds the
 * spinner, the colour and the button according to the same status. Nothing is polled here: the
 * view changes when the owner passes another record, which `reload` asks for.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import type { LessonVideoRecord } from '@/lib/records';
import { Button, Txt, useChange } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { readyText } from '../manage/lesson-state';
import { convertAgain, type LessonPlace } from '../manage/lesson-upload';
import { gbText } from '../manage/qualities';

/**
 * Chooses the text by status. 'uploading' and any status without a case of its own fall through to
 * the text for an incomplete upload, so a new status needs a case here.
 */
function stateOf(video: LessonVideoRecord): string {
  switch (video.status) {
    case 'ready': {
      // Without a length or without renditions the full text would have gaps, so `readyText` takes
      // over. With the renditions 720 and 360, the last argument is "720p" and "360p" with the
      // translated joiner between them.
      const { duration: length, size, renditions } = video;
      if (length === 0 || renditions.length === 0) return readyText(video);
      return t('course.edit.readyLid', {
        arg1: duration(length),
        arg2: gbText(size),
        arg3: renditions.map((height) => `${height}p`).join(t('chat.audit.andId')),
      });
    }
    case 'processing':
      return t('course.edit.preparingVideoQualityLevelsLid', { progress: video.progress });
    case 'failed':
      return t('course.videoConversionFailedId');
    default:
      return t('course.edit.uploadIncompleteLid');
  }
}

interface VideoStateProps {
  place: LessonPlace;
  video: LessonVideoRecord;
  /**
   * Called once `convertAgain` is done, to fetch the record with its new status.
   */
  reload: () => void;
}

/** The state of the video on the server. */
export function VideoState({ place, video, reload }: VideoStateProps) {
  const theme = useTheme();
  const [isChanging, change] = useChange();
  const { id, status } = video;
  // Goes through `change`, so `isChanging` can show the button as loading during the request.
  const retry = () => change(() => convertAgain(place, id), { done: reload });
  return (
    <View style={[styles.box, { backgroundColor: theme.surface2 }]}>
      <View style={styles.line}>
        {status === 'processing' && <ActivityIndicator size="small" color={theme.accent} />}
        <Txt
          w="bold"
          color={status === 'failed' ? theme.danger : undefined}
          accessibilityLiveRegion="polite"
          style={styles.text}
        >
          {stateOf(video)}
        </Txt>
      </View>
      {status === 'failed' && (
        <Button
          small
          kind="secondary"
          title={t('course.edit.retryConversionLid')}
          loading={isChanging}
          onPress={() => void retry()}
        />
      )}
      <Txt size={12.5} dim={2}>
        {t('course.edit.theNewVideoReplacesTheOldOneLid')}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: 6, padding: 12, borderRadius: radius.m },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  text: { flex: 1, minWidth: 0 },
});
