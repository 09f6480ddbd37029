/**
 * Work that runs in the page instead of the app, only in test builds: /?task=NAME. Its result is in
 * `window.taskResult`.
 */
import { databaseCases } from '../database-cases';

type Task = (query: URLSearchParams) => Promise<unknown>;

const tasks: Record<string, Task> = {
  databaseCases: async () =>
    databaseCases.map(({ name, steps }) => ({ name, steps: steps.length })),

  /** One step of a database case, in an app that has just started. */
  async database(query) {
    const step = databaseCases[Number(query.get('case'))]?.steps[Number(query.get('step'))];
    if (!step) throw new Error('no such step');
    await step(require('../../src/lib/db'));
    return 'ok';
  },
};

export async function runTask(): Promise<void> {
  const query = new URLSearchParams(location.search);
  const report = (taskResult: unknown) => Object.assign(window, { taskResult });
  try {
    report(await tasks[query.get('task') ?? '']!(query));
  } catch (error) {
    report(`failed: ${String(error)}`);
  }
}
