/*
 * Draws the video part of a lesson's edit form: the state of the video that the course already
 * has, the qualities to offer, an estimate of the storage and the button for the next step. The
 * picked file, the chosen qualities and the running upload come from one `useVideoUpload` result,
 * so the parts work from the same state. `Sending` gets that result whole, while `QualityChoice`
 * and `Estimate` get the pieces that they draw. The form also works before the lesson's first
 * save, because the hook gets `save` and can obtain an id with it before sending.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { formatUsd } from '@/lib/currency';
import { gbLabel, usePricing } from '@/lib/pricing';
import type { LessonRecord } from '@/lib/records';
import { Button, FocusArea, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { Box } from '../manage/Box';
import type { PickedLessonVideo } from '../manage/lesson-upload';
import { estimateBytes, gbText } from '../manage/qualities';
import { uploadText } from '../manage/running-uploads';
import { QualityChoice } from './QualityChoice';
import { shortestSide, useVideoUpload, type VideoUpload } from './use-video-upload';
import { VideoState } from './VideoState';

interface LessonVideoProps {
  chatId: string;
  /** '' before the first save. */
  lessonId: string;
  /** The title as typed, perhaps not saved yet. */
  title: string;
  /** Undefined while the course doesn't have it. */
  lesson?: LessonRecord;
  /** Saves the lesson's details and returns its id. Null if that failed. */
  save: () => Promise<string | null>;
  /**
   * Runs when a running upload ends and after a conversion was started again, so that `lesson`
   * catches up with the server.
   */
  reload: () => void;
}

/**
 * In seconds, the unit in which `estimateBytes` also gets a video's duration.
 */
const HOUR = 3600;

/** The state of a lesson's uploaded video, and the upload of another one. */
export function LessonVideo({ chatId, lessonId, title, lesson, save, reload }: LessonVideoProps) {
  const sending = useVideoUpload({ chatId, lessonId, title, save, reload });
  const { video, qualities, running } = sending;
  const current = lesson?.video;
  // `VideoState` would call a record with the status 'uploading' incomplete. While the upload is
  // running here, the progress bar tells the state instead. If the record still has another
  // status, such as 'ready' for a video that is being replaced, its state stays in view.
  const isOnItsWay = !!running && current?.status === 'uploading';
  return (
    <Box title={t('course.edit.lessonVideoLid')}>
      {current && !isOnItsWay && (
        <VideoState place={{ chatId, lessonId }} video={current} reload={reload} />
      )}
      <Txt size={13} dim={2}>
        {t('course.edit.qualityOptionsForStudentsThePlayerAdjustsLid')}
      </Txt>
      <QualityChoice
        chosen={qualities}
        shortestSide={shortestSide(video)}
        disabled={!!running}
        onToggle={sending.toggle}
      />
      <Estimate video={video} qualities={qualities} />
      {video && <Txt>{chosenLine(video)}</Txt>}
      <FocusArea>
        <Sending sending={sending} hasVideo={!!current} />
      </FocusArea>
      <Txt size={12.5} dim={3}>
        {t('course.edit.weCreateEncryptedVersionsOfTheVideoLid')}
      </Txt>
    </Box>
  );
}

/**
 * Duration and height are left out together with their separator when they aren't known. A video
 * of 1920 by 1080 ends in "1080p", and so does an upright one of 1080 by 1920, as the shorter side
 * counts.
 */
const chosenLine = (video: PickedLessonVideo): string =>
  t('course.edit.selectedVideoLid', {
    arg1: gbText(video.size),
    arg2: video.duration > 0 ? ` · ${duration(video.duration)}` : '',
    arg3: video.h === undefined ? '' : ` · ${shortestSide(video)}p`,
  });

interface EstimateProps {
  /**
   * While it is null or its duration is 0, the estimate is for one hour of video.
   */
  video: PickedLessonVideo | null;
  qualities: readonly string[];
}

/** The space that the video will take, and its price. */
function Estimate({ video, qualities }: EstimateProps) {
  const theme = useTheme();
  const { storage_free_gb: free, storage_gb_month_usd: price } = usePricing();
  return (
    <View style={[styles.estimate, { backgroundColor: theme.surface2 }]}>
      <Txt size={13.5}>
        {video && video.duration > 0
          ? t('course.edit.thisVideoWillUseAboutWithTheLid', {
              arg1: duration(video.duration),
              arg2: gbText(estimateBytes(qualities, video.duration)),
            })
          : t('course.edit.eachHourOfVideoWillUseAboutLid', {
              arg1: gbText(estimateBytes(qualities, HOUR)),
            })}
      </Txt>
      <Txt size={12.5} dim={2}>
        {t('course.edit.eachAdditionalQualityLevelUsesMoreStorageLid', {
          arg1: gbLabel(free),
          arg2: formatUsd(price),
        })}
      </Txt>
    </View>
  );
}

/** The button for the next step: to choose a video, to send it or to cancel that. */
function Sending({ sending, hasVideo }: { sending: VideoUpload; hasVideo: boolean }) {
  const theme = useTheme();
  const { video, running, pick, upload, end } = sending;
  // Has to come before the check of `video`, which stays set until the upload has succeeded. The
  // other way round, the upload button would take the place of the progress bar.
  if (running) {
    // A progress of 0.456 becomes 46, both for the bar's width and for screen readers.
    const percent = Math.round(running.progress * 100);
    return (
      <View style={styles.sending}>
        <View
          accessible
          accessibilityRole="progressbar"
          accessibilityLabel={t('course.edit.uploadVideoLid')}
          accessibilityValue={{ min: 0, max: 100, now: percent }}
          style={[styles.track, { backgroundColor: theme.surface2 }]}
        >
          <View style={[styles.sent, { width: `${percent}%`, backgroundColor: theme.accent }]} />
        </View>
        <Txt size={13.5}>{uploadText(running)}</Txt>
        <Button
          kind="secondary"
          title={t('course.edit.cancelUploadLid')}
          loading={running.isEnding}
          onPress={end}
        />
      </View>
    );
  }
  // Also reached after an upload that didn't succeed: the picked video is kept, so it can be sent
  // again without another visit to the picker.
  if (video) {
    return (
      <View style={styles.sending}>
        <Button title={t('course.edit.uploadVideoLid')} onPress={upload} />
      </View>
    );
  }
  return (
    <Button
      kind="secondary"
      title={t(
        hasVideo ? 'course.edit.chooseANewVideoLid' : 'course.edit.chooseAVideoFromYourDeviceLid',
      )}
      onPress={pick}
    />
  );
}

const styles = StyleSheet.create({
  estimate: { gap: 4, padding: 12, borderRadius: radius.m },
  sending: { gap: 8 },
  track: { height: 8, borderRadius: 4, overflow: 'hidden' },
  sent: { height: 8, borderRadius: 4 },
});
