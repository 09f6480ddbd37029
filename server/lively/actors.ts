import { clearInterval, setInterval } from 'node:timers';
import { WebSocket } from 'ws';
import { canPost, supportIsOpen } from '../access';
import { setReaction } from '../api/reaction';
import { isInCall, ring } from '../api/voice';
import { ticketFor } from '../meetings';
import { changed, post } from '../posting';
import { type Chat, lastMessage, type Message, type World } from '../world';
import { languageOf } from './cast';
import { ANSWERS, DIALOGUES, type Language } from './dialogues';

const BEAT_MS = 1000;
const ASKS_FOR_CALL = /call me|appelle-moi|llámame|اتصل بي/i;
const CALL_MS = 60_000;
const any = <T>(items: readonly T[]): T => items[Math.floor(Math.random() * items.length)]!;

/** Members live their lives: they answer those who are signed in, talk among themselves, and react. */
export function startActors(world: World): () => void {
  const due: { at: number; act: () => void }[] = [];
  const answered = new Set<Message>();
  const later = (ms: number, act: () => void) => due.push({ at: world.now() + ms, act });
  const guests = () =>
    new Set([...world.sessions.values()].filter((s) => !s.ended).map((s) => s.account));
  /** Those who may write here and whom nobody plays. */
  const locals = (chat: Chat) => {
    const real = guests();
    const writers = [...chat.members.values()].filter((member) => canPost(world, chat, member));
    return writers.filter(({ account }) => account !== chat.bot && !real.has(account));
  };

  /** Somebody types for a while, then the text is there. */
  function say(
    chat: Chat,
    sender: string,
    text: string,
    wait: number,
    replyTo: number | null = null,
  ) {
    const name = world.accounts.get(sender)?.name ?? '';
    for (let ms = wait; ms < wait + 4000; ms += 2500)
      later(ms, () => world.hub.inChat(chat.id, () => ({ type: 'typing', user: { name } })));
    later(wait + 4500, () => {
      if (chat.members.has(sender)) post(world, chat, { sender, text, replyTo });
    });
  }

  /** Rings the other one of a direct chat, and waits in the meeting for a while. Whoever is busy isn't rung. */
  function callBack(chat: Chat, account: string) {
    const isBusy = [...chat.members.keys()].some((id) => isInCall(world, id));
    if (isBusy) return;
    const { id } = ring(world, chat, account);
    const phone = new WebSocket(ticketFor(world, { meeting: id, account, isHost: false }));
    later(CALL_MS, () => phone.close());
  }

  function answer(chat: Chat, message: Message) {
    answered.add(message);
    const others = locals(chat);
    if (others.length === 0 || (chat.support && !supportIsOpen(world, chat))) return;
    if (chat.kind === 'dm' && ASKS_FOR_CALL.test(message.text))
      return void later(1500, () => callBack(chat, others[0]!.account));
    if (message.askBot && chat.bot !== null)
      return say(chat, chat.bot, 'سؤال جيد! ستجد الجواب في الرسالة المثبتة.', 500, message.seq);
    const asked = [...message.mentions.keys()].find((id) => others.some((m) => m.account === id));
    const sender = asked ?? any(others).account;
    if (Math.random() < 0.4)
      later(1500, () => {
        setReaction(
          message,
          sender,
          chat.reactions.mode === 'some' ? any(chat.reactions.allowed) : '❤️',
        );
        changed(world, chat, message);
      });
    const reply = asked !== undefined || Math.random() < 0.3 ? message.seq : null;
    say(chat, sender, any(ANSWERS[languageOf(sender)]), 1500 + Math.random() * 3000, reply);
  }

  function chatter(chat: Chat) {
    const others = locals(chat);
    if (others.length < 2) return;
    const language: Language = languageOf(any(others).account);
    const speakers = others.filter(({ account }) => languageOf(account) === language);
    any(DIALOGUES[language])
      .slice(0, 3)
      .forEach((text, i) => say(chat, speakers[i % speakers.length]!.account, text, i * 9000));
  }

  const beat = setInterval(() => {
    const now = world.now();
    for (const entry of due.splice(0))
      if (entry.at <= now) entry.act();
      else due.push(entry);
    const real = guests();
    const lively = [...world.chats.values()].filter(
      (chat) => chat.kind !== 'saved' && [...chat.members.keys()].some((id) => real.has(id)),
    );
    for (const chat of lively) {
      const last = lastMessage(chat);
      if (!last || last.kind === 'system' || last.createdAt < now - 60_000) continue;
      if (real.has(last.sender) && !answered.has(last)) answer(chat, last);
    }
    const groups = lively.filter(
      (chat) => !chat.support && chat.kind !== 'dm' && chat.format === 'group',
    );
    if (groups.length > 0 && Math.random() < 1 / 40) chatter(any(groups));
  }, BEAT_MS);
  return () => clearInterval(beat);
}
