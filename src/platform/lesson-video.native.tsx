import { useEventListener } from 'expo';
import { useVideoPlayer, type VideoSource, type VideoTrack, VideoView } from 'expo-video';
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { AppState, StyleSheet } from 'react-native';
import type { LessonVideoProps } from './lesson-video';

export type { LessonVideoControl, LessonVideoProps, PlaybackSample } from './lesson-video';

const heightOf = ({ size }: VideoTrack) => size.height;

/** The address of the stream's best variant up to the chosen height. */
function limited(tracks: readonly VideoTrack[], quality: LessonVideoProps['quality']) {
  if (typeof quality !== 'number') return undefined;
  const fitting = tracks.filter(({ url, size }) => !!url && size.height <= quality);
  return fitting.sort((a, b) => heightOf(b) - heightOf(a))[0]?.url ?? undefined;
}

/** The player may have been released with its screen. */
const attempt = (action: () => void) => {
  try {
    action();
  } catch {
    // nothing left to control
  }
};

/** Plays a lesson's video with the system's controls, except those that lead out of the lesson. */
export function NativeLessonVideo(props: LessonVideoProps) {
  const { ref, uri, contentType, headers, startAt, autoplay, quality, onSample, onError } = props;
  const source = (address: string): VideoSource => ({
    uri: address,
    headers,
    contentType: contentType as 'hls' | 'progressive',
    useCaching: false,
  });
  const player = useVideoPlayer(source(uri), (made) => {
    made.timeUpdateEventInterval = 1;
    made.staysActiveInBackground = false;
    made.allowsExternalPlayback = false;
    made.showNowPlayingNotification = false;
  });
  /** How to resume when the new source is ready; null after that. */
  const next = useRef<{ at: number; plays: boolean } | null>({ at: startAt, plays: autoplay });
  useImperativeHandle(ref, () => ({
    pause() {
      if (next.current) next.current.plays = false;
      attempt(() => player.pause());
    },
  }));
  const start = () => {
    const begin = next.current;
    if (!begin) return;
    next.current = null;
    if (begin.at > 0) player.seekBy(begin.at - player.currentTime);
    if (begin.plays && AppState.currentState === 'active') player.play();
  };
  const startIfReady = useEffectEvent(() => {
    if (player.status === 'readyToPlay') start();
  });
  useEffect(() => startIfReady(), [player]);

  /** The variants of the whole stream. A single variant lists only itself. */
  const tracks = useRef<readonly VideoTrack[]>([]);
  const shown = useRef(uri);
  const choose = useEffectEvent(() => {
    if (shown.current === uri) tracks.current = player.availableVideoTracks;
    const address = limited(tracks.current, quality) ?? uri;
    if (address === shown.current) return;
    shown.current = address;
    next.current = { at: player.currentTime, plays: player.playing };
    player.replaceAsync(source(address)).catch(() => onError());
  });
  useEffect(() => attempt(() => choose()), [quality]);

  useEventListener(player, 'statusChange', ({ status }) => {
    if (status === 'readyToPlay') start();
    if (status === 'error') onError();
  });
  const tell = (position: number, playing: boolean, done = false) => {
    if (next.current === null) onSample({ position, duration: player.duration, playing, done });
  };
  useEventListener(player, 'playingChange', ({ isPlaying }) => tell(player.currentTime, isPlaying));
  useEventListener(player, 'timeUpdate', ({ currentTime }) => tell(currentTime, player.playing));
  useEventListener(player, 'playToEnd', () => tell(player.currentTime, false, true));
  return (
    <VideoView
      player={player}
      nativeControls
      fullscreenOptions={{ enable: false }}
      allowsPictureInPicture={false}
      contentFit="contain"
      style={styles.video}
    />
  );
}

const styles = StyleSheet.create({ video: { width: '100%', height: '100%' } });
