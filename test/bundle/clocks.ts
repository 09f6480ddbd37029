import fs from 'node:fs';

type Task = () => void;

/** The headless task with which modules/phone keeps the timers running. */
const [, TASK = ''] =
  /const val TASK = "(\w+)"/.exec(
    fs.readFileSync(
      'modules/phone/android/src/main/java/expo/modules/phone/RunningTimers.kt',
      'utf8',
    ),
  ) ?? [];

/**
 * React Native's timers. Android's stop while another app is in front, unless a headless task runs;
 * overdue ones fire when the timers go on.
 */
export class Clocks {
  readonly #late = new Map<number, Task>();
  readonly #tasks = new Set<number>();
  #isInFront = true;
  #lastTask = 0;

  constructor(
    private readonly standStill: boolean,
    /** Starts the JavaScript part of a headless task. */
    private readonly run: (task: number, key: string) => void,
  ) {}

  get #areRunning() {
    return !this.standStill || this.#isInFront || this.#tasks.size > 0;
  }

  /** Returns the timer's number. */
  begin(task: Task, ms: number, repeats = false): number {
    const ring = () => {
      if (this.#areRunning) task();
      else this.#late.set(timer, task);
    };
    const timer = repeats ? +setInterval(ring, ms) : +setTimeout(ring, ms);
    return timer;
  }

  end(timer: number) {
    clearTimeout(timer);
    this.#late.delete(timer);
  }

  #goOn() {
    if (!this.#areRunning) return;
    for (const [timer, task] of this.#late) if (this.#late.delete(timer)) task();
  }

  comeToFront(isInFront: boolean) {
    this.#isInFront = isInFront;
    this.#goOn();
  }

  startTask(): number {
    this.#lastTask += 1;
    this.#tasks.add(this.#lastTask);
    this.run(this.#lastTask, TASK);
    this.#goOn();
    return this.#lastTask;
  }

  isRunning(task: number) {
    return this.#tasks.has(task);
  }

  finishTask(task: number) {
    this.#tasks.delete(task);
  }

  finishTasks() {
    this.#tasks.clear();
  }
}
