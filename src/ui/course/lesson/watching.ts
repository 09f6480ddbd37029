import { getToken } from '@/lib/api';
import { ask } from '@/lib/ask';
import type { PlaybackSample } from '@/platform/lesson-video';
import { steadyNow } from '@/platform/time';
import { reportProgress } from '../progress';

/** Further ahead or back was a jump, and not watched. */
const LONGEST_STEP_S = 3;
const BEAT_MS = 30_000;
const REPORT_MS = 15_000;

export interface Watching {
  /** What the player told last. */
  last: () => PlaybackSample;
  /** `isPlaying` counts only while the app is in front. */
  take: (sample: PlaybackSample, isInFront: boolean) => void;
  /** Nothing plays any more. */
  rest: () => void;
  /** Tells the server how far the lesson was watched, if anything was since the last time. */
  report: () => void;
}

/** Follows one lesson: tells the server while it plays, and which seconds were really watched. */
export function followLesson(lessonId: string, start: PlaybackSample): Watching {
  let last = start;
  let watched = 0;
  let hasPlayed = false;
  let hasMoved = false;
  let reportedAt: number | null = null;
  let told = { playing: false, at: 0 };
  let beats: Promise<unknown> = Promise.resolve();

  const beat = (playing: boolean) => {
    const now = steadyNow();
    if (playing === told.playing && !(playing && now - told.at >= BEAT_MS)) return;
    told = { playing, at: now };
    const session = getToken();
    beats = beats.then(async () => {
      if (getToken() !== session) return;
      await ask('PUT /lessons/:id/heartbeat', { id: lessonId, body: { playing } }).catch(
        () => undefined,
      );
    });
  };

  const report = (done = false) => {
    if (!hasMoved && !done) return;
    reportedAt = steadyNow();
    const { position: pos, duration } = last;
    void reportProgress(lessonId, { pos, duration: duration || start.duration, watched, done });
    watched = 0;
    hasMoved = false;
  };

  return {
    last: () => last,
    take(sample, isInFront) {
      beat(sample.playing && isInFront);
      const step = sample.position - last.position;
      if (last.playing && step > 0 && step <= LONGEST_STEP_S) watched += step;
      hasPlayed ||= sample.playing;
      hasMoved ||= step !== 0 && hasPlayed;
      last = sample;
      reportedAt ??= steadyNow();
      if (sample.done || steadyNow() - reportedAt > REPORT_MS) report(sample.done);
    },
    rest: () => beat(false),
    report: () => report(),
  };
}
