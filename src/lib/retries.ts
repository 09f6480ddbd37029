interface Retries {
  most: number;
  /** The first pause. Each further one is longer by the same time. */
  pauseMs: number;
  /** Throws if the result isn't wanted any more. */
  checkWanted: () => void;
  /** Whether a retry won't help. */
  isFinal?: (error: unknown) => boolean;
  /** Cuts a pause short. */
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

/** Retries the part of a large file a few times, since most connection losses are short. */
export async function withRetries<Answer>(
  call: () => Promise<Answer>,
  { most, pauseMs, checkWanted, isFinal, signal }: Retries,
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
