/** The error of every server call. Its message is its code. */
export class ApiError extends Error {
  constructor(
    /** The answer's HTTP status; 0 when no answer came. */
    readonly status: number,
    readonly code: string,
    /** What it means depends on the code. */
    readonly detail?: unknown,
  ) {
    super(code);
    this.name = 'ApiError';
  }
}

/** For a success that isn't the server's, as when a hotel's network answers with its own page: it confirms nothing. */
export const badAnswer = () => new ApiError(0, 'bad_answer');

/** Who asks may not see it, or no longer: what is shown of it has to go. */
export const isDenied = (error: unknown): boolean =>
  error instanceof ApiError && [401, 403, 404].includes(error.status);

const WITHOUT_SERVER_CODE = ['server_error', 'upload_failed'];

/**
 * The server itself said no, so asking again won't help. A refusal without a code of its own comes from
 * something in between (a hotel's login page, a proxy) and passes; only "too large" is believed of anybody.
 */
export const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  error.status >= 400 &&
  error.status < 500 &&
  (error.status === 413 || !WITHOUT_SERVER_CODE.includes(error.code));
