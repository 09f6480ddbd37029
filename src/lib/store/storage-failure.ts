/** For storage writes that nobody awaits: the database is a cache, the server has what was lost. */
export const logStorageFailure = (_error: unknown): void => undefined;
