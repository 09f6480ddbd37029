import { claim, release } from '@/platform/sqlite-tabs';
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
import { pause, untilHeard } from './until-heard';

/** A text for later that was sent without success: the server may have it all the same. */
interface Attempt {
  id: string;
  chatId: string;
  text: string;
  reply: number | null;
  sendAt: number;
  /** When other words or another time took its place. It is deleted at the server, also if it arrives late. */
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

/** No list promises the id that a text went out with: it is known by its words and its time. */
const isOf =
  ({ text, sendAt }: Attempt) =>
  (message: ScheduledMessageRecord): boolean =>
    message.sender?.id === useStore.getState().me?.id &&
    message.send_at === sendAt &&
    sameText(message.text, text);

const isAmong = (some: readonly Attempt[]) => (message: ScheduledMessageRecord) =>
  some.some((one) => isOf(one)(message));

/** Those of them that the server has after all. */
export async function arrived(chatId: string, some: readonly Attempt[]) {
  if (some.length === 0) return [];
  const { scheduled } = await ask('GET /chats/:id/scheduled', { id: chatId });
  return scheduled.filter(isAmong(some));
}

/** Whoever has seen a text in the list knows of it: the next one that they write takes nothing's place. */
export const settleSeen = (chatId: string, seen: readonly ScheduledMessageRecord[]): void =>
  forgetAttempts(allIn(chatId).filter((one) => seen.some(isOf(one))));

/** Leaves alone what another tab is sending just now. */
async function replace(outdated: readonly Attempt[]): Promise<void> {
  const work = outdated.map(async (one) => {
    if (!(await claim(one.id))) return;
    release(one.id);
    if (attempts.get(one.id)) attempts.put(one.id, { replacedAt: dateNow(), ...one });
  });
  await Promise.all(work);
}

/** The server may still be at work on what isn't there yet: that is looked for again. */
export async function deleteReplaced(chatId: string, isSilent = false): Promise<void> {
  const found = await arrived(chatId, replacedIn(chatId));
  const replaced = replacedIn(chatId); // meanwhile one may have been scheduled again
  for (const { id } of found.filter(isAmong(replaced)))
    await carryOut('DELETE /chats/:id/scheduled/:sid', { id: chatId, sid: id }, { isSilent });
  const isOver = (one: Attempt) =>
    found.some(isOf(one)) || ageOf(one.replacedAt ?? 0) >= LONGEST_WORK_MS;
  forgetAttempts(replaced.filter(isOver));
  if (!replaced.every(isOver)) void pause(LONGEST_WORK_MS).then(() => seeToReplaced(chatId));
}

/** One that began before somebody left the chat and came back may still be on its way. */
const inTurnOf = <Answer>(chatId: string, work: () => Promise<Answer>): Promise<Answer> =>
  inTurn(`scheduling in ${chatId}`, work);

const seeToReplaced = (chatId: string): Promise<void> =>
  untilHeard(() => inTurnOf(chatId, () => deleteReplaced(chatId, true))).catch(() => undefined);

/**
 * Has the server post a text later, in the place of what was tried before it. Asked for again, even by somebody who was
 * away meanwhile, the same text for the same time has the same id and isn't scheduled twice.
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
    release(attempt.id); // also in doubt, or another tab couldn't replace it
  }
}

/** What couldn't be scheduled and is sent at once must not be posted later as well. */
export function giveUpScheduling(chatId: string, text: string): void {
  const given = allIn(chatId).filter((one) => one.text === text);
  if (given.length > 0) void replace(given).then(() => seeToReplaced(chatId));
}
