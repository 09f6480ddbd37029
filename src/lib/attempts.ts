interface Attempts {
  most: number;
  /** The first pause; each one after it is longer by as much. */
  pauseMs: number;
  /** Throws once nobody wants the outcome any more. */
  checkWanted: () => void;
  /** Trying again won't help. */
  isFinal?: (error: unknown) => boolean;
  /** Ends a pause. */
  signal?: AbortSignal;
}

function pause(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    signal?.addEventListener('abort', end);
  });
}

/** For the parts of a large file: tries a few times before it fails, as most breaks of a connection are short. */
export async function inAttempts<Answer>(
  call: () => Promise<Answer>,
  { most, pauseMs, checkWanted, isFinal, signal }: Attempts,
): Promise<Answer> {
  for (let attempt = 1; ; attempt += 1) {
    checkWanted();
    try {
      return await call();
    } catch (error) {
      checkWanted();
      if (attempt === most || isFinal?.(error)) throw error;
      await pause(pauseMs * attempt, signal);
    }
  }
}
