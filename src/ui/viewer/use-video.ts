import { useEffect, useRef, useState } from 'react';
import { dropMediaFocus, takeMediaFocus } from '@/lib/media-focus';
import type { VideoControl } from '@/platform/video-view';

/** Controls a video that plays only while no other media does. */
export function useVideo() {
  const video = useRef<VideoControl>(null);
  const [lead] = useState(() => {
    const player = { pause: () => video.current?.pause() };
    return {
      ...player,
      play: () => {
        if (takeMediaFocus(player)) video.current?.play();
      },
      /** Call it when the player's own controls may have started the video. */
      hasStarted: () => takeMediaFocus(player),
      leave: () => dropMediaFocus(player),
    };
  });
  useEffect(() => lead.leave, [lead]);
  return { video, lead };
}
