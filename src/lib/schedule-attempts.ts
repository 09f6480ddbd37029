import { ask } from './ask';
import { carryOut } from './carry-out';
import { keptMap } from './db';
import { sameText } from './deeds';
import type { ScheduledMessageRecord } from './records';
import { useStore } from './store';
import { untilHeard } from './until-heard';

interface Attempt {
  id: string;
  chatId: string;
  text: string;
  reply: number | null;
  sendAt: number;
}

const attempts = keptMap<Attempt>('scheduling');

/**
 * What was sent without success: the server may have it all the same. Asked for again, even by somebody who was
 * away meanwhile, a text has the same id and isn't scheduled twice; one that was corrected since takes the other's place.
 */
export const attemptsIn = (chatId: string): Attempt[] =>
  attempts.all().flatMap(([, one]) => (one.chatId === chatId ? [one] : []));

export const forgetAttempts = (known: readonly Attempt[]): void =>
  known.forEach(({ id }) => attempts.forget(id));

export const noteAttempt = (attempt: Attempt): void => attempts.put(attempt.id, attempt);

/** No list promises the id that a text went out with: it is known by its words and its time. */
const isOf =
  ({ text, sendAt }: Attempt) =>
  (message: ScheduledMessageRecord): boolean =>
    message.sender?.id === useStore.getState().me?.id &&
    message.send_at === sendAt &&
    sameText(message.text, text);

/** Those of them that the server has after all. */
export async function arrived(chatId: string, some: readonly Attempt[]) {
  if (some.length === 0) return [];
  const { scheduled } = await ask('GET /chats/:id/scheduled', { id: chatId });
  return scheduled.filter((message) => some.some((one) => isOf(one)(message)));
}

/** Whoever has seen a text in the list knows of it: the next one that they write takes nothing's place. */
export function settleSeen(chatId: string, seen: readonly ScheduledMessageRecord[]): void {
  forgetAttempts(attemptsIn(chatId).filter((one) => seen.some(isOf(one))));
}

export async function takeBack(
  chatId: string,
  outdated: readonly Attempt[],
  isSilent = false,
): Promise<void> {
  for (const { id } of await arrived(chatId, outdated))
    await carryOut('DELETE /chats/:id/scheduled/:sid', { id: chatId, sid: id }, { isSilent });
  forgetAttempts(outdated);
}

/** What couldn't be scheduled and is sent at once must not be posted later as well. */
export function giveUpScheduling(chatId: string, text: string): void {
  const given = attemptsIn(chatId).filter((one) => one.text === text);
  if (given.length === 0) return;
  untilHeard(() => takeBack(chatId, given, true)).catch(() => undefined);
}
