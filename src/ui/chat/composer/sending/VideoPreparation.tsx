/*
 * Shows how far a video on its way to the chat has come, in a locked sheet. VideoOnItsWay
 * subscribes to the job's store and hands the state down; VideoPreparation draws it, and its
 * buttons call back into the job, whose next state redraws the sheet. Nothing is drawn while there
 * is no video or it is just being copied.
 */
import { useEffect, useRef } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { t, type TextKey } from '@/i18n';
import { percentage } from '@/i18n/format';
import { Button, focusInPage, Sheet, Txt } from '../../../kit';
import { useTheme } from '../../../kit/look/theme';
import type { VideoJob, VideoState } from './video-job';
import { StorageOffer } from './VideoLimit';

/**
 * A kind added to VideoState fails to compile until it has a title here; 'copying' is left out
 * because it shows no sheet.
 */
const TITLES = {
  preparing: 'media.preparingVideo',
  uploading: 'media.uploadingVideo',
  paused: 'media.uploadPaused',
  finishing: 'media.uploadFinishing',
} satisfies Record<Exclude<VideoState['kind'], 'copying'>, TextKey>;

export interface VideoPreparationProps {
  state: VideoState | null;
  onResume: () => void;
  onCancel: () => void;
}

/** Reads the progress itself, so that the composer doesn't render with each step. */
export function VideoOnItsWay({ job }: { job: VideoJob }) {
  const state = useStore(job.state, ({ video }) => video);
  return (
    <VideoPreparation
      state={state}
      onResume={() => void job.resume()}
      onCancel={() => job.cancel()}
    />
  );
}

/** The progress of a video being sent, with buttons to resume or cancel. */
export function VideoPreparation({ state, onResume, onCancel }: VideoPreparationProps) {
  const theme = useTheme();
  if (!state || state.kind === 'copying') return null;
  const { kind } = state;
  // Kept within 0 and 1 because it becomes both a width and a percentage: 1.02 gives 1, so the bar
  // stops at 100%.
  const part = Math.min(1, Math.max(0, state.part));
  const title = t(TITLES[kind]);
  return (
    <Sheet
      open
      locked // a touch outside would discard minutes of work
      onClose={onCancel}
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        kind !== 'finishing' && (
          <>
            {kind === 'paused' && <Button title={t('media.resumeUpload')} onPress={onResume} />}
            <Button kind="secondary" title={t('common.cancel')} onPress={onCancel} />
          </>
        )
      }
    >
      <Title key={kind} text={title} />
      {kind === 'preparing' ? (
        <ActivityIndicator color={theme.accent} />
      ) : (
        <View
          role="progressbar"
          aria-label={title}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={Math.round(part * 100)}
          style={[styles.track, { backgroundColor: theme.surface2 }]}
        >
          <View style={[styles.done, { backgroundColor: theme.accent, width: `${part * 100}%` }]} />
        </View>
      )}
      <Txt dim={2} center aria-live="polite">
        {percentage(Math.round(100 * part))}
      </Txt>
      <StorageOffer />
    </Sheet>
  );
}

/** Takes the focus, because the button that had it may be gone. */
function Title({ text }: { text: string }) {
  const place = useRef<View>(null);
  // Runs once per mount, and the key at the call makes each kind a new mount. From 'paused' to
  // 'uploading' the resume button goes and the new title gets the focus, while progress within
  // 'uploading' leaves the focus alone.
  useEffect(() => focusInPage(place.current), []);
  return (
    <View ref={place} tabIndex={-1}>
      <Txt w="bold" size={17} center>
        {text}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { gap: 14, paddingHorizontal: 20, paddingTop: 12, paddingBottom: 16 },
  track: { height: 6, borderRadius: 3, overflow: 'hidden' },
  done: { height: '100%', borderRadius: 3 },
});
