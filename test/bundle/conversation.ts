/*
 * Keeps a headless task of the shared clocks running from begin to end, and starts none while its
 * last one still runs.
 */
import fs from 'node:fs';
import type { Clocks } from './clocks';

/** The headless task by which Android's half keeps the timers going. */
const [, TASK] = /const val TASK = "(\w+)"/.exec(
  fs.readFileSync(
    'modules/phone/android/src/main/java/expo/modules/phone/RunningTimers.kt',
    'utf8',
  ),
)!;

/** PhoneConversation */
export class Conversation {
  /**
   * Tasks are numbered from 1, so 0 matches none before the first begin.
   */
  #task = 0;

  constructor(
    private readonly clocks: Clocks,
    private readonly run: (task: number, key: string) => void,
  ) {}

  begin() {
    if (this.clocks.isRunning(this.#task)) return;
    this.#task = this.clocks.startTask();
    this.run(this.#task, TASK!);
  }

  end() {
    this.clocks.finishTask(this.#task);
  }
}
