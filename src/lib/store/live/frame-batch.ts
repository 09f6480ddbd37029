/** Gathers items and hands them over together, once a frame. */
export interface FrameBatch<Item> {
  enqueue: (item: Item) => void;
  /** Hands over the waiting items now. */
  flush: () => void;
  /** Drops the waiting items. */
  clear: () => void;
}

/** A hidden page gets no animation frames. */
const LONGEST_WAIT_MS = 32;

export function createFrameBatch<Item>(apply: (items: Item[]) => void): FrameBatch<Item> {
  let waiting: Item[] = [];
  let frame: number | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const take = (): Item[] => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    clearTimeout(timer);
    frame = undefined;
    timer = undefined;
    const items = waiting;
    waiting = [];
    return items;
  };
  const flush = () => {
    const items = take();
    if (items.length > 0) apply(items);
  };

  return {
    enqueue(item) {
      waiting.push(item);
      if (timer !== undefined) return;
      if (typeof requestAnimationFrame === 'function') frame = requestAnimationFrame(flush);
      timer = setTimeout(flush, LONGEST_WAIT_MS);
    },
    flush,
    clear: take,
  };
}
