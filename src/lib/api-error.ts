/** The error of every server call. Its message is its code. */
export class ApiError extends Error {
  constructor(
    /** The response's HTTP status; 0 when there was no response. */
    readonly status: number,
    readonly code: string,
    /** Its meaning depends on the code. */
    readonly detail?: unknown,
  ) {
    super(code);
    this.name = 'ApiError';
  }
}

/** For a success status that isn't the server's, as from a captive portal: nothing was done. */
export const badAnswer = () => new ApiError(0, 'bad_answer');

/** The user may not see it, or not any more: remove what is shown of it. */
export const isDenied = (error: unknown): boolean =>
  error instanceof ApiError && [401, 403, 404].includes(error.status);

const WITHOUT_SERVER_CODE = ['server_error', 'upload_failed'];

/**
 * Whether the server itself refused, so that a retry won't help. A refusal without a server code
 * comes from something in between, such as a captive portal or a proxy, and is temporary. Only "too
 * large" (413) counts from anyone.
 */
export const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  error.status >= 400 &&
  error.status < 500 &&
  (error.status === 413 || !WITHOUT_SERVER_CODE.includes(error.code));
