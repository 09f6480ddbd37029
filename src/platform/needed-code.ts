import { isOutdated } from './reload';

/** The server has a newer build, and the user has been told. */
export class OutdatedPage extends Error {}

let offerNewest = (): void => undefined;

/** Sets what happens when code is missing because the server has a newer build. */
export const followMissing = (listener: () => void): void => {
  offerNewest = listener;
};

/** Wraps an `import()` that the user waits for, except those of screens. */
export async function needed<Code>(code: Promise<Code>): Promise<Code> {
  try {
    return await code;
  } catch (error) {
    if (!(await isOutdated())) throw error;
    offerNewest();
    throw new OutdatedPage();
  }
}
