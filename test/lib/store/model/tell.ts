import { ACTS, someAct } from './acts';
import {
  chatListIsRight,
  editsAreSaved,
  everythingArrived,
  nobodyElseIsHere,
  nothingIsLeft,
  nothingIsLost,
  nothingWaits,
  watchScreen,
  windowIsRight,
} from './checks';
import { type Chance, chanceFrom } from './clockwork';
import { type Person, type Setting, Story } from './story';

/** One step of a story. Its number seeds all random choices in it, whatever happened before. */
export interface Step {
  act: string;
  number: number;
}

export interface Ending {
  /** One line for each step. */
  log: string[];
  /** The broken rules; empty if all is well. */
  complaints: string[];
}

export function planOf(seed: number): Step[] {
  const chance = chanceFrom(seed);
  return Array.from({ length: 20 + Math.floor(40 * chance()) }, () => ({
    act: someAct(chance),
    number: Math.floor(chance() * 2 ** 31),
  }));
}

/** The pause after a step, which is mostly short. */
async function rest({ world }: Story, chance: Chance): Promise<string> {
  const kind = chance();
  if (kind < 0.6) {
    const count = Math.floor(2 ** (chance() * 7)) - 1;
    await world.happen(count);
    return `${count} things happen`;
  }
  const ms = Math.round(kind < 0.9 ? 3_000 * chance() : 40_000 * chance());
  await world.pass(ms);
  return `${ms} ms`;
}

/** Servers with different ways to report changes in a chat. */
const SERVERS = [{}, { feedPage: 2 }, { feedLength: 3 }];

/** A third of the stories take place in a browser. */
const settingOf = (seed: number): Setting => ({
  ...SERVERS[seed % SERVERS.length],
  inBrowser: Math.floor(seed / SERVERS.length) % 3 === 2,
});

/** Runs a story to its end, or to the first fault. */
export async function tell(seed: number, plan: readonly Step[], closely = false): Promise<Ending> {
  const story = await Story.begin(settingOf(seed), closely);
  const { log, server } = story;
  watchScreen(story);
  try {
    for (const { act, number } of plan) {
      const chance = chanceFrom(number);
      story.world.chance = chance;
      const what = await ACTS[act]![1](story, chance);
      if (what === undefined) continue;
      await story.phone.network.settle();
      log.push(what);
      log.push(`  ${await rest(story, chance)}`);
      const complaints = [...story.faults, ...server.mistakes];
      if (story.phone.isResting) complaints.push(...nothingIsLost(story));
      if (complaints.length > 0) return { log, complaints };
    }
    story.world.chance = chanceFrom(1);
    for await (const complaint of endWell(story)) return { log, complaints: [complaint] };
    return { log, complaints: [] };
  } catch (error) {
    return { log, complaints: [(error as Error).stack!] };
  } finally {
    await story.end();
  }
}

/** Restores the connection, lets the app come to rest by itself, and checks everything. */
async function* endWell(story: Story): AsyncGenerator<string> {
  const { world, server, phone, log } = story;
  server.liftFaults();
  phone.network.find();
  phone.network.delays = [];
  phone.isFull = false;
  world.setClock(0);
  while (phone.tabs.length > 1) await story.close(phone.tabs[0]);
  log.push('all is well again');
  await world.pass(250_000);
  if (story.isBusy) yield 'signing in or out never ends';
  if (story.isSignedIn) {
    if (!phone.isSeen) phone.goes('active');
    // In slow mode, waiting messages leave one by one.
    await world.pass(90_000 + 12_000 * story.app.db.outboxWaiting().length);
    yield* everythingArrived(story);
    yield* nothingWaits(story);
    yield* editsAreSaved(story);
    phone.goes('background');
    phone.goes('active');
    await world.pass(6_000);
  }
  for (const person of [story.person, story.person === 'bob' ? 'cat' : 'bob'] as Person[]) {
    if (!story.isSignedIn) {
      story.signIn(person);
      log.push(`${person} signs in`);
      await world.pass(10_000);
    }
    yield* allIsRight(story);
    story.signOut();
    log.push(`${person} signs out`);
    await world.pass(10_000);
    yield* nothingIsLeft(story);
  }
}

async function* allIsRight(story: Story): AsyncGenerator<string> {
  const { world, log, server, faults } = story;
  yield* everythingArrived(story);
  yield* nothingWaits(story);
  yield* chatListIsRight(story);
  yield* nobodyElseIsHere(story);
  const { openChatId } = story.state;
  if (openChatId && story.chats.includes(openChatId)) yield* windowIsRight(story, openChatId);
  for (const chat of story.chats) {
    log.push(`opens ${chat}`);
    story.ask('opening', () => story.app.openChat(chat));
    await world.pass(3_000);
    yield* windowIsRight(story, chat);
    story.ask('scrolling', () => story.app.openLatest(chat));
    await world.pass(1_000);
    for (let pages = 0; pages < 12 && story.state.hasOlder[chat]; pages += 1) {
      story.ask('scrolling', () => story.app.loadOlder(chat));
      await world.pass(500);
    }
    yield* windowIsRight(story, chat, true);
    yield* [...faults, ...server.mistakes];
  }
}
