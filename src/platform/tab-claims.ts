/**
 * Claims keep two tabs of a browser from doing the same work, such as sending the same message. A
 * claim is a lock of the browser, so it ends with its tab.
 */

/** Before the id in a lock's name. */
const LOCK = 'kelvor-storage:';

const pause = (wait: number) => new Promise((resolve) => setTimeout(resolve, wait));

const claimed = new Map<string, () => void>();
const awaited = new Set<string>();
let wasFreed = false;
let onFreed = () => {
  wasFreed = true;
};

/** Calls the listener when something that this tab couldn't claim becomes free. */
export function followFreed(listener: () => void): void {
  onFreed = listener;
  if (wasFreed) listener();
  wasFreed = false;
}

/** How long a closed tab's claims are left to it: it may only be reloading. */
const RETURN_MS = 2_000;

/**
 * Call it before claiming what another tab had. A tab that has just loaded doesn't wait: it may be
 * the same tab, reloaded.
 */
export const awaitReturn = (): Promise<unknown> =>
  performance.now() < RETURN_MS ? Promise.resolve() : pause(RETURN_MS);

async function awaitFree(id: string): Promise<void> {
  if (awaited.has(id)) return;
  awaited.add(id);
  await navigator.locks.request(LOCK + id, () => undefined);
  awaited.delete(id);
  onFreed();
}

/** Claims an id until this tab releases it or is closed. False if another tab has it. */
export function claim(id: string): Promise<boolean> {
  if (claimed.has(id) || !('locks' in navigator)) return Promise.resolve(true);
  const end = new Promise<void>((free) => {
    claimed.set(id, free);
  });
  return new Promise((settle) => {
    void navigator.locks.request(LOCK + id, { ifAvailable: true }, (lock) => {
      if (!lock) {
        claimed.delete(id);
        void awaitFree(id); // after a reload, the old page may still hold it
      }
      settle(!!lock);
      return lock ? end : undefined;
    });
  });
}

/** The names of all tabs' locks. The browser also knows those of suspended tabs. */
export const locksHeld = async (): Promise<(string | undefined)[]> => {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return held.map(({ name }) => name);
};

/** Whether another tab has claimed anything. */
export const isAnyClaimedElsewhere = async (): Promise<boolean> =>
  (await locksHeld()).some((name) => {
    const [, id] = name?.split(LOCK) ?? [];
    return id !== undefined && !claimed.has(id);
  });

export function release(id: string): void {
  claimed.get(id)?.();
  claimed.delete(id);
}

/** A closing tab releases its rows one by one: claiming only the last one would send it first. */
const CLOSING_MS = 100;

/**
 * Claims the rows that `read` finds and returns those that no other tab has. `first`: rows that
 * were already read.
 */
export async function claimRows<Row extends { id: string }>(
  read: () => Promise<Row[]>,
  first?: Row[],
): Promise<Row[]> {
  const found = first ?? (await read());
  if (found.length === 0) return found;
  const claimAll = () => Promise.all(found.map(({ id }) => claim(id)));
  let isOurs = await claimAll();
  if (isOurs.includes(true) && isOurs.includes(false)) {
    await pause(CLOSING_MS);
    isOurs = await claimAll();
  }
  const ours = new Set(found.filter((_, index) => isOurs[index]).map(({ id }) => id));
  return (await read()).filter(({ id }) => ours.has(id)); // the previous tab may have sent some
}
