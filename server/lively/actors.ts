/*
 * Makes the members nobody is signed in as behave as if they were there: they answer, react, chat,
 * call back and join voice rooms. One timer drives it all, a beat per second. `answer` and
 * `chatter` don't act at once but queue deeds in `due` through `later`, and a following beat runs
 * those whose time has come. The beat also hangs up calls, fills rooms and looks for new messages
 * from signed-in users. `startActors` returns the function that stops all this.
 */
import { clearInterval, setInterval } from 'node:timers';
import { WebSocket } from 'ws';
import { supportIsOpen } from '../access';
import { checkRight } from '../api/message';
import { setReaction } from '../api/reaction';
import { isInCall, ring } from '../api/voice';
import { ticketFor } from '../meetings';
import { changed, post } from '../posting';
import { type Chat, lastMessage, type Message, type World } from '../world';
import { admit } from './admission';
import { isGuest, languageIn, speaksIn } from './cast';
import { ANSWERS, talksIn } from './dialogues';
import { type Audience, newAudience } from './voice-room';

const BEAT_MS = 1000;
/** Talks in chats that nobody has open are rare: each message shows a notice over the screen. */
const QUIET_BEATS = 150;
const ASKS_FOR_CALL = /call me|appelle-moi|llámame|اتصل بي/i;
const CALL_MS = 60_000;
/** The number of members who come to a voice room. */
const IN_ROOM = 4;
/** A talk isn't repeated within this many messages, about two screens. */
const LATEST = 20;
/**
 * An empty list gives `undefined` in spite of the type, so callers need at least one item.
 */
const any = <T>(items: readonly T[]): T => items[Math.floor(Math.random() * items.length)]!;

/** Lets members answer signed-in users, talk among themselves, and react. */
export function startActors(world: World): () => void {
  let due: { at: number; chat: Chat; account: string; act: () => void }[] = [];
  let phones: { caller: string; until: number; line: WebSocket }[] = [];
  const rooms = new Map<Chat, Audience>();
  // Holds the message objects themselves, so that a message that is still the last one at the next
  // beat isn't answered again.
  const answered = new Set<Message>();
  // Messages from before this moment get no answer, so a prepared history doesn't set off replies.
  const start = world.now();

  const isSignedIn = (account: string) =>
    [...world.sessions.values()].some((session) => session.account === account && !session.ended);
  const isPlayed = (chat: Chat, account: string) =>
    chat.members.has(account) && !isSignedIn(account);

  /** Prefers others to guests: a user may sign in as a guest, and find texts not their own. */
  function playedIn(chat: Chat): string[] {
    // The bot is left out, as it speaks just when a message asks for it.
    const all = [...chat.members.keys()].filter((id) => id !== chat.bot && isPlayed(chat, id));
    const locals = all.filter((id) => !isGuest(id));
    return locals.length > 0 ? locals : all;
  }
  const nativesIn = (chat: Chat) => playedIn(chat).filter((id) => speaksIn(chat, id));

  /** Acts for the member after a while, unless they sign in or leave before. */
  const later = (ms: number, chat: Chat, account: string, act: () => void) =>
    due.push({ at: world.now() + ms, chat, account, act });

  // `checkRight` reports a refusal by throwing, which becomes `false` here. The account has to be
  // a member.
  function mayWrite(chat: Chat, account: string): boolean {
    try {
      checkRight(world, chat, chat.members.get(account)!, 'text', '');
      return true;
    } catch {
      return false;
    }
  }

  /** Shows a member typing, then posts the text. */
  function say(
    chat: Chat,
    sender: string,
    text: string,
    wait: number,
    replyTo: number | null = null,
  ) {
    const name = world.accounts.get(sender)?.name ?? '';
    // The right to write is checked when each step runs, not when it is queued, since it may be
    // lost during the wait.
    const saying = (ms: number, act: () => void) =>
      later(ms, chat, sender, () => mayWrite(chat, sender) && act());
    // Two typing notices, then the text. With a wait of 1500 they come at 1500 and 4000 ms, and
    // the post at 6000.
    for (let ms = wait; ms < wait + 4000; ms += 2500)
      saying(ms, () => world.hub.inChat(chat.id, () => ({ type: 'typing', user: { name } })));
    saying(wait + 4500, () => {
      chat.members.get(sender)!.lastSentAt = world.now();
      post(world, chat, { sender, text, replyTo });
    });
  }

  function react(chat: Chat, account: string, message: Message) {
    const { mode, allowed } = chat.reactions;
    // Checked on running, because the message may have been deleted since the reaction was queued.
    if (mode === 'none' || message.kind === 'deleted') return;
    setReaction(message, account, mode === 'some' ? any(allowed) : '❤️');
    changed(world, chat, message);
  }

  /** Calls the other person in a direct chat, unless one is busy, and waits for a while. */
  function callBack(chat: Chat, caller: string) {
    const isBusy = [...chat.members.keys()].some((id) => isInCall(world, id));
    if (isBusy) return;
    const { id } = ring(world, chat, caller);
    const line = new WebSocket(ticketFor(world, { meeting: id, account: caller, isHost: false }));
    // Without a listener, an `error` event on the socket would be thrown and could end the
    // process.
    line.on('error', () => undefined);
    phones.push({ caller, until: world.now() + CALL_MS, line });
  }

  function answer(chat: Chat, message: Message) {
    // Marked before the early returns, so a message that nobody can answer isn't tried again at
    // each beat.
    answered.add(message);
    const others = playedIn(chat);
    if (others.length === 0 || (chat.support && !supportIsOpen(world, chat))) return;
    if (chat.kind === 'dm' && ASKS_FOR_CALL.test(message.text))
      return void later(1500, chat, others[0]!, () => callBack(chat, others[0]!));
    if (message.askBot && chat.bot !== null)
      return say(chat, chat.bot, 'سؤال جيد! ستجد الجواب في الرسالة المثبتة.', 500, message.seq);
    // A mentioned member answers in person; otherwise a random one who speaks the chat's language,
    // or failing that, whoever is there.
    const asked = [...message.mentions.keys()].find((id) => id !== chat.bot && isPlayed(chat, id));
    const natives = nativesIn(chat);
    const sender = asked ?? any(natives.length > 0 ? natives : others);
    if (Math.random() < 0.4) later(1500, chat, sender, () => react(chat, sender, message));
    // In a channel, members may react but don't write.
    if (chat.format === 'channel') return;
    const reply = asked !== undefined || Math.random() < 0.3 ? message.seq : null;
    const text = any(ANSWERS[languageIn(chat, sender)]);
    say(chat, sender, text, 1500 + Math.random() * 3000, reply);
  }

  function chatter(chat: Chat) {
    const natives = nativesIn(chat).filter((id) => mayWrite(chat, id));
    // Needs two speakers, and waits while anything is queued for this chat, so that talks and
    // answers don't run into each other.
    if (natives.length < 2 || due.some((deed) => deed.chat === chat)) return;
    const latest = chat.messages.slice(-LATEST).map(({ text }) => text);
    const talks = talksIn(chat, languageIn(chat, natives[0]!)).filter(
      ([line]) => !latest.includes(line!),
    );
    if (talks.length === 0) return;
    const first = Math.floor(Math.random() * natives.length);
    // Lines start 9 seconds apart and take 4.5 to appear, so they're posted after 4.5, 13.5 and
    // 22.5 seconds, in order.
    any(talks)
      .slice(0, 3)
      .forEach((text, i) => say(chat, natives[(first + i) % natives.length]!, text, i * 9000));
  }

  /** Lets members join a live voice room, its owner first. */
  function fillRoom(chat: Chat) {
    const audience = rooms.get(chat) ?? newAudience(world, chat);
    rooms.set(chat, audience);
    const owner = isPlayed(chat, chat.createdBy) ? [chat.createdBy] : [];
    const people = [...new Set([...owner, ...nativesIn(chat)])];
    // The set drops an owner listed twice but keeps them first, so the cut to four can't lose
    // them. Without a room everybody leaves.
    audience.keep(chat.room ? people.slice(0, IN_ROOM) : []);
  }

  function endCalls(isOver: (phone: (typeof phones)[number]) => boolean) {
    for (const { line } of phones.filter(isOver)) line.close();
    phones = phones.filter((phone) => !isOver(phone));
  }

  const beat = setInterval(() => {
    const now = world.now();
    const ready = due.filter(({ at }) => at <= now);
    // Taken out of the queue before any deed runs, so what those deeds queue themselves isn't
    // lost.
    due = due.filter(({ at }) => at > now);
    for (const { chat, account, act } of ready) if (isPlayed(chat, account)) act();
    admit(world, start, isPlayed);
    endCalls(({ caller, until }) => until <= now || isSignedIn(caller));
    // Chats whose room has closed are visited too, or their audience would never be sent away.
    for (const chat of world.chats.values()) if (chat.room || rooms.has(chat)) fillRoom(chat);
    const lively = [...world.chats.values()].filter(
      (chat) => chat.kind !== 'saved' && [...chat.members.keys()].some(isSignedIn),
    );
    for (const chat of lively) {
      const last = lastMessage(chat);
      // Just the last message counts, if it is under a minute old and was written after the start.
      if (!last || last.kind === 'system' || last.createdAt <= Math.max(start, now - 60_000))
        continue;
      if (isSignedIn(last.sender) && !answered.has(last)) answer(chat, last);
    }
    const groups = lively.filter(
      (chat) => !chat.support && chat.kind !== 'dm' && chat.format === 'group',
    );
    const open = groups.filter((chat) =>
      [...chat.members.keys()].some((id) => world.hub.isOpen(id, chat.id)),
    );
    // At one beat per second this is about one try every 30 seconds for all open chats together,
    // and one every 150 for the groups overall.
    if (open.length > 0 && Math.random() < 1 / 30) chatter(any(open));
    if (groups.length > 0 && Math.random() < 1 / QUIET_BEATS) chatter(any(groups));
  }, BEAT_MS);
  // Queued deeds are dropped, since no beat is left to run them; calls and rooms need closing by
  // hand.
  return () => {
    clearInterval(beat);
    endCalls(() => true);
    for (const audience of rooms.values()) audience.keep([]);
  };
}
