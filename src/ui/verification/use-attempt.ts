import { useEffect, useEffectEvent, useState } from 'react';
import { AppState } from 'react-native';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { VerifyAttemptRecord, VerifyNewsAnswer } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { steadyNow } from '@/platform/time';
import { useChange } from '../kit';

const FIRST_WAIT_MS = 4_000;
const LONGEST_WAIT_MS = 30_000;
/** After this time without a message, it stops asking. */
const PATIENCE_MS = 600_000;

/** Whether a message with the code may arrive at any time. Other codes are checked on demand. */
const comesByMessage = ({ provider: { method, inbox } }: VerifyAttemptRecord): boolean =>
  method === 'dm_code' || (method === 'bio_code' && !!inbox);

interface Start {
  provider: string;
  target: string;
  location: string;
}

/** A verification code, from its request to its result. */
export function useAttempt() {
  const [attempt, setAttempt] = useState<VerifyAttemptRecord | null>(null);
  const [isBusy, change] = useChange();

  // Fetches the communities that the server opens for verified users.
  const isVerified = attempt?.status === 'verified';
  useEffect(() => {
    if (isVerified) void sync(true);
  }, [isVerified]);

  const take = ({ attempt: { status, code, provider } }: VerifyNewsAnswer) =>
    setAttempt(
      (held) =>
        held && {
          ...held,
          status,
          code: code ?? held.code,
          provider: provider ?? held.provider,
        },
    );
  useNews(attempt, take);
  const drop = () => setAttempt(null);
  return {
    attempt,
    isBusy,
    start: (wish: Start) =>
      void change(() => carryOut('POST /verify/start', { body: wish }), {
        done: ({ attempt: begun }) => setAttempt(begun),
      }),
    check: (id: string, place: { location: string; content_url: string }) =>
      void change(() => carryOut('POST /verify/attempts/:id/check', { id, body: place }), {
        done: take,
        failed: (error, stays) => {
          if (stays()) toast(errText(error), 'err');
          // Returns to where a new code can be requested.
          if (error instanceof ApiError && error.code === 'attempt_expired') drop();
        },
      }),
    drop,
  };
}

/** Asks for the result while a message with the code may arrive, less and less often. */
function useNews(
  attempt: VerifyAttemptRecord | null,
  onNews: (answer: VerifyNewsAnswer) => void,
): void {
  const tell = useEffectEvent(onNews);
  const awaited = attempt?.status === 'pending' && comesByMessage(attempt) ? attempt.id : undefined;
  useEffect(() => {
    if (awaited === undefined) return undefined;
    const since = steadyNow();
    let wait = FIRST_WAIT_MS;
    let timer: ReturnType<typeof setTimeout>;
    let isOver = false;
    const look = async () => {
      if (steadyNow() - since > PATIENCE_MS) return;
      if (AppState.currentState === 'active') {
        const answer = await ask('GET /verify/attempts/:id', { id: awaited }).catch(() => null);
        if (isOver) return;
        if (answer && answer.attempt.status !== 'pending') {
          tell(answer);
          return;
        }
      }
      wait = Math.min(wait * 1.5, LONGEST_WAIT_MS);
      timer = setTimeout(() => void look(), wait);
    };
    timer = setTimeout(() => void look(), wait);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [awaited]);
}
