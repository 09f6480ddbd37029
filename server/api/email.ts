/*
 * Lets an account link further email addresses, look at the groups an address opens, and unlink it
 * again. Adding takes two calls: the first checks the address and mails a code, the second checks
 * the code and only then saves the address. Unlinking also makes the account leave the groups that
 * the address had opened, so the client must first name exactly those groups.
 */
import { list, maybe, text } from '../checks';
import { caller, refuse, route } from '../router';
import type { World } from '../world';
import { leave } from './member';
import { enterPaid, openedBy } from './payment';
import { EMAIL, type Mailbox } from './sign-in';

const MOST = 5;

/**
 * Looks at primary and linked addresses alike, by exact match, so callers must pass lower case, as
 * the add route does.
 */
const owner = (world: World, email: string) =>
  [...world.accounts.values()].find(
    (account) => account.email === email || account.moreEmails.includes(email),
  );

/** Further addresses of an account, each proven by a code. */
export const emailRoutes = (mailbox: Mailbox) => [
  route('GET', '/me/emails', {}, (call) => {
    const { email, moreEmails, name, username } = caller(call);
    return {
      primary: email,
      emails: moreEmails.map((other) => ({ email: other })),
      max: MOST,
      needs_profile: name === '' || username === '',
    };
  }),

  route('POST', '/me/emails', { body: { email: text() } }, (call) => {
    const account = caller(call);
    const email = call.body.email.toLowerCase();
    if (!EMAIL.test(email) || email.length > 200) refuse(400, 'bad_email');
    if (account.name === '' || account.username === '') refuse(403, 'profile_first');
    if (email === account.email) refuse(409, 'email_is_primary');
    if (account.moreEmails.includes(email)) refuse(409, 'email_already_added');
    // The caller's own addresses were ruled out above, so a match here belongs to another account.
    const other = owner(call.world, email);
    if (other) refuse(409, other.email === email ? 'email_has_account' : 'email_linked_elsewhere');
    if (account.moreEmails.length >= MOST) refuse(409, 'too_many_emails');
    // Nothing is saved on the account yet; the address has to come back with its code.
    mailbox.send(email, call.world.now());
  }),

  route(
    'POST',
    '/me/emails/verify',
    { body: { email: text(), code: text(0, 20), chat_id: maybe(text(1, 64)) } },
    (call) => {
      const { world, body, me } = call;
      const email = body.email.toLowerCase();
      // The result isn't read, so a wrong code has to end the call inside check, before the
      // address is saved.
      mailbox.check(email, body.code, world.now());
      const { moreEmails } = caller(call);
      if (!moreEmails.includes(email)) moreEmails.push(email);
      // Runs after the address is saved, so that it can take the new one into account, and before
      // the membership is read for the answer.
      const joined = enterPaid(world, me);
      const chat = body.chat_id === undefined ? undefined : world.chats.get(body.chat_id);
      return { member: chat?.members.has(me) ?? false, joined };
    },
  ),

  route('GET', '/me/emails/preview', { query: { email: text() } }, (call) => {
    const { world, me, query } = call;
    if (!caller(call).moreEmails.includes(query.email)) refuse(404, 'email_not_found');
    return { groups: openedBy(world, query.email, me).map(({ id, title }) => ({ id, title })) };
  }),

  route('POST', '/me/emails/remove', { body: { email: text(), groups: list(text()) } }, (call) => {
    const { world, me } = call;
    const account = caller(call);
    const { email, groups } = call.body;
    if (!account.moreEmails.includes(email)) refuse(404, 'email_not_found');
    // Must be worked out while the address is still linked.
    const lost = openedBy(world, email, me);
    // Equal length and full inclusion mean that the client saw the current list: if the address
    // opens A and B but only A was named, the call is refused and nothing changes.
    const isAgreed = lost.length === groups.length && lost.every(({ id }) => groups.includes(id));
    if (!isAgreed) refuse(409, 'groups_changed');
    account.moreEmails = account.moreEmails.filter((other) => other !== email);
    for (const chat of lost) leave(world, chat, me);
  }),
];
