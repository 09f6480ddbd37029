import { ask } from './ask';
import { carryOut } from './carry-out';
import { followSetting, kvGet, kvSet } from './db';
import { sameText } from './deeds';
import type { ScheduledMessageRecord } from './records';
import { useStore } from './store';
import { untilHeard } from './until-heard';

interface Attempt {
  id: string;
  text: string;
  reply: number | null;
  sendAt: number;
}

type Attempts = Readonly<Record<string, readonly Attempt[]>>;

const KEY = 'scheduling';
followSetting(KEY, () => undefined); // or a tab would write away what another one has noted

/**
 * By chat, what was sent without success: the server may have it all the same. Asked for again, even by somebody who was
 * away meanwhile, a text has the same id and isn't scheduled twice; one that was corrected since takes the other's place.
 */
export const attemptsIn = (chatId: string): readonly Attempt[] =>
  kvGet<Attempts>(KEY)?.[chatId] ?? [];

function write(chatId: string, attempts: readonly Attempt[]): void {
  const { [chatId]: _, ...others } = kvGet<Attempts>(KEY) ?? {};
  kvSet(KEY, attempts.length > 0 ? { ...others, [chatId]: attempts } : others);
}

/** Those that others began meanwhile stay. */
export function forgetAttempts(chatId: string, known: readonly Attempt[]): void {
  const isKnown = new Set(known.map(({ id }) => id));
  const attempts = attemptsIn(chatId);
  const left = attempts.filter(({ id }) => !isKnown.has(id));
  if (left.length < attempts.length) write(chatId, left);
}

export function noteAttempt(chatId: string, attempt: Attempt): void {
  const others = attemptsIn(chatId).filter(({ id }) => id !== attempt.id);
  write(chatId, [...others, attempt]);
}

/** No list promises the id that a text went out with: it is known by its words and its time. */
const isOf =
  ({ text, sendAt }: Attempt) =>
  (message: ScheduledMessageRecord): boolean =>
    message.sender?.id === useStore.getState().me?.id &&
    message.send_at === sendAt &&
    sameText(message.text, text);

/** Those of them that the server has after all. */
export async function arrived(chatId: string, attempts: readonly Attempt[]) {
  if (attempts.length === 0) return [];
  const { scheduled } = await ask('GET /chats/:id/scheduled', { id: chatId });
  return scheduled.filter((message) => attempts.some((one) => isOf(one)(message)));
}

/** Whoever has seen a text in the list knows of it: the next one that they write takes nothing's place. */
export function settleSeen(chatId: string, seen: readonly ScheduledMessageRecord[]): void {
  forgetAttempts(
    chatId,
    attemptsIn(chatId).filter((one) => seen.some(isOf(one))),
  );
}

export async function takeBack(
  chatId: string,
  outdated: readonly Attempt[],
  isSilent = false,
): Promise<void> {
  for (const { id } of await arrived(chatId, outdated))
    await carryOut('DELETE /chats/:id/scheduled/:sid', { id: chatId, sid: id }, { isSilent });
  forgetAttempts(chatId, outdated);
}

/** What couldn't be scheduled and is sent at once must not be posted later as well. */
export function giveUpScheduling(chatId: string, text: string): void {
  const given = attemptsIn(chatId).filter((one) => one.text === text);
  if (given.length === 0) return;
  untilHeard(() => takeBack(chatId, given, true)).catch(() => undefined);
}
