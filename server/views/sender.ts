/*
 * Decides how the sender of a message appears to a given reader. Anonymous senders get an id and a
 * name derived from a hash of the chat and the account, so nothing has to be stored and the same
 * person looks different in another chat. Other senders are looked up in the chat and the world.
 */
import { createHash } from 'node:crypto';
import type { SenderRecord, UserRecord } from '../../src/lib/records';
import { TEXTS } from '../texts';
import type { Account, Chat, World } from '../world';

/** Stays the same within a chat, and doesn't reveal the account. */
const anonymousId = (chat: Chat, account: string) =>
  `anon_${createHash('sha256').update(`${chat.id}:${account}`).digest('hex').slice(0, 12)}`;
/**
 * Skips "anon_" and reads six hex digits as a number from 1000 to 9999: ffffff is 16777215, which
 * leaves 1215 and gives 2215. Two members can share a number, so tell them apart by id.
 */
const alias = (chat: Chat, account: string) =>
  `عضو ${(parseInt(anonymousId(chat, account).slice(5, 11), 16) % 9000) + 1000}`;

export function identityFor(chat: Chat, account: string, reader: string) {
  const name = alias(chat, account);
  // Readers get their own real id back, so their anonymous messages can still be matched to them.
  return { id: account === reader ? account : anonymousId(chat, account), name, alias: name };
}

export function senderFor(
  world: World,
  chat: Chat,
  sender: string,
  anonymous: boolean,
  reader: string,
): SenderRecord {
  // Has to return before the lookups below, since a title, role or account name would give the
  // sender away.
  if (anonymous)
    return { ...identityFor(chat, sender, reader), title: '', role: 'member', anon: true };
  const member = chat.members.get(sender);
  const account = world.accounts.get(sender);
  // A sender without a member record still gets a valid result: no title and the plain member
  // role.
  return {
    id: sender,
    name: !account || account.deleted ? TEXTS.deletedAccount : account.name,
    title: member?.title ?? '',
    role: member?.role ?? 'member',
  };
}

/**
 * An anonymous sender has an empty title, so this falls through to the alias.
 */
export const shownName = (sender: SenderRecord) => sender.title || sender.name;

/** An account as everybody may see it. */
export const userRecord = (
  world: World,
  { id, name, username, avatar }: Account,
): Required<UserRecord> & { username: string } => ({
  id,
  name,
  username,
  avatar: world.picture(avatar),
});
