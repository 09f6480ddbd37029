import { dateNow } from './time';

/**
 * Shares the page's storage between the tabs of a browser. SQLite can be open in only one tab, the
 * host, which also does the work of the others. When the host is closed, the next tab takes over.
 */
const NAME = 'kelvor-storage';

export const hasTabs = true;

/** How long a host may take to answer. A host that the system has suspended never does. */
const PATIENCE_MS = 5_000;

/** Attempts to become the host: another tab may have been faster. */
const TRIES = 3;

/** Replaces SQLite's worker, which can't recover after it found the database open elsewhere. */
let renewWorker: () => void = () => undefined;

const { Worker } = window;
type Source = ConstructorParameters<typeof Worker>;

/**
 * SQLite keeps using the first worker. The messages of its successors reach SQLite through a
 * separate `EventTarget`, since WebKit dispatches no events on a terminated worker.
 */
function watchWorker(first: Worker, source: Source): void {
  let current = first;
  const messages = new EventTarget();
  const listen = () => {
    current.onmessage = ({ data }) => messages.dispatchEvent(new MessageEvent('message', { data }));
  };
  first.addEventListener = messages.addEventListener.bind(messages);
  listen();
  renewWorker = () => {
    current.terminate();
    current = new Worker(...source);
    listen();
    first.postMessage = current.postMessage.bind(current);
  };
}

// SQLite creates its worker itself and doesn't expose it. It is the page's first worker.
window.Worker = class extends Worker {
  constructor(...source: Source) {
    super(...source);
    window.Worker = Worker;
    watchWorker(this, source);
  }
};

type TabMessage<Call, Answer> =
  | { type: 'host' }
  | { type: 'call'; id: string; call: Call }
  | { type: 'answer'; id: string; answer: Answer }
  | { type: 'error'; id: string; error: unknown };

interface Waiting<Call, Answer> {
  call: Call;
  timer: ReturnType<typeof setTimeout>;
  settle: (answer: Answer) => void;
  fail: (error: unknown) => void;
}

let isHost = false;

/** Whether the storage is open in this tab, and so in no other. */
export const hasStorage = (): boolean => isHost;

const pause = (wait: number) => new Promise((resolve) => setTimeout(resolve, wait));

async function isTaken(file: FileSystemFileHandle): Promise<boolean> {
  try {
    await (await file.createWritable()).abort();
    return false;
  } catch (error) {
    return error instanceof DOMException && error.name === 'NoModificationAllowedError';
  }
}

/** The files of a closed tab are unlocked a little later than the tab's own lock. */
async function untilFilesAreFree(): Promise<void> {
  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle('expo-sqlite');
  for await (const file of folder.values()) {
    while (file.kind === 'file' && (await isTaken(file))) await pause(100);
  }
}

const forever = () => new Promise<never>(() => undefined);

/**
 * Returns a function that lets the host do `work`, in this tab or another. `open` prepares this tab
 * to be the host.
 */
export function inOneTab<Call, Answer>(
  open: () => Promise<unknown>,
  work: (call: Call) => Promise<Answer>,
): (call: Call) => Promise<Answer> {
  const waiting = new Map<string, Waiting<Call, Answer>>();
  const channel = new BroadcastChannel(NAME);
  const tell = (message: TabMessage<Call, Answer>) => channel.postMessage(message);
  let patience = PATIENCE_MS;

  function takeOut(id: string): Waiting<Call, Answer> | undefined {
    const found = waiting.get(id);
    clearTimeout(found?.timer);
    waiting.delete(id);
    return found;
  }

  function giveUp(id: string): void {
    patience = 0; // further calls fail at once, until a host reports
    takeOut(id)?.fail(new Error('storage_out_of_reach'));
  }

  async function beHost(): Promise<void> {
    await open();
    isHost = true;
    tell({ type: 'host' });
    for (const [id, { call, settle, fail }] of waiting) {
      takeOut(id);
      work(call).then(settle, fail);
    }
  }

  async function takeOver(): Promise<void> {
    for (let tries = 0; tries < TRIES; tries += 1) {
      await untilFilesAreFree().catch(() => undefined);
      try {
        await beHost();
        return await forever();
      } catch {
        renewWorker();
      }
    }
    for (const id of waiting.keys()) giveUp(id);
  }

  /** Most tabs are the only one, so this opens the storage without waiting for the lock. */
  async function start(): Promise<void> {
    try {
      await beHost();
      void navigator.locks?.request(NAME, forever);
    } catch {
      renewWorker(); // also releases the files that it had opened
      void navigator.locks?.request(NAME, takeOver);
    }
  }

  channel.onmessage = ({ data: message }: MessageEvent<TabMessage<Call, Answer>>) => {
    if (message.type === 'call') {
      const { id, call } = message;
      if (!isHost) return;
      work(call).then(
        (answer) => tell({ type: 'answer', id, answer }),
        (error: unknown) => tell({ type: 'error', id, error }),
      );
      return;
    }
    patience = PATIENCE_MS;
    if (message.type === 'host') {
      for (const [id, { call }] of waiting) tell({ type: 'call', id, call });
    } else if (message.type === 'answer') takeOut(message.id)?.settle(message.answer);
    else takeOut(message.id)?.fail(message.error);
  };

  let started: Promise<void> | undefined;

  return async (call) => {
    await (started ??= start());
    if (isHost) return work(call);
    return new Promise<Answer>((settle, fail) => {
      const id = `${dateNow()}-${Math.random()}`;
      waiting.set(id, { call, timer: setTimeout(giveUp, patience, id), settle, fail });
      tell({ type: 'call', id, call });
    });
  };
}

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
  await navigator.locks.request(`${NAME}:${id}`, () => undefined);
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
    void navigator.locks.request(`${NAME}:${id}`, { ifAvailable: true }, (lock) => {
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
const locksHeld = async (): Promise<(string | undefined)[]> => {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return held.map(({ name }) => name);
};

/** Whether another tab has claimed anything. */
export const isAnyClaimedElsewhere = async (): Promise<boolean> =>
  (await locksHeld()).some((name) => {
    const [, id] = name?.split(`${NAME}:`) ?? [];
    return id !== undefined && !claimed.has(id);
  });

export const isStorageElsewhere = async (): Promise<boolean> =>
  !isHost && (await locksHeld()).includes(NAME);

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

const accounts = new BroadcastChannel('kelvor-account');

try {
  // Older builds delete all data that doesn't match this entry, which browsers write too late.
  localStorage.removeItem('account');
} catch {
  // without localStorage there is no entry
}

/** Tells the other tabs which account is signed in now. */
export const tellAccount = (id: string | null): void => accounts.postMessage(id);

/** Reloads the tab after the device's account has changed. */
export const reloadTab = (): void => window.location.reload();

/**
 * Reloads the tab when another tab signs out, or signs in to another account. `current` returns
 * undefined while the account is unknown.
 */
export function followAccount(current: () => string | null | undefined): void {
  accounts.onmessage = ({ data }) => {
    const held = current();
    if (held !== undefined && held !== data) reloadTab();
  };
}

const settings = new BroadcastChannel('kelvor-settings');

/** Sends a changed setting to the other tabs. `was`: the value that this tab has deleted. */
export const tellSetting = (key: string, value: unknown, was?: unknown): void =>
  settings.postMessage({ key, value, was });

export function followSettings(
  listener: (key: string, value: unknown, was?: unknown) => void,
): void {
  settings.onmessage = ({ data }: MessageEvent<{ key: string; value: unknown; was?: unknown }>) =>
    listener(data.key, data.value, data.was);
}

/** Makes the browser ask before it closes the tab, while `isNeeded` returns true. */
export function askBeforeClosing(isNeeded: () => boolean): void {
  window.addEventListener('beforeunload', (event) => {
    if (isNeeded()) event.preventDefault();
  });
}
