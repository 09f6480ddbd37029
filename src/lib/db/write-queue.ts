/**
 * Collects writes by key, so that only the latest one per key is run, and runs them in batches, one
 * after another. A batch starts some time after the first keyed write, or at once for a flush or an
 * immediate write. Batches that wait are merged: when a text moves from its field to the outbox,
 * the disk gets both changes or neither.
 */
export interface WriteQueue<Item> {
  /** Replaces an item waiting under the same key, and moves it to the end. */
  enqueue: (key: string, item: Item) => void;
  /** Runs the items as one batch after those started so far. Keyed items keep waiting. */
  immediate: (...items: Item[]) => Promise<void>;
  /** Drops the waiting items whose keys `test` accepts. */
  drop: (test: (key: string) => boolean) => void;
  /** Writes the waiting items. Settles once all earlier ones are written; rejects on failure. */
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
  /** Settles when everything started so far has ended; never rejects. */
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
      // Runs them one by one, since only one of them may be at fault.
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
