import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate } from 'node:timers';

/** Numbers from 0 up to 1; the same seed gives the same ones. */
export type Chance = () => number;

export function chanceFrom(seed: number): Chance {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

export const oneOf = <Item>(chance: Chance, items: readonly Item[]): Item | undefined =>
  items[Math.floor(chance() * items.length)];

interface Happening {
  at: number;
  /** The tab that set it off. */
  owner: object | undefined;
  happen: () => unknown;
}

type Timer = Happening & { every?: number };

/** More steps than any wait needs. An app that takes more never rests. */
const TIRELESS = 100_000;

/**
 * A world where nothing happens by itself. The app's timers, disk work, answers and frames wait
 * here and happen one at a time, in random order. Time moves only when nothing else is due.
 */
export class Clockwork {
  now = Date.UTC(2030, 0, 1);
  /** The error of the phone's clock, in ms. */
  #error = 0;
  chance: Chance = chanceFrom(1);
  /** Work in the same lane happens in order. */
  readonly #lanes = new Map<string, Happening[]>();
  readonly #timers = new Map<number, Timer>();
  #count = 0;
  readonly #owner = new AsyncLocalStorage<object | undefined>();

  /** All that follows from this work belongs to `owner`: `forget` drops it when a tab closes. */
  as<Result>(owner: object | undefined, work: () => Result): Result {
    return this.#owner.run(owner, work);
  }

  get owner(): object | undefined {
    return this.#owner.getStore();
  }

  /** Makes this world's time and timers those of the app. */
  rule() {
    // Fakes only the date: the timers are this world's own.
    jest.useFakeTimers({
      now: this.now + this.#error,
      doNotFake: [
        'hrtime',
        'nextTick',
        'performance',
        'queueMicrotask',
        'requestAnimationFrame',
        'cancelAnimationFrame',
        'requestIdleCallback',
        'cancelIdleCallback',
        'setImmediate',
        'clearImmediate',
        'setInterval',
        'clearInterval',
        'setTimeout',
        'clearTimeout',
      ],
    });
    Object.assign(globalThis, {
      setTimeout: <Args extends unknown[]>(
        happen: (...args: Args) => void,
        wait = 0,
        ...args: Args
      ) => this.#arm(() => happen(...args), wait),
      setInterval: (happen: () => void, wait = 0) => this.#arm(happen, wait, Math.max(1, wait)),
      clearTimeout: (id: number) => this.#timers.delete(id),
      clearInterval: (id: number) => this.#timers.delete(id),
      performance: { now: () => this.now },
    });
  }

  #arm(happen: () => void, wait: number, every?: number): number {
    this.#count += 1;
    const at = this.now + Math.max(0, wait);
    this.#timers.set(this.#count, { at, owner: this.owner, happen, every });
    return this.#count;
  }

  /** Does the work when its turn comes, and passes on its result. */
  later<Result>(lane: string, work: () => Result | Promise<Result>, wait = 0): Promise<Result> {
    return new Promise((resolve, reject) => {
      const happen = async () => {
        try {
          resolve(await work());
        } catch (error) {
          reject(error);
        }
      };
      const queue = this.#lanes.get(lane) ?? [];
      this.#lanes.set(lane, queue);
      queue.push({ at: this.now + wait, owner: this.owner, happen });
    });
  }

  /** A lane of its own: any other work may overtake it. */
  newLane(name: string): string {
    this.#count += 1;
    return `${name} ${this.#count}`;
  }

  /** Drops all waiting work, or only that of one owner. */
  forget(owner?: object) {
    const isGone = (one: Happening) => !owner || one.owner === owner;
    for (const [name, queue] of this.#lanes) {
      const left = queue.filter((one) => !isGone(one));
      if (left.length > 0) this.#lanes.set(name, left);
      else this.#lanes.delete(name);
    }
    for (const [id, timer] of this.#timers) if (isGone(timer)) this.#timers.delete(id);
  }

  isIdle(lane: string): boolean {
    return !this.#lanes.has(lane);
  }

  /** Sets the phone's clock wrong by `error` ms. */
  setClock(error: number) {
    this.#error = error;
    this.#moveTo(this.now);
  }

  /** Moves time by 1 ms, so that no two events at the server have the same time. */
  aMoment() {
    this.#moveTo(this.now + 1);
  }

  /** Lets this time pass, with everything that is due in it. */
  async pass(ms: number) {
    await allIsQuiet();
    const end = this.now + ms;
    for (let count = 0; count < TIRELESS; count += 1) {
      if (await this.#happenNext()) continue;
      const next = this.#nextAt();
      if (next > end) return this.#moveTo(end);
      this.#moveTo(next);
    }
    throw new Error('The app never rests');
  }

  /** Does this many things, or fewer if the next one is more than `longestWait` ms away. */
  async happen(count: number, longestWait = 50) {
    await allIsQuiet();
    for (let left = count; left > 0;) {
      if (await this.#happenNext()) {
        left -= 1;
        continue;
      }
      const next = this.#nextAt();
      if (next > this.now + longestWait) return;
      this.#moveTo(next);
    }
  }

  #firstTimer(): [number, Timer] | undefined {
    let first: [number, Timer] | undefined;
    for (const entry of this.#timers) if (!first || entry[1].at < first[1].at) first = entry;
    return first;
  }

  #nextAt(): number {
    const waiting = [...this.#lanes.values()].map((queue) => queue[0]!.at);
    return Math.min(this.#firstTimer()?.[1].at ?? Infinity, ...waiting);
  }

  #moveTo(time: number) {
    this.now = Math.max(this.now, time);
    jest.setSystemTime(this.now + this.#error);
  }

  async #happenNext(): Promise<boolean> {
    const due = [...this.#lanes].filter(([, queue]) => queue[0]!.at <= this.now);
    const timer = this.#firstTimer();
    const isTimerDue = !!timer && timer[1].at <= this.now;
    const choices = due.length + Number(isTimerDue);
    if (choices === 0) return false;
    const lane = due[Math.floor(this.chance() * choices)];
    if (lane) {
      const [name, queue] = lane;
      const next = queue.shift()!;
      if (queue.length === 0) this.#lanes.delete(name);
      await this.as(next.owner, next.happen);
    } else this.#ring(...timer!);
    await allIsQuiet();
    return true;
  }

  #ring(id: number, timer: Timer) {
    if (timer.every === undefined) this.#timers.delete(id);
    else timer.at = this.now + timer.every;
    this.as(timer.owner, timer.happen);
  }
}

/** Resolves when all pending promises have run. */
export const allIsQuiet = () => new Promise<void>((done) => void setImmediate(done));
