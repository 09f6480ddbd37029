/*
 * Holds the things that can happen in a random story, each with a weight, and draws one of them by
 * name. An act gets the story and a source of chance, does its work and returns a line for the
 * log; undefined means that it doesn't fit the present state. Random choices come from `chance`
 * alone, so the same numbers in the same state choose the same things. Calls to the app are mostly
 * started without waiting for them, so acts overlap. What the user does passes through a guard
 * that signs in or returns to the app first; faults and other people's acts happen regardless.
 */
import type { MessageRecord } from '@/lib/records';
import { type Chance, oneOf } from './clockwork';
import { MEMBERS, type Person, type Story } from './story';

/** Something that can happen. Returns its text for the log, or undefined if it can't happen now. */
type Act = (story: Story, chance: Chance) => string | undefined | Promise<string | undefined>;

/**
 * A whole number from 1 to `most`, for a chance below 1: with `most` 3, a chance of 0.5 gives 1 +
 * floor(1.5) = 2. With `most` 0 it still gives 1.
 */
const upTo = (chance: Chance, most: number) => 1 + Math.floor(chance() * most);

/** A chat of the user, mostly the one on screen. */
const someChat = ({ state, chats }: Story, chance: Chance) =>
  state.openChatId && chats.includes(state.openChatId) && chance() < 0.7
    ? state.openChatId
    : oneOf(chance, chats);

/**
 * Picks among the last 12 loaded messages of the open chat that pass the test, and returns the
 * chat along with it. Without an open chat or a fitting message it returns undefined, which
 * callers turn into an empty list so that they can take it apart.
 */
function ofOpenChat(
  { state }: Story,
  chance: Chance,
  test: (message: MessageRecord) => boolean,
): [string, MessageRecord] | undefined {
  const chat = state.openChatId;
  const message = chat && oneOf(chance, (state.msgs[chat] ?? []).filter(test).slice(-12));
  return message ? [chat, message] : undefined;
}

/**
 * A message without a `seq` has no place on the server yet, so it can't be edited or deleted
 * there.
 */
const isOwn = (story: Story) => (message: MessageRecord) =>
  message.seq !== null && message.kind === 'text' && message.sender.id === `u_${story.person}`;
const isFailed = (message: MessageRecord) => message.seq === null && message.status === 'failed';

type Send = Parameters<Story['write']>[1];
const writeText = (story: Story, chat: string) =>
  story.write(chat, (app, text) => app.sendText(chat, text));

/**
 * Sending stands here twice, so it is hit in 2 of 8 draws. `*` stands beside the single calls as a
 * choice of its own.
 */
const CALLS = [
  '*',
  'GET /sync',
  'GET /me',
  'POST /chats/:id/messages',
  'POST /chats/:id/messages',
  'GET /chats/:id/messages',
  'POST /chats/:id/read',
  'POST /media',
];

/**
 * The number before each act is its weight, relative to the sum over all three tables and not to
 * this one alone.
 */
const user: Record<string, [number, Act]> = {
  write: [
    14,
    (story, chance) => {
      const chat = someChat(story, chance);
      if (!chat) return undefined;
      // Up to three texts are written in a row without waiting, so that their order is put to the
      // test as well.
      const texts = Array.from({ length: upTo(chance, 3) }, () => writeText(story, chat));
      return `writes ${texts.join(', ')} in ${chat}`;
    },
  ],
  'write in two chats': [
    3,
    (story, chance) => {
      // The two draws are independent and may give the same chat. If the user has no chats, both
      // are undefined and the act doesn't happen.
      const texts = [oneOf(chance, story.chats), oneOf(chance, story.chats)].map(
        (chat) => chat && `${writeText(story, chat)} in ${chat}`,
      );
      return texts[0] && `writes ${texts.join(', ')}`;
    },
  ],
  'send a picture': [
    4,
    (story, chance) => {
      const chat = someChat(story, chance);
      if (!chat) return undefined;
      const file = story.phone.picture();
      const send: Send = (app, text) => app.sendImage(chat, { uri: file, w: 4000, h: 3000, text });
      return `sends the picture ${story.write(chat, send, true)} in ${chat}`;
    },
  ],
  reply: [
    2,
    (story, chance) => {
      // Only a message that has its number from the server can be answered.
      const [chat, message] = ofOpenChat(story, chance, ({ seq }) => seq !== null) ?? [];
      if (!chat || !message) return undefined;
      const written = story.write(chat, (app, text) =>
        app.sendText(chat, text, { replyTo: message }),
      );
      return `answers ${message.seq} in ${chat} with ${written}`;
    },
  ],
  'write in private': [
    2,
    (story) => {
      // Needs the user's own record in the store, which may not have loaded yet, and den, the one
      // chat here with private threads.
      if (!story.state.me || !story.chats.includes('den')) return undefined;
      const send: Send = (app, text) => app.sendText('den', text, { isPrivate: true });
      return `writes ${story.write('den', send)} in private in den`;
    },
  ],
  'send a sticker': [
    1,
    (story, chance) => {
      const chat = someChat(story, chance);
      if (!chat) return undefined;
      const sticker = { url: 'https://stickers.test/1.webp', w: 100, h: 100, id: '1' };
      // Goes through `ask` and not `write`, since a sticker has no text by which to find it later.
      story.ask('sending', () => story.app.sendGif(chat, 'sticker', sticker));
      return `sends a sticker in ${chat}`;
    },
  ],
  edit: [
    3,
    (story, chance) => {
      const [chat, message] = ofOpenChat(story, chance, isOwn(story)) ?? [];
      if (!chat || !message) return undefined;
      return `edits ${message.seq} in ${chat} into ${story.edit(chat, message)}`;
    },
  ],
  delete: [
    2,
    (story, chance) => {
      const [chat, message] = ofOpenChat(story, chance, isOwn(story)) ?? [];
      if (!chat || !message) return undefined;
      story.ask('deleting', () => story.app.deleteMessage(chat, message));
      return `deletes ${message.seq} in ${chat}`;
    },
  ],
  react: [
    3,
    (story, chance) => {
      const [chat, message] = ofOpenChat(story, chance, ({ seq }) => seq !== null) ?? [];
      if (!chat || !message) return undefined;
      // null is a real choice here: in one case of three the app is called without an emoji.
      const emoji = oneOf(chance, ['👍', '❤️', null])!;
      story.ask('reacting', () => story.app.react(chat, message, emoji));
      return `reacts to ${message.seq} in ${chat} with ${emoji}`;
    },
  ],
  retry: [
    2,
    (story, chance) => {
      const [chat, message] = ofOpenChat(story, chance, isFailed) ?? [];
      if (!chat || !message) return undefined;
      story.ask('trying again', () => story.app.retry(chat, message));
      return `tries ${message.text} again`;
    },
  ],
  discard: [
    3,
    (story, chance) => {
      // Takes pending messages as well as failed ones, so a message may be thrown away while it is
      // being sent.
      const [chat, message] = ofOpenChat(story, chance, ({ seq }) => seq === null) ?? [];
      if (!chat || !message) return undefined;
      story.discard(chat, message);
      return `throws ${message.text} away`;
    },
  ],
  open: [
    9,
    (story, chance) => {
      const chat = oneOf(chance, story.chats);
      if (!chat) return undefined;
      // Three ways to open a chat: 40 % directly, 30 % from the list and 30 % at some message in
      // its history.
      const way = chance();
      if (way < 0.4) {
        story.ask('opening', () => story.app.openChat(chat));
        return `opens ${chat}`;
      }
      if (way < 0.7) {
        // The three steps belong to one `ask`, because the chat is entered only if opening it from
        // the list succeeded, and that is known only after waiting.
        story.ask('opening', async () => {
          story.app.prepareChatOpen(chat);
          if (await story.app.openChatFromList(chat)) story.app.enterChat(chat);
        });
        return `opens ${chat} from the list`;
      }
      // Any place from 1 to the last number. In a chat without messages this gives 1.
      const seq = upTo(chance, story.state.chats[chat]!.last_seq);
      story.ask('opening', () => story.app.openChat(chat, undefined, seq));
      return `opens ${chat} at ${seq}`;
    },
  ],
  close: [
    2,
    (story) => {
      const { openChatId } = story.state;
      if (!openChatId) return undefined;
      story.ask('closing', () => story.app.closeChat(openChatId));
      return `closes ${openChatId}`;
    },
  ],
  scroll: [
    8,
    (story, chance) => {
      const { openChatId: chat, chats } = story.state;
      if (!chat) return undefined;
      const { app } = story;
      // The open chat may be gone from the list, for example after a removal; then 1 stands in for
      // its last number.
      const seq = upTo(chance, chats[chat]?.last_seq ?? 1);
      // Up stands here twice, so it gets 2 of 5 draws. The list holds functions, and only the
      // drawn one is called.
      const [what, work] = oneOf<[string, () => unknown]>(chance, [
        ['up', () => app.loadOlder(chat)],
        ['up', () => app.loadOlder(chat)],
        ['down', () => app.loadNewer(chat)],
        ['to the end', () => app.openLatest(chat)],
        [`to ${seq}`, () => app.openAround(chat, seq)],
      ])!;
      story.ask('scrolling', work);
      return `scrolls ${what} in ${chat}`;
    },
  ],
  read: [
    4,
    (story, chance) => {
      const [chat, message] = ofOpenChat(story, chance, ({ seq }) => seq !== null) ?? [];
      if (!chat || !message) return undefined;
      // The message is any of the last 12 loaded, so the mark may also lie behind what was read
      // before.
      story.ask('reading', () => story.app.markRead(chat, message.seq!));
      return `reads ${chat} up to ${message.seq}`;
    },
  ],
  clear: [
    1,
    (story, chance) => {
      const chat = someChat(story, chance);
      if (!chat) return undefined;
      // Said before the call starts: from now on the story must accept that messages of this chat
      // are missing in the end.
      story.excuse('cleared', (message) => message.chat === chat);
      story.ask('clearing', () => story.app.clearHistory(chat));
      return `clears ${chat}`;
    },
  ],
  mute: [
    2,
    (story, chance) => {
      const chat = oneOf(chance, story.chats);
      if (!chat) return undefined;
      const { muted, pinned } = story.state.chats[chat]!;
      const until = story.world.now + 30_000;
      // The first three may set what is already set, which must do no harm. The last two turn the
      // present state around.
      const [what, patch] = oneOf(chance, [
        ['mutes', { muted: true }],
        ['mutes for 30 s', { muted: true, mute_mode: 'all', mute_until: until }],
        ['hears', { muted: false }],
        [muted ? 'hears' : 'mutes', { muted: !muted }],
        [pinned ? 'unpins' : 'pins', { pinned: !pinned }],
      ] as const)!;
      story.ask('setting', () => story.app.setChatPref(chat, patch));
      return `${what} ${chat}`;
    },
  ],
  leave: [
    3,
    (story) => {
      // The way back isn't an act of its own: the next act of the user brings the app to the front
      // first.
      story.phone.goes('background');
      return 'leaves the app';
    },
  ],
  'use another tab': [
    5,
    async (story, chance) => {
      // Happens only in a story that plays in a browser. With one tab it opens a second; with two
      // it changes over in 60 % of cases and otherwise closes the current one.
      const { phone } = story;
      if (!phone.isBrowser) return undefined;
      if (phone.tabs.length < 2) {
        story.start();
        return 'opens another tab';
      }
      if (chance() < 0.6) {
        phone.turn();
        return 'goes to the other tab';
      }
      await story.close();
      // After the closing, the tab that is left has to come to the front.
      phone.goes('active');
      return 'closes the tab, and stands in the other';
    },
  ],
  'sign out': [
    1,
    (story) => {
      story.signOut();
      return 'signs out';
    },
  ],
};

/** What can happen to the phone, its connection and its account. */
const fate: Record<string, [number, Act]> = {
  'lose the connection': [
    4,
    ({ phone: { network } }) => {
      if (network.isLost) return undefined;
      network.lose();
      return 'no connection';
    },
  ],
  'find the connection': [
    5,
    ({ phone: { network } }) => {
      if (!network.isLost) return undefined;
      network.find();
      return 'the connection is back';
    },
  ],
  fault: [
    9,
    (story, chance) => {
      // Draws the call, the number of times from 1 to 3 and the kind of trouble separately. Lost
      // answers stand twice among the six kinds; unlike with a lost request, the server has then
      // done its work and the app doesn't know it.
      const { server } = story;
      const call = oneOf(chance, CALLS)!;
      const times = upTo(chance, 3);
      const [what, befall] = oneOf<[string, () => unknown]>(chance, [
        ['answers lost', () => server.loseAnswer(call, times)],
        ['answers lost', () => server.loseAnswer(call, times)],
        ['requests lost', () => server.loseRequest(call, times)],
        ['errors', () => server.refuse(call, 500, 'server_error', { times })],
        ["hotel's pages", () => server.answerPage(call, { times })],
        ['refusals without a reason', () => server.answerPage(call, { times, status: 403 })],
      ])!;
      befall();
      return `${times} ${what}: ${call}`;
    },
  ],
  'slow line': [
    4,
    (story, chance) => {
      const { delays } = story.phone.network;
      // One wait in ten never ends. The others spread evenly over the powers of ten from 10 ms to
      // about 50 s: a chance of 0.5 gives 10 to the power of 2.85, or 708 ms. Short and long waits
      // thus come equally often.
      const waits = Array.from({ length: upTo(chance, 4) }, () =>
        chance() < 0.1 ? Infinity : Math.round(10 ** (1 + 3.7 * chance())),
      );
      // Added behind the waits that are still left, not in their place.
      delays.push(...waits);
      return `slow line: ${waits.join(', ')} ms`;
    },
  ],
  'cut sockets': [
    3,
    (story) => {
      story.server.cutSockets(1012);
      return 'sockets cut';
    },
  ],
  'kill the app': [
    5,
    async (story) => {
      // Waits until the old run is gone, so that two runs never work on the disk at once.
      await story.kill();
      story.start();
      return 'the app is killed and starts again';
    },
  ],
  'kill the app and damage its disk': [
    1,
    async (story) => {
      await story.kill(true);
      story.start();
      return 'the app is killed, a page of its database is damaged, and it starts again';
    },
  ],
  'fill the disk': [
    2,
    ({ phone }) => {
      // One act for both directions: the disk stays full until this is drawn again.
      phone.isFull = !phone.isFull;
      return phone.isFull ? 'the disk is full' : 'the disk has room';
    },
  ],
  'set the clock': [
    2,
    ({ world }, chance) => {
      // In hours, turned into ms: -3 becomes -10,800,000. A 0 sets the clock right again. A clock
      // that is behind appears in the log as a negative number ahead.
      const error = oneOf(chance, [0, -3, -24, 3])! * 3_600_000;
      world.setClock(error);
      return `the phone's clock is ${error / 3_600_000} h ahead`;
    },
  ],
  'sign in elsewhere': [
    1,
    (story) => {
      // The sign-in ends the session on this phone, and whatever hadn't been sent goes with it. So
      // all messages and edits are excused before it happens.
      story.excuse('signed out', () => true);
      story.excuseEdits('signed out', () => true);
      story.server.signIn(story.person);
      return `${story.person} signs in on another phone`;
    },
  ],
};

/**
 * Goes by the fixed list of members and not by the store, so it may give a chat from which the
 * person is removed at the moment. Acts that need a member check that themselves.
 */
const ofMine = (story: Story, chance: Chance) =>
  oneOf(
    chance,
    Object.keys(MEMBERS).filter((chat) => MEMBERS[chat]!.includes(story.person)),
  )!;

const others: Record<string, [number, Act]> = {
  'others write': [
    9,
    (story, chance) => {
      const chat = ofMine(story, chance);
      // One time in ten 55 messages come at once, more than the 40 that a freshly opened lobby
      // shows.
      const count = chance() < 0.1 ? 55 : upTo(chance, 4);
      for (let left = count; left > 0; left -= 1) {
        const call = chance() < 0.1 ? ` @${story.person}_user` : '';
        const thread = chat === 'den' && chance() < 0.2 ? { thread: 'u_bob' } : {};
        story.world.aMoment();
        story.server.write(chat, 'ann', `ann ${story.world.now}${call}`, thread);
      }
      return `ann writes ${count} in ${chat}`;
    },
  ],
  'others change': [
    5,
    (story, chance) => {
      const { server } = story;
      const chat = ofMine(story, chance);
      // Only the last 30 messages are touched, as they are the likeliest to be on screen.
      const message = oneOf(chance, server.chat(chat).messages.slice(-30));
      if (!message || message.kind === 'deleted') return undefined;
      const { seq } = message;
      const [what, change] = oneOf<[string, () => unknown]>(chance, [
        [
          'edits',
          () => {
            story.excuseEdits(
              'changed since',
              (one) => one.chat === chat && one.text === message.text,
            );
            server.edit(chat, seq, `${message.text}?`);
          },
        ],
        ['deletes', () => server.delete(chat, seq)],
        ['reacts to', () => server.react(chat, seq, 'ann', '🎉')],
        ['hides', () => server.hide(chat, seq, !message.hidden)],
      ])!;
      change();
      return `ann ${what} ${seq} in ${chat}`;
    },
  ],
  'another device': [
    3,
    (story, chance) => {
      const { server, person } = story;
      const chat = ofMine(story, chance);
      // The other device belongs to the same person, so it can do nothing in a chat that person
      // was removed from.
      if (!server.chat(chat).members.has(`u_${person}`)) return undefined;
      story.world.aMoment();
      const [what, happen] = oneOf<[string, () => unknown]>(chance, [
        ['reads', () => server.readBy(chat, person)],
        ['writes in', () => server.write(chat, person, `${person} elsewhere`)],
        ['clears', () => server.clearedBy(chat, person)],
      ])!;
      happen();
      return `${person} ${what} ${chat} on another device`;
    },
  ],
  'remove or add': [
    1,
    (story, chance) => {
      const { server, person } = story;
      const chat = ofMine(story, chance);
      if (server.chat(chat).members.has(`u_${person}`)) {
        const isTheirs = (one: { chat: string; by: Person }) =>
          one.chat === chat && one.by === person;
        story.excuse('removed', isTheirs);
        story.excuseEdits('removed', isTheirs);
        // For someone who is already a member, `join` serves to get the record. It must be kept
        // before the kick, because the return needs to know how far the history was cleared.
        story.left.set(chat + person, server.join(chat, person));
        server.kick(chat, person);
        return `ann removes ${person} from ${chat}`;
      }
      // Whoever is on the list of members but not in the chat was removed by the branch above, so
      // there is a record. Handing both values back keeps a cleared history cleared.
      const { cleared, clearedAt } = story.left.get(chat + person)!;
      server.join(chat, person, { cleared, clearedAt });
      return `ann lets ${person} into ${chat}`;
    },
  ],
  silence: [
    1,
    (story, chance) => {
      const chat = ofMine(story, chance);
      const member = story.server.chat(chat).members.get(`u_${story.person}`);
      if (!member) return undefined;
      // Set to the world's time, which the phone's wrong clock doesn't change. It runs out by
      // itself after 20 s.
      member.silencedUntil = story.world.now + 20_000;
      return `ann silences ${story.person} in ${chat}`;
    },
  ],
  'slow mode': [
    1,
    (story, chance) => {
      const chat = story.server.chat(ofMine(story, chance));
      chat.slowMode = chat.slowMode ? 0 : 10;
      return `slow mode ${chat.slowMode} in ${chat.id}`;
    },
  ],
};

/** A signed-out user can only sign in. A user who has left the app returns before acting. */
const needsUser =
  (act: Act): Act =>
  (story, chance) => {
    // While the store isn't ready or the story is busy, the user can't do anything.
    if (!story.state.ready || story.isBusy) return undefined;
    if (!story.isSignedIn) {
      // Whatever act was drawn is dropped, and signing in takes its place.
      const person: Person = chance() < 0.5 ? 'bob' : 'cat';
      story.signIn(person);
      return `${person} signs in`;
    }
    // Comes before the act, so even leaving begins with a return if the app was in the background.
    if (!story.phone.isSeen) story.phone.goes('active');
    return act(story, chance);
  };

/**
 * Only the user's acts get the guard. The names must differ across the three tables, or the later
 * entry would replace the earlier one.
 */
export const ACTS: Record<string, [number, Act]> = {
  ...Object.fromEntries(
    Object.entries(user).map(([name, [weight, act]]) => [name, [weight, needsUser(act)]]),
  ),
  ...fate,
  ...others,
};

/**
 * 74 for the user, 36 for fate and 20 for the others make 130, so `write` with its 14 comes in
 * about 11 % of draws.
 */
const TOTAL = Object.values(ACTS).reduce((sum, [weight]) => sum + weight, 0);

/**
 * Walks along the weights until the drawn number is used up. A chance of 0.12 gives 15.6; less 14
 * for `write` leaves 1.6, less 3 is below 0, so it is `write in two chats`. Changing a weight or
 * the order therefore changes what a given chance draws.
 */
export function someAct(chance: Chance): string {
  let left = chance() * TOTAL;
  for (const [name, [weight]] of Object.entries(ACTS)) {
    left -= weight;
    if (left < 0) return name;
  }
  // Reached only if `chance` returns 1 or more.
  return 'write';
}
