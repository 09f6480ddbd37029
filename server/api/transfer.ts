/*
 * Hands a community to another member in two calls. The first names the heir and sends a code to
 * the owner's own mailbox; the second checks that code and swaps the roles. Between them the
 * choice waits in heirsOf, one entry per chat, so naming someone else replaces the earlier heir.
 */
import { demandOwner, entered } from '../access';
import { text } from '../checks';
import { rightsChanged } from '../posting';
import { caller, refuse, route } from '../router';
import { inWorld, PERMISSIONS } from '../world';
import { OFFICIAL_CHAT } from './chat';
import type { Mailbox } from './sign-in';

/** Chat -> the next owner, until the current one has entered the code. */
const heirsOf = inWorld(() => new Map<string, { owner: string; heir: string }>());

/** Transfers a community once its owner has entered a code from the mailbox. */
export const transferRoutes = (mailbox: Mailbox) => [
  route('POST', '/chats/:id/transfer', { body: { username: text(1, 40) } }, (call) => {
    const { world, me, at, body } = call;
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    if (chat.id === OFFICIAL_CHAT) refuse(403, 'forbidden');
    const username = body.username.replace(/^@/, '').toLowerCase();
    const heir = [...chat.members.keys()]
      .map((id) => world.accounts.get(id)!)
      .find((account) => account.username === username);
    if (!heir || heir.id === me) return refuse(404, 'not_member');
    mailbox.send(caller(call).email, world.now());
    heirsOf(world).set(chat.id, { owner: me, heir: heir.id });
    return { to: { name: heir.name, username: heir.username } };
  }),

  route('POST', '/chats/:id/transfer/confirm', { body: { code: text(6, 6) } }, (call) => {
    const { world, me, at, body } = call;
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    const named = heirsOf(world).get(chat.id);
    // Covers both a missing entry and one made by a different owner.
    if (named?.owner !== me) return refuse(410, 'code_expired');
    // The heir may have left the chat since being named.
    const heir = chat.members.get(named.heir) ?? refuse(404, 'not_member');
    // The result isn't used, so a wrong code has to throw here, before any role changes.
    mailbox.check(caller(call).email, body.code, world.now());
    heirsOf(world).delete(chat.id);
    // Each gets a separate copy of the permissions, so later edits to one don't reach the other.
    // The former owner stays on as an admin.
    Object.assign(heir, { role: 'owner', perms: [...PERMISSIONS] });
    Object.assign(member, { role: 'admin', perms: [...PERMISSIONS] });
    chat.createdBy = heir.account;
    for (const { account } of [heir, member]) rightsChanged(world, chat, account);
  }),
];
