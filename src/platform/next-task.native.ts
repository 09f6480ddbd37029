/**
 * Resolves from a timer without delay, so pending promise callbacks run first.
 */
export const nextTask = (): Promise<void> => new Promise((done) => setTimeout(done));
