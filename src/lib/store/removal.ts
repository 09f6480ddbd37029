/**
 * A member's removal without a lasting ban: the server needs a ban, which is lifted at once. If the
 * app is closed in between, the next start lifts it.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { claim, release } from '@/platform/tab-claims';
import { isRefusal } from '../api-error';
import { ask } from '../ask';
import { carryOut, insist } from '../carry-out';
import { logPage } from '../community-log';
import { flushWrites, keptMap } from '../db';
import type { AuditEventRecord } from '../records';
import { toastResult } from '../toast';
import { synced } from './events';
import { sessionSet } from './session/session-memory';
import { state } from './state';

interface Removal {
  chatId: string;
  uid: string;
  /** The newest entry of the community's log before the ban, if there was one. */
  after?: string;
}

const removals = keptMap<Removal>('removals');

/** Removals that this tab is working on. */
const underWay = sessionSet<string>();

async function newestEntry(chatId: string): Promise<string | undefined> {
  const log = await logPage(chatId).catch(() => null);
  return log?.events[0]?.id;
}

/** The log's bans and unbans since the entry `after`. */
async function bansSince({ chatId, after }: Removal): Promise<AuditEventRecord[]> {
  const bans: AuditEventRecord[] = [];
  for (let before: string | undefined; ;) {
    const { events, next } = await logPage(chatId, before);
    const end = events.findIndex(({ id }) => id === after);
    const newer = end < 0 ? events : events.slice(0, end);
    bans.push(...newer.filter(({ kind }) => kind === 'ban' || kind === 'unban'));
    if (end >= 0 || !next) return bans;
    before = next;
  }
}

/** Retries for as long as the connection is down. */
const letBackIn = (member: { id: string; uid: string }, isSilent = false) =>
  carryOut('POST /chats/:id/members/:uid/unban', member, { patience: Infinity, isSilent });

/** Lifts the ban of this removal, but not a later one by somebody else. Null if there is none. */
async function liftOwn(
  removal: Removal,
  isSilent = false,
): Promise<{ name: string; isLifted: boolean } | null> {
  const { chatId, uid } = removal;
  const { users } = await ask('GET /chats/:id/banned', { id: chatId });
  const person = users.find(({ id }) => id === uid);
  if (!person) return null;
  const { name } = person;
  const bans = (await bansSince(removal)).filter(({ target }) => target?.name === name);
  const isOwn = ({ kind, actor }: AuditEventRecord) =>
    kind === 'ban' && actor.name === state().me?.name;
  const isLifted = bans.length > 0 && bans.every(isOwn); // a repeated call may be logged twice
  if (isLifted) await letBackIn({ id: chatId, uid }, isSilent);
  return { name, isLifted };
}

/** Returns false if the member stays banned: by somebody else's wish, or for lack of rights. */
export async function removeMember(chatId: string, uid: string): Promise<boolean> {
  const member = { id: chatId, uid };
  const [{ users }, after] = await Promise.all([
    ask('GET /chats/:id/banned', { id: chatId }),
    newestEntry(chatId),
  ]);
  if (users.some(({ id }) => id === uid)) return false;
  const key = `${chatId} ${uid}`;
  const removal = { chatId, uid, after };
  underWay.add(key);
  void claim(key);
  removals.put(key, removal);
  await flushWrites().catch(() => undefined);
  try {
    let isSure = true;
    let lost: unknown;
    try {
      const onRepeat = () => {
        isSure = false;
      };
      await carryOut('POST /chats/:id/members/:uid/ban', member, { onRepeat });
    } catch (error) {
      if (isRefusal(error)) {
        // A repeated ban gets a 404 if the first one worked; the member would stay banned.
        const ban = error.status === 404 ? await insist(() => liftOwn(removal)) : null;
        if (!ban) throw error;
        return ban.isLifted;
      }
      lost = error; // the ban may have worked all the same
    }
    try {
      if (isSure && !lost) {
        await letBackIn(member);
        return true;
      }
      // Somebody else may have set a lasting ban before this one arrived.
      const ban = await insist(() => liftOwn(removal), undefined, { patience: Infinity });
      if (ban) return ban.isLifted;
    } catch (error) {
      if (isRefusal(error)) return false;
      throw error;
    }
    if (lost) throw lost;
    return true;
  } finally {
    removals.forget(key);
    underWay.delete(key);
    release(key);
  }
}

async function finish(removal: Removal): Promise<void> {
  const ban = await liftOwn(removal, true);
  if (ban && !ban.isLifted)
    toastResult(t('chat.info.isStillBanned', { name: localizeDisplayName(ban.name) }), 'err');
}

/** Finishes a removal of an earlier run, unless another tab is doing so. */
async function resume(key: string, removal: Removal): Promise<void> {
  if (underWay.has(key)) return;
  underWay.add(key);
  try {
    if (!(await claim(key))) return;
    await finish(removal);
    removals.forget(key);
  } catch (error) {
    if (isRefusal(error)) removals.forget(key);
  } finally {
    underWay.delete(key);
    release(key);
  }
}

synced.on(() => {
  for (const [key, removal] of removals.all()) void resume(key, removal);
});
