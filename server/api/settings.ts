/*
 * Changes how a group works: its general settings, its rules for private chats and its updates
 * channel. Each writing route checks the caller's rank, alters the chat object and then calls
 * `chatChanged`. Some changes reach into other chats: switching private chats off closes the
 * group's support chats, and dropping the updates channel empties it. The two PUT routes accept
 * one change per call.
 */
import type { PrivateSettingsRecord } from '../../src/lib/records';
import { demand, demandOwner, demandTeam, entered } from '../access';
import { flag, list, maybe, one, record, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { mistake, refuse, route } from '../router';
import { updatesTitle } from '../texts';
import { chatFor } from '../views';
import { addChat, type Chat, newMember, type World } from '../world';
import { logged } from './log';
import { cancelRequests } from './private-request';
import { closeSupport } from './support';

/**
 * The chat stores booleans, while clients send and get 0 or 1.
 */
const privateSettings = (chat: Chat): PrivateSettingsRecord => ({
  private_chat: chat.privateChat ? 1 : 0,
  private_msg: chat.privateMsg ? 1 : 0,
  private_to: chat.privateTo,
});

/** Groups whose updates channel was archived: they can't get another. */
const archived = new WeakSet<Chat>();

/**
 * A support chat points to its group through `parent` and the group keeps no list here, so all
 * chats of the world are searched.
 */
const supportChats = (world: World, group: Chat) =>
  [...world.chats.values()].filter((chat) => chat.support && chat.parent === group.id);

export const settingsRoutes = [
  route(
    'PUT',
    '/chats/:id/settings',
    {
      body: {
        member_perms: maybe(
          record({
            text: maybe(flag),
            media: maybe(flag),
            invite: maybe(flag),
            links: maybe(flag),
            polls: maybe(flag),
          }),
        ),
        slow_mode: maybe(one(0, 5, 10, 30, 60, 300, 600, 900, 1800, 3600, 86_400)),
        no_screenshots: maybe(flag),
        no_save: maybe(flag),
        emoji_mode: maybe(one('all', 'pack', 'none')),
        hide_members: maybe(flag),
        auto_delete: maybe(whole(0, 31_536_000)),
        reactions_mode: maybe(one('all', 'some', 'none')),
        reactions_allowed: maybe(list(text(1, 44), 0, 100)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      demand(member, 'edit_info');
      const { no_screenshots: shots, no_save: saving, auto_delete: deletion } = body;
      // `??` picks the first of the three that was sent, even if it is false or 0. Switching one
      // of them off therefore takes the owner, just like switching it on.
      if ((shots ?? saving ?? deletion) !== undefined) demandOwner(member);
      // `reactions_allowed` travels with `reactions_mode`, so the pair counts as one setting.
      const settings = Object.keys(body).filter((name) => name !== 'reactions_allowed');
      if (settings.length !== 1) mistake('one setting per call');
      // Either both are sent or neither. The `!` after `reactions_allowed` further down relies on
      // this.
      if ((body.reactions_mode === undefined) !== (body.reactions_allowed === undefined))
        mistake('"reactions_mode" and "reactions_allowed" go together');
      if (body.reactions_mode === 'some' && body.reactions_allowed!.length === 0)
        refuse(400, 'reactions_empty');
      if (body.member_perms) {
        if (Object.keys(body.member_perms).length !== 1) mistake('one permission per call');
        // Merged into a copy, so the old object stays as it was. { text: true, media: true } with
        // { media: false } gives { text: true, media: false }.
        chat.memberPerms = Object.assign({ ...chat.memberPerms }, body.member_perms);
      }
      if (body.reactions_mode !== undefined)
        chat.reactions = { mode: body.reactions_mode, allowed: body.reactions_allowed! };
      // From here on `??` keeps the old value of a setting that wasn't sent, but accepts false and
      // 0. With `||`, slow mode could never be switched back to 0.
      chat.slowMode = body.slow_mode ?? chat.slowMode;
      chat.noScreenshots = body.no_screenshots ?? chat.noScreenshots;
      chat.noSave = body.no_save ?? chat.noSave;
      chat.emojiMode = body.emoji_mode ?? chat.emojiMode;
      chat.hideMembers = body.hide_members ?? chat.hideMembers;
      chat.autoDelete = body.auto_delete ?? chat.autoDelete;
      // For reactions the log gets the mode alone, without the list of emoji. Any other setting is
      // logged as it was sent.
      const { reactions_mode: reactions, reactions_allowed: _, ...others } = body;
      const detail = reactions === undefined ? others : { reactions };
      logged(world, chat, member, 'settings', { detail });
      chatChanged(world, chat);
      return { chat: chatFor(world, chat, me) };
    },
  ),

  route('GET', '/chats/:id/private-settings', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    return privateSettings(chat);
  }),

  route(
    'PUT',
    '/chats/:id/private-settings',
    {
      body: {
        private_chat: maybe(one(0, 1)),
        private_msg: maybe(one(0, 1)),
        private_to: maybe(one('staff', 'coaches')),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandOwner(member);
      if (Object.keys(body).length !== 1) mistake('exactly one field');
      // Compared with undefined, because 0 is a real value here and switches the setting off.
      if (body.private_chat !== undefined) chat.privateChat = body.private_chat === 1;
      if (body.private_msg !== undefined) chat.privateMsg = body.private_msg === 1;
      chat.privateTo = body.private_to ?? chat.privateTo;
      // Switching private chats off also ends what is under way. Switching `private_msg` off has
      // no such effect.
      if (body.private_chat === 0) {
        cancelRequests(world, chat.id);
        // `supportChats` returns an array of its own, so the loop isn't disturbed if closing a
        // chat changes `world.chats`.
        for (const open of supportChats(world, chat)) closeSupport(world, open);
      }
      chatChanged(world, chat);
      return privateSettings(chat);
    },
  ),

  route('POST', '/chats/:id/updates-channel', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    if (archived.has(chat)) refuse(409, 'updates_channel_archived');
    // The right side runs only while there is no channel, so a repeated call returns the id of the
    // existing one.
    chat.updatesChannel ??= makeUpdatesChannel(world, chat).id;
    chatChanged(world, chat);
    return { updates_channel_id: chat.updatesChannel };
  }),

  route('DELETE', '/chats/:id/updates-channel', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    const channel = chat.updatesChannel ?? refuse(404, 'chat_not_found');
    // From now on the route above refuses this group. The mark hangs on the chat object and is
    // kept in memory only.
    archived.add(chat);
    chat.updatesChannel = null;
    // The order matters: people in the channel are told while their connections are open, then the
    // lines are cut, and the members are cleared last. The channel itself stays in `world.chats`.
    world.hub.inChat(channel, () => ({ type: 'kicked' }));
    world.hub.cut(4003, (line) => line.chat === channel);
    world.chats.get(channel)?.members.clear();
    chatChanged(world, chat);
  }),
];

/** Creates the group's updates channel, with all its members. */
export function makeUpdatesChannel(world: World, group: Chat): Chat {
  const channel = addChat(world, {
    id: world.newId('ch_'),
    kind: 'community',
    format: 'channel',
    title: updatesTitle(group.title),
    visibility: 'private',
    parent: group.id,
    createdBy: group.createdBy,
    furtherMembers: group.furtherMembers,
  });
  for (const { account, role, perms } of group.members.values()) {
    // Role and `perms` are taken from the group, and the rest is set up as for someone who joins
    // now. Nothing here keeps the two member lists in step afterwards.
    channel.members.set(account, { ...newMember(account, role, world.now()), perms });
    world.hub.toAccount(account, { type: 'joined' });
  }
  return channel;
}
