import { isRefusal } from '../../api-error';
import { sessionMap } from '../session/session-memory';

/** What there was before a call whose answer got lost. */
const inDoubt = sessionMap<string, unknown>();

interface Sending<Before> {
  /** Names what is sent: the next attempt has the same one. */
  key: string;
  before: Before;
  /** Whether the server has made it since. */
  isMade: (before: Before) => Promise<boolean>;
  send: () => Promise<unknown>;
}

/** For what the server would make twice. Where an answer got lost, the next attempt first looks whether it is there. */
export async function sendOnce<Before>({ key, before, isMade, send }: Sending<Before>) {
  const first = inDoubt.get(key) as Before | undefined;
  if (first === undefined || !(await isMade(first))) {
    try {
      await send();
    } catch (error) {
      if (!isRefusal(error)) inDoubt.set(key, first ?? before);
      throw error;
    }
  }
  inDoubt.delete(key);
}
