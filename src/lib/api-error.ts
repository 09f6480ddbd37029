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
