/** For storage writes that aren't awaited: the database is a cache, and the server has the data. */
export const logStorageFailure = (_error: unknown): void => undefined;
