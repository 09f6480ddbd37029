import { claim, release } from '@/platform/tab-claims';
import { ageOf, dateNow } from '@/platform/time';
import { randomUUID } from '@/platform/uuid';
import { isRefusal } from './api-error';
import { ask } from './ask';
import { carryOut, inTurn } from './carry-out';
import { flushWrites, keptMap } from './db';
import { sameText } from './deeds';
import { LONGEST_WORK_MS } from './doubt/kept-doubts';
import type { MessageRecord, ScheduledMessageRecord } from './records';
import { scheduleText, useStore } from './store';
import { pause, untilAnswered } from './until-answered';

/** A scheduled text whose request failed. The server may have it anyway. */
interface Attempt {
  id: string;
  chatId: string;
  text: string;
  reply: number | null;
  sendAt: number;
  /** When another text or time replaced it. The server's copy is then deleted, even a late one. */
  replacedAt?: number;
}

const attempts = keptMap<Attempt>('scheduling');

const allIn = (chatId: string): Attempt[] =>
  attempts.all().flatMap(([, one]) => (one.chatId === chatId ? [one] : []));

const replacedIn = (chatId: string): Attempt[] =>
  allIn(chatId).filter(({ replacedAt }) => replacedAt !== undefined);

export const attemptsIn = (chatId: string): Attempt[] =>
  allIn(chatId).filter(({ replacedAt }) => replacedAt === undefined);

export const forgetAttempts = (known: readonly Attempt[]): void =>
  known.forEach(({ id }) => attempts.forget(id));

/** The server's list has no client ids, so a text is recognised by its sender, words and time. */
const isOf =
  ({ text, sendAt }: Attempt) =>
  (message: ScheduledMessageRecord): boolean =>
    message.sender?.id === useStore.getState().me?.id &&
    message.send_at === sendAt &&
    sameText(message.text, text);

const isAmong = (some: readonly Attempt[]) => (message: ScheduledMessageRecord) =>
  some.some((one) => isOf(one)(message));

/** The messages among `some` that the server has after all. */
export async function arrived(chatId: string, some: readonly Attempt[]) {
  if (some.length === 0) return [];
  const { scheduled } = await ask('GET /chats/:id/scheduled', { id: chatId });
  return scheduled.filter(isAmong(some));
}

/** The user has seen these texts in the list, so the next one doesn't replace them. */
export const forgetSeen = (chatId: string, seen: readonly ScheduledMessageRecord[]): void =>
  forgetAttempts(allIn(chatId).filter((one) => seen.some(isOf(one))));

/** Marks attempts as replaced, except those that another tab is sending right now. */
async function replace(outdated: readonly Attempt[]): Promise<void> {
  const work = outdated.map(async (one) => {
    if (!(await claim(one.id))) return;
    release(one.id);
    if (attempts.get(one.id)) attempts.put(one.id, { replacedAt: dateNow(), ...one });
  });
  await Promise.all(work);
}

/**
 * Deletes replaced texts that have reached the server. Looks again later for the others: the server
 * may still be working on them.
 */
export async function deleteReplaced(chatId: string, isSilent = false): Promise<void> {
  const found = await arrived(chatId, replacedIn(chatId));
  const replaced = replacedIn(chatId); // meanwhile one may have been scheduled again
  for (const { id } of found.filter(isAmong(replaced)))
    await carryOut('DELETE /chats/:id/scheduled/:sid', { id: chatId, sid: id }, { isSilent });
  const isOver = (one: Attempt) =>
    found.some(isOf(one)) || ageOf(one.replacedAt ?? 0) >= LONGEST_WORK_MS;
  forgetAttempts(replaced.filter(isOver));
  if (!replaced.every(isOver)) void pause(LONGEST_WORK_MS).then(() => retryDeletion(chatId));
}

/** One at a time per chat: a call from before the user left and rejoined may still be running. */
const inTurnOf = <Answer>(chatId: string, work: () => Promise<Answer>): Promise<Answer> =>
  inTurn(`scheduling in ${chatId}`, work);

const retryDeletion = (chatId: string): Promise<void> =>
  untilAnswered(() => inTurnOf(chatId, () => deleteReplaced(chatId, true))).catch(() => undefined);

/**
 * Schedules a text and replaces what was tried before it. A retry of the same text for the same
 * time has the same id, even after a restart, so it isn't scheduled twice.
 */
export async function scheduleInPlace(
  chatId: string,
  { text, sendAt, replyTo }: { text: string; sendAt: number; replyTo: MessageRecord | null },
): Promise<void> {
  const reply = replyTo?.seq ?? null;
  const earlier = allIn(chatId);
  const again = earlier.find(
    (one) => one.text === text && one.reply === reply && one.sendAt === sendAt,
  );
  const attempt: Attempt = { id: again?.id ?? randomUUID(), chatId, text, reply, sendAt };
  void claim(attempt.id);
  attempts.put(attempt.id, attempt);
  try {
    await replace(earlier.filter((one) => one !== again));
    await inTurnOf(chatId, async () => {
      await deleteReplaced(chatId);
      await flushWrites().catch(() => undefined);
      await scheduleText(chatId, { ...attempt, replyTo });
    });
    if (!attempts.get(attempt.id)?.replacedAt) forgetAttempts([attempt]);
  } catch (error) {
    if (isRefusal(error)) forgetAttempts([attempt]);
    throw error;
  } finally {
    release(attempt.id); // after a lost answer too: otherwise another tab couldn't replace it
  }
}

/** For a text that is sent now because scheduling failed: it must not be posted again later. */
export function giveUpScheduling(chatId: string, text: string): void {
  const given = allIn(chatId).filter((one) => one.text === text);
  if (given.length > 0) void replace(given).then(() => retryDeletion(chatId));
}
