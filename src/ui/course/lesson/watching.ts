import { getToken } from '@/lib/api';
import { ask } from '@/lib/ask';
import type { PlaybackSample } from '@/platform/lesson-video';
import { steadyNow } from '@/platform/time';
import { reportProgress } from '../progress';

/** A longer step between two samples is a jump, and doesn't count as watched. */
const LONGEST_STEP_S = 3;
const BEAT_MS = 30_000;
const REPORT_MS = 15_000;

export interface Watching {
  /** The player's last sample. */
  last: () => PlaybackSample;
  /** `isPlaying` counts only while the app is in front. */
  take: (sample: PlaybackSample, isInFront: boolean) => void;
  /** Called when nothing plays any more. */
  rest: () => void;
  /** Reports the progress to the server, if there was any since the last report. */
  report: () => void;
}

/** Follows one lesson: tells the server that it plays, and how many seconds were really watched. */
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
