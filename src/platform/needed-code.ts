import { isOutdated } from './reload';

/** The user has been told. */
export class OutdatedPage extends Error {}

let offerNewest = (): void => undefined;

/** What to do when code is missing because the server has a newer build. */
export const followMissing = (listener: () => void): void => {
  offerNewest = listener;
};

/** For code that somebody waits for, other than a screen's. */
export async function needed<Code>(code: Promise<Code>): Promise<Code> {
  try {
    return await code;
  } catch (error) {
    if (!(await isOutdated())) throw error;
    offerNewest();
    throw new OutdatedPage();
  }
}
