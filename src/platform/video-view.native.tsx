import { useVideoPlayer, VideoView as PlayerView } from 'expo-video';
import type { VideoViewProps } from './video-view';

/** A video with the system's own controls, playing at once. */
export function VideoView({ uri, headers, style }: VideoViewProps) {
  const player = useVideoPlayer({ uri, headers, useCaching: false }, (made) => made.play());
  return <PlayerView player={player} nativeControls contentFit="contain" style={style} />;
}
