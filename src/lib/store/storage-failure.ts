/**
 * Ignores the failure of a storage write that nobody awaits, and logs nothing in spite of its name:
 * the database is a cache, and the server has the data.
 */
export const logStorageFailure = (_error: unknown): void => undefined;
