/*
 * Plays a video in expo-video's native player, which sends the headers itself. The parent steers
 * it through `ref`, effects copy the changing props to the player, and the player's events report
 * back through the callbacks.
 */
import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView as PlayerView } from 'expo-video';
import { useEffect, useImperativeHandle } from 'react';
import type { VideoViewProps } from './video-view';

export type { VideoControl, VideoViewProps } from './video-view';

const TOLD_EVERY_S = 0.25;

/** The player may have been released with its screen. */
const attempt = (action: () => void) => {
  // Calls on a released player throw, for example when a parent pauses it while its screen is
  // closing.
  try {
    action();
  } catch {
    // nothing left to control
  }
};

export function VideoView(props: VideoViewProps) {
  const { ref, uri, headers, rate = 1, loops = false, controls = false, style } = props;
  const { onPlaying, onTime, onError } = props;
  const player = useVideoPlayer({ uri, headers, useCaching: false }, (made) => {
    made.timeUpdateEventInterval = TOLD_EVERY_S;
  });
  useImperativeHandle(ref, () => ({
    play: () => attempt(() => player.play()),
    pause: () => attempt(() => player.pause()),
    seek: (to) => attempt(() => void (player.currentTime = to)),
  }));
  // `player` is a dependency because a new source brings a new player, which starts without this
  // rate and loop setting.
  useEffect(() => {
    attempt(() => Object.assign(player, { playbackRate: rate, loop: loops }));
  }, [player, rate, loops]);
  useEventListener(player, 'playingChange', ({ isPlaying }) => onPlaying?.(isPlaying));
  useEventListener(player, 'timeUpdate', ({ currentTime }) =>
    onTime?.(currentTime, player.duration),
  );
  // Tells the duration once the source has loaded, so that a paused video has it before playback
  // moves the time.
  useEventListener(player, 'sourceLoad', ({ duration }) => onTime?.(player.currentTime, duration));
  useEventListener(player, 'statusChange', ({ status }) => status === 'error' && onError?.());
  return (
    <PlayerView player={player} nativeControls={controls} contentFit="contain" style={style} />
  );
}
