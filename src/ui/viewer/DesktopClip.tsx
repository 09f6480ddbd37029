/*
 * Plays one video with the player's built-in controls and lays the watermark across it. `useVideo`
 * supplies both the ref for the player and `lead`, which starts playback and is told when the
 * picture really runs. The request headers come from `useViewedMedia`. A playback error shows up
 * only as a toast, and the player stays in place.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { useViewedMedia } from '@/lib/media-cache';
import { toast } from '@/lib/toast';
import { VideoView } from '@/platform/video-view';
import { Txt } from '../kit';
import { useVideo } from './use-video';

interface DesktopClipProps {
  uri: string;
  protectedMedia: boolean;
  /** Who is watching, written over the picture. */
  watermark: string;
}

/** A video on a computer, with the player's own controls. Screen recording can't be blocked. */
export function DesktopClip({ uri, protectedMedia, watermark }: DesktopClipProps) {
  const { video, lead } = useVideo();
  const { headers } = useViewedMedia(uri, { protected: protectedMedia });
  // Runs on mount and again when `uri` changes, so the next video also starts if the component is
  // reused.
  useEffect(() => lead.play(), [lead, uri]);
  return (
    <View style={styles.fill}>
      <VideoView
        ref={video}
        uri={uri}
        headers={headers}
        controls
        onPlaying={(isPlaying) => isPlaying && lead.hasStarted()}
        onError={() => toast(t('media.viewerUnavailable'), 'err')}
        style={styles.fill}
      />
      {watermark !== '' && (
        <View aria-hidden style={styles.watermark}>
          <Txt size={13} color="rgba(255,255,255,0.45)" numberOfLines={1}>
            {watermark}
          </Txt>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { width: '100%', height: '100%' },
  watermark: { position: 'absolute', top: '25%', start: 24, end: 24, pointerEvents: 'none' },
});
