import { useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { dropMediaFocus, takeMediaFocus } from '@/lib/media-focus';
import type { LessonVideoControl, PlaybackSample } from '@/platform/lesson-video';
import { useScreenFocus } from '../../kit';
import { followLesson } from './watching';

const isActive = () => AppState.currentState === 'active';

/**
 * Controls the lesson's video, in any player. Other media pause for it, and it pauses when its
 * screen or the app is left. Reports to the server what was watched.
 */
export function useWatching(lessonId: string, startAt: number, length: number) {
  const video = useRef<LessonVideoControl>(null);
  const [start] = useState(() => ({
    position: startAt,
    duration: length,
    playing: false,
    done: false,
  }));
  /** In whole seconds, so that it renders only once a second. */
  const [shown, setShown] = useState({
    position: Math.floor(startAt),
    duration: Math.floor(length),
  });
  const [watching] = useState(() => followLesson(lessonId, start));
  const [lead] = useState(() => ({ pause: () => video.current?.pause() }));

  const take = (sample: PlaybackSample) => {
    if (sample.playing) takeMediaFocus(lead);
    watching.take(sample, isActive());
    const position = Math.floor(sample.position);
    const duration = Math.floor(sample.duration);
    setShown((old) =>
      old.position === position && (duration === 0 || old.duration === duration)
        ? old
        : { position, duration: duration || old.duration },
    );
  };

  const isInFront = useScreenFocus();
  useEffect(() => {
    if (isInFront) return;
    lead.pause();
    watching.rest();
  }, [isInFront, lead, watching]);
  useEffect(() => {
    const listener = AppState.addEventListener('change', (state) => {
      if (state === 'active') return;
      lead.pause();
      watching.rest();
      watching.report();
    });
    return () => {
      listener.remove();
      watching.rest();
      watching.report();
      dropMediaFocus(lead);
    };
  }, [lead, watching]);
  return { video, take, pause: lead.pause, last: watching.last, shown };
}
