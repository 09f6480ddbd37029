/**
 * Taking a member out, who may join again: it takes a ban that is lifted at once. Where the app was closed between the
 * two, the next start finishes it.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isRefusal } from '../api-error';
import { ask } from '../ask';
import { carryOut } from '../carry-out';
import { flushWrites, followSetting, kvGet, kvSet } from '../db';
import type { AuditEventRecord } from '../records';
import { toast } from '../toast';
import { synced } from './notices';
import { sessionSet } from './session/session-memory';
import { state } from './state';

interface Removal {
  chatId: string;
  uid: string;
  /** The newest entry of the community's log before the ban, if there was one. */
  after?: string;
}

const KEY = 'removals';
followSetting(KEY, () => undefined); // or a tab would write away what another one has noted

const noted = (): Readonly<Record<string, Removal>> => kvGet(KEY) ?? {};

/** Those that this run of the app sees to. */
const underWay = sessionSet<string>();

function forget(key: string): void {
  const { [key]: gone, ...others } = noted();
  if (gone) kvSet(KEY, others);
}

async function newestEntry(chatId: string): Promise<string | undefined> {
  const log = await ask('GET /chats/:id/audit', { id: chatId, query: {} }).catch(() => null);
  return log?.events[0]?.id;
}

/** Who was banned, or let in again, since an entry of the log. */
async function bansSince({ chatId, after }: Removal): Promise<AuditEventRecord[]> {
  const bans: AuditEventRecord[] = [];
  for (let before: string | undefined; ;) {
    const { events, next } = await ask('GET /chats/:id/audit', { id: chatId, query: { before } });
    const end = events.findIndex(({ id }) => id === after);
    const newer = end < 0 ? events : events.slice(0, end);
    bans.push(...newer.filter(({ kind }) => kind === 'ban' || kind === 'unban'));
    if (end >= 0 || !next) return bans;
    before = next;
  }
}

/** However long the line is broken. */
const letBackIn = (member: { id: string; uid: string }) =>
  carryOut('POST /chats/:id/members/:uid/unban', member, { patience: Infinity });

/** False when they stay banned: somebody else wants them out for good, or the right to lift it has gone. */
export async function removeMember(chatId: string, uid: string): Promise<boolean> {
  const member = { id: chatId, uid };
  const [{ users }, after] = await Promise.all([
    ask('GET /chats/:id/banned', { id: chatId }),
    newestEntry(chatId),
  ]);
  if (users.some(({ id }) => id === uid)) return false;
  const key = `${chatId} ${uid}`;
  underWay.add(key);
  kvSet(KEY, { ...noted(), [key]: { chatId, uid, after } });
  await flushWrites().catch(() => undefined);
  try {
    let lost: unknown;
    try {
      await carryOut('POST /chats/:id/members/:uid/ban', member);
    } catch (error) {
      if (isRefusal(error)) throw error;
      lost = error; // they may be out all the same
    }
    try {
      await letBackIn(member);
    } catch (error) {
      if (isRefusal(error)) return false;
      throw error;
    }
    if (lost) throw lost;
    return true;
  } finally {
    forget(key);
    underWay.delete(key);
  }
}

/** Lifts the ban if it is the one that was meant to be lifted, and otherwise says that it holds. */
async function finish(removal: Removal): Promise<void> {
  const { chatId, uid } = removal;
  const { users } = await ask('GET /chats/:id/banned', { id: chatId });
  const person = users.find(({ id }) => id === uid);
  if (!person) return;
  const bans = (await bansSince(removal)).filter(({ target }) => target?.name === person.name);
  const isOwn = bans.length === 1 && bans[0]?.actor.name === state().me?.name;
  if (isOwn) await letBackIn({ id: chatId, uid });
  else toast(t('chat.info.isStillBanned', { name: localizeDisplayName(person.name) }), 'err');
}

synced.hear(() => {
  for (const [key, removal] of Object.entries(noted())) {
    if (underWay.has(key)) continue;
    underWay.add(key);
    finish(removal)
      .then(
        () => forget(key),
        (error: unknown) => isRefusal(error) && forget(key),
      )
      .finally(() => underWay.delete(key));
  }
});
