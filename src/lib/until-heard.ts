import { getToken } from './api';
import { isRefusal } from './api-error';

const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 16_000;

/**
 * For what the server has to hear, be it late: says it until there is an answer, or nobody to say it for any more. Tells
 * whether it was taken.
 */
export async function untilHeard(say: () => Promise<unknown>): Promise<boolean> {
  const session = getToken();
  for (let wait = FIRST_PAUSE_MS; ; wait = Math.min(wait * 2, LONGEST_PAUSE_MS)) {
    try {
      await say();
      return true;
    } catch (error) {
      if (isRefusal(error)) return false;
    }
    await new Promise((resolve) => setTimeout(resolve, wait));
    if (getToken() !== session) return false;
  }
}
