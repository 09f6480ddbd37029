/**
 * Gathers writes by key, so that only the newest write of one thing survives, and runs everything in batches,
 * one after another: a batch some time after the first keyed write, or at once when somebody flushes or needs
 * a write to be durable. Batches that wait become one: a text that enters the outbox and leaves its field in the same
 * moment does both on disk, or neither.
 */
export interface WriteQueue<Item> {
  /** Replaces an item waiting under the same key, and moves it to the end. */
  enqueue: (key: string, item: Item) => void;
  /** Runs the items as one batch after every batch started so far; waiting keyed items are left alone. */
  immediate: (...items: Item[]) => Promise<void>;
  /** Forgets the waiting items whose keys the test accepts. */
  drop: (test: (key: string) => boolean) => void;
  /** Writes what waits; settles when everything queued so far is written, fails when that batch did. */
  flush: () => Promise<void>;
}

interface Batch<Item> {
  items: Item[];
  settle: () => void;
  fail: (error: unknown) => void;
}

export function createWriteQueue<Item>(
  run: (items: Item[]) => Promise<void>,
  onError: (error: unknown) => void,
  delay = 150,
): WriteQueue<Item> {
  const pending = new Map<string, Item>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Settles when everything started so far has ended; never fails. */
  let chain: Promise<void> = Promise.resolve();
  let waiting: Batch<Item>[] = [];
  let running: Promise<void> | undefined;

  async function runWaiting(): Promise<void> {
    const batches = waiting;
    waiting = [];
    try {
      await run(batches.flatMap(({ items }) => items));
      for (const { settle } of batches) settle();
    } catch (error) {
      if (batches.length === 1) batches[0]!.fail(error);
      // What failed may be just one of them.
      else for (const { items, settle, fail } of batches) await run(items).then(settle, fail);
    }
  }

  const start = (items: Item[]): Promise<void> =>
    new Promise((settle, fail) => {
      waiting.push({ items, settle, fail });
      if (waiting.length === 1) chain = chain.then(runWaiting);
    });

  async function take(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    if (running) {
      const earlier = await running.then(
        () => undefined,
        (error: unknown) => ({ error }),
      );
      await take();
      if (earlier) throw earlier.error;
      return;
    }
    if (pending.size === 0) return chain;
    const items = [...pending.values()];
    pending.clear();
    const batch = start(items);
    running = batch;
    const end = () => {
      if (running === batch) running = undefined;
    };
    batch.then(end, end);
    return batch;
  }

  return {
    enqueue(key, item) {
      pending.delete(key);
      pending.set(key, item);
      timer ??= setTimeout(() => {
        take().catch(onError);
      }, delay);
    },
    immediate: (...items) => start(items),
    drop(test) {
      for (const key of pending.keys()) if (test(key)) pending.delete(key);
    },
    flush: take,
  };
}
