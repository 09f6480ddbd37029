import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { getToken } from '@/lib/api';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { LessonPlayRecord } from '@/lib/records';
import type { PlaybackSample } from '@/platform/lesson-video';
import { dateNow } from '@/platform/time';
import { useOnceOnline } from '../../kit';

/** How long before its end a session is renewed, and the least time between two renewals. */
const AHEAD_MS = 20_000;
const SOONEST_MS = 5_000;
/** A timer can't wait longer: it would fire at once. */
const LATEST_MS = 2 ** 31 - 1;

interface Current {
  play: LessonPlayRecord;
  /** Where a new video starts, and whether it plays by itself. */
  startAt: number;
  autoplay: boolean;
  /** Counts restarts of the video, which may keep its address. */
  attempt: number;
}

export const loadPlay = (lessonId: string): Promise<LessonPlayRecord> =>
  ask('GET /lessons/:id/play', { id: lessonId });

/**
 * The session that a lesson is watched with. It is renewed before its end, and the video goes on
 * from its place.
 */
export function usePlaySession(
  first: LessonPlayRecord,
  startAt: number,
  last: () => PlaybackSample,
) {
  const [session, setSession] = useState<Current>({
    play: first,
    startAt,
    autoplay: true,
    attempt: 0,
  });
  const [failure, setFailure] = useState<unknown>(null);
  const error = failure === null ? null : errText(failure);
  const [isRenewing, setRenewing] = useState(false);
  const isRunning = useRef(false);

  /** `anew` restarts a failed video. `plays` starts it even if it was paused. */
  const renew = async (anew = false, plays = false) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setRenewing(true);
    const signedIn = getToken();
    try {
      const play = await loadPlay(first.lesson.id);
      if (getToken() !== signedIn) return;
      const { position, playing } = last();
      setSession((before) => {
        const neverBegan = anew && before.autoplay && position === before.startAt;
        return {
          play,
          startAt: position,
          autoplay: plays || playing || neverBegan,
          attempt: before.attempt + Number(anew),
        };
      });
      setFailure(null);
    } catch (reason) {
      setFailure(reason);
    } finally {
      isRunning.current = false;
      setRenewing(false);
    }
  };

  const isCutOff = failure instanceof ApiError && failure.code === 'offline';
  useOnceOnline(isCutOff, () => void renew());

  const expiresAt = session.play.expires_at;
  const renewInTime = useEffectEvent(() => void renew());
  useEffect(() => {
    if (expiresAt == null || error !== null) return undefined;
    // A new session can't have expired: the device's clock is wrong. It would renew endlessly.
    if (expiresAt <= dateNow()) return undefined;
    const due = expiresAt - AHEAD_MS;
    const wait = Math.min(LATEST_MS, Math.max(SOONEST_MS, due - dateNow()));
    const timer = setTimeout(() => renewInTime(), wait);
    const listener = AppState.addEventListener('change', (state) => {
      if (state === 'active' && dateNow() >= due) renewInTime();
    });
    return () => {
      clearTimeout(timer);
      listener.remove();
    };
  }, [error, expiresAt]);
  return { ...session, error, isRenewing, renew };
}

export type PlaySession = ReturnType<typeof usePlaySession>;
