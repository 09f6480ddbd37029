import { askForLink, type DeviceLink } from './api/device-link';
import { addInvite } from './api/joining';
import { unfinishedUploads } from './api/media';
import { leave } from './api/member';
import { clearHistory } from './api/message';
import { pay } from './api/payment';
import { vote } from './api/poll';
import { openRequest } from './api/private-request';
import { setReaction } from './api/reaction';
import { openSession } from './api/sign-in';
import { ring } from './api/voice';
import {
  changed,
  chatChanged,
  type Draft,
  post,
  remove,
  rewrite,
  rightsChanged,
  store,
} from './posting';
import { tick } from './time';
import { identityFor, messageFor, type MessageView } from './views';
import {
  type Account,
  addAccount,
  addChat,
  type Chat,
  findMessage,
  type Member,
  type Message,
  newMember,
  type PrivateRequest,
  type VoiceCall,
  type World,
} from './world';

/** Events for tests that the app doesn't cause. Missing users, chats and members are created. */
export class Verbs {
  constructor(
    /** Everything the server knows; a test may read and change it. */
    readonly world: World,
  ) {}

  /**
   * The user of that name, created if missing: 'ann' is "Ann", @ann_user, ann@kelvor.test, id
   * "u_ann". `change` sets further fields, as in `server.user('ann', { platformAdmin: true })`.
   */
  user(name: string, change: Partial<Account> = {}): Account {
    const found = this.world.accounts.get(name) ?? this.world.accounts.get(`u_${name}`);
    const account =
      found ??
      addAccount(this.world, {
        id: `u_${name}`,
        name: name.charAt(0).toUpperCase() + name.slice(1),
        username: `${name.toLowerCase()}_user`,
      });
    return Object.assign(account, change);
  }

  /** The chat of that id, created if missing; `change` sets further fields. */
  chat(id: string, change: Partial<Chat> = {}): Chat {
    return Object.assign(this.world.chats.get(id) ?? addChat(this.world, { id }), change);
  }

  /**
   * Makes the user a member, or changes the membership, and notifies their devices:
   * `server.join('lobby', 'ann', { role: 'admin' })`,
   * `server.join('lobby', 'ann', { perms: ['approve'] })`.
   */
  join(chatId: string, name: string, change: Partial<Member> = {}): Member {
    const chat = this.chat(chatId);
    const { id } = this.user(name);
    let member = chat.members.get(id);
    if (!member) {
      member = newMember(id, change.role ?? 'member', this.world.now());
      member.lastRead = chat.messages.length;
      chat.members.set(id, member);
      if (change.role === 'owner') chat.createdBy = id;
      this.world.hub.toAccount(id, { type: 'joined' });
    }
    Object.assign(member, change);
    if (change.role || change.perms) rightsChanged(this.world, chat, id);
    else chatChanged(this.world, chat);
    return member;
  }

  /** Posts a message as the user. */
  write(chatId: string, name: string, text: string, more: Partial<Draft> = {}): Message {
    const chat = this.chat(chatId);
    const { id } = this.user(name);
    if (!chat.members.has(id)) this.join(chatId, name);
    return post(this.world, chat, { sender: id, text, ...more });
  }

  /**
   * Stores a history without notifying anybody: texts "1" to `count`, by each name in turn, a
   * minute apart, the last one now. `draft` changes single messages.
   */
  fill(
    chatId: string,
    names: string[],
    count: number,
    draft: (seq: number) => Partial<Draft> = () => ({}),
  ) {
    const chat = this.chat(chatId);
    const ids = names.map((name) => this.join(chatId, name).account);
    const start = this.world.now() - count * 60_000;
    for (let i = 1; i <= count; i += 1)
      store(this.world, chat, {
        sender: ids[i % ids.length]!,
        text: String(i),
        createdAt: start + i * 60_000,
        ...draft(i),
      });
  }

  /** Sends a member's private request to a group's team. `change` sets its other fields. */
  writeToTeam(
    chatId: string,
    name: string,
    text: string,
    change: Partial<PrivateRequest> = {},
  ): PrivateRequest {
    const { account } = this.join(chatId, name);
    return openRequest(this.world, this.chat(chatId), account, [text], change);
  }

  edit(chatId: string, seq: number, text: string) {
    rewrite(this.world, this.chat(chatId), this.message(chatId, seq), { text });
  }

  delete(chatId: string, seq: number) {
    remove(this.world, this.chat(chatId), this.message(chatId, seq));
  }

  hide(chatId: string, seq: number, hidden = true) {
    const message = this.message(chatId, seq);
    message.hidden = hidden;
    changed(this.world, this.chat(chatId), message);
  }

  react(chatId: string, seq: number, name: string, emoji: string | null) {
    const message = this.message(chatId, seq);
    setReaction(message, this.user(name).id, emoji);
    changed(this.world, this.chat(chatId), message);
  }

  /** Votes for options of a poll: 0 is the first. */
  vote(chatId: string, seq: number, name: string, options: number[]) {
    vote(this.world, this.chat(chatId), this.message(chatId, seq), this.user(name).id, options);
  }

  typing(chatId: string, name: string) {
    const chat = this.chat(chatId);
    const { id } = this.user(name);
    const shown = chat.members.get(id)?.anonymous
      ? identityFor(chat, id, '').name
      : this.user(name).name;
    this.world.hub.inChat(chatId, (reader) =>
      reader === id ? null : { type: 'typing', user: { name: shown } },
    );
  }

  /** Calls the other person in a direct chat. */
  ring(chatId: string, name: string): VoiceCall {
    return ring(this.world, this.chat(chatId), this.user(name).id);
  }

  /** Creates an invite link to the chat and returns its token. */
  invite(chatId: string, change?: Parameters<typeof addInvite>[2]): string {
    return addInvite(this.world, this.chat(chatId).id, change).token;
  }

  /**
   * Pays for a membership outside the app, valid after `takesMs`. Returns the payment's session.
   */
  pay(chatId: string, email: string, { takesMs = 0 } = {}): string {
    return pay(this.world, this.chat(chatId), email, { takesMs });
  }

  /** Another device of the user asks to be linked. */
  askForLink(
    name: string,
    deviceClass?: DeviceLink['deviceClass'],
    change?: Partial<DeviceLink>,
  ): DeviceLink {
    return askForLink(this.world, this.user(name).id, deviceClass, change);
  }

  /** Removes the user from the chat, as the team or the user's other device would. */
  kick(chatId: string, name: string, { banned = false } = {}) {
    const chat = this.chat(chatId);
    const { id } = this.user(name);
    if (banned) chat.banned.add(id);
    leave(this.world, chat, id);
  }

  /** The user clears the history on another device. */
  clearedBy(chatId: string, name: string) {
    const chat = this.chat(chatId);
    const member = this.join(chatId, name);
    clearHistory(this.world, chat, member);
    chatChanged(this.world, chat);
  }

  /** The user reads on another device. */
  readBy(chatId: string, name: string, seq = this.chat(chatId).messages.length) {
    const member = this.join(chatId, name);
    member.lastRead = Math.max(member.lastRead, seq);
    this.world.hub.toAccount(member.account, {
      type: 'read',
      chat_id: chatId,
      last_read_seq: member.lastRead,
    });
  }

  /** Signs the user in on a device, which signs out the last phone. Returns the session's token. */
  signIn(name: string, platform = 'android'): string {
    const on = { device: 'Test', device_id: `test_${name}`, platform };
    return openSession(this.world, this.user(name), on).token;
  }

  /** Moves the server's clock forward and does what is due. */
  later(ms: number) {
    this.world.ahead += ms;
    tick(this.world);
  }

  message(chatId: string, seq: number): Message {
    const message = findMessage(this.chat(chatId), seq);
    if (!message) throw new Error(`${chatId} has no message ${seq}`);
    return message;
  }

  /** The texts of a chat as the server holds them, private ones last. */
  textsIn(chatId: string): string[] {
    const { messages, privateMessages } = this.chat(chatId);
    return [...messages, ...privateMessages]
      .filter(({ kind }) => kind !== 'deleted')
      .map(({ text }) => text);
  }

  /** The ids of large videos that are only partly uploaded. */
  unfinishedUploads(): string[] {
    return unfinishedUploads(this.world);
  }

  /** A message as the server sends it to a user. */
  asSeenBy(name: string, chatId: string, seq: number): MessageView {
    return messageFor(this.world, this.chat(chatId), this.message(chatId, seq), this.user(name).id);
  }
}
