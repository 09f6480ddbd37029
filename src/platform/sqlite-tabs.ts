import { dateNow } from './time';

/**
 * The page's storage among the tabs of one browser. SQLite can be open in one of them only: that one, the host, does
 * the work of the others too, and when it is closed, the next takes its place.
 */
const NAME = 'kelvor-storage';

export const hasTabs = true;

/** How long a host may take. One that the system has put to sleep never answers. */
const PATIENCE_MS = 5_000;

/** A new host may have been quicker; more failures have another reason. */
const TRIES = 3;

/** Puts a new thread in the place of SQLite's: one that found the database open elsewhere never gets over it. */
let renewThread: () => void = () => undefined;

const { Worker } = window;
type Source = ConstructorParameters<typeof Worker>;

/**
 * SQLite goes on talking to its first thread. What any of them says reaches it by a place of our own: WebKit passes
 * nothing on through a thread that has ended.
 */
function noteThread(first: Worker, source: Source): void {
  let current = first;
  const said = new EventTarget();
  const listen = () => {
    current.onmessage = ({ data }) => said.dispatchEvent(new MessageEvent('message', { data }));
  };
  first.addEventListener = said.addEventListener.bind(said);
  listen();
  renewThread = () => {
    current.terminate();
    current = new Worker(...source);
    listen();
    first.postMessage = current.postMessage.bind(current);
  };
}

// SQLite makes its thread itself, and hands it to nobody. It is the page's first one.
window.Worker = class extends Worker {
  constructor(...source: Source) {
    super(...source);
    window.Worker = Worker;
    noteThread(this, source);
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

/** A closed tab's files are free a little later than its place. */
async function untilFilesAreFree(): Promise<void> {
  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle('expo-sqlite');
  for await (const file of folder.values()) {
    while (file.kind === 'file' && (await isTaken(file))) await pause(100);
  }
}

const forever = () => new Promise<never>(() => undefined);

/** Gives a way to have work done by the host, be it this tab or another. `open` makes this tab fit for it. */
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
    patience = 0; // until a host is heard of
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
        renewThread();
      }
    }
    for (const id of waiting.keys()) giveUp(id);
  }

  /** Nearly every tab is the only one: it opens the storage without asking anybody. */
  async function start(): Promise<void> {
    try {
      await beHost();
      void navigator.locks?.request(NAME, forever);
    } catch {
      renewThread(); // which also lets go of what files it got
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

/** Calls the listener when another tab releases something that this one could not claim, or is closed with it. */
export function followFreed(listener: () => void): void {
  onFreed = listener;
  if (wasFreed) listener();
  wasFreed = false;
}

/** How long a tab's things are kept for it: it may only be loading anew. */
const RETURN_MS = 2_000;

/** For a tab that is about to claim what was another's. One just loaded doesn't wait: it may be the one to return. */
export const awaitReturn = (): Promise<unknown> =>
  performance.now() < RETURN_MS ? Promise.resolve() : pause(RETURN_MS);

async function awaitFree(id: string): Promise<void> {
  if (awaited.has(id)) return;
  awaited.add(id);
  await navigator.locks.request(`${NAME}:${id}`, () => undefined);
  awaited.delete(id);
  onFreed();
}

/** Locks something for this tab until it releases it or is closed. False when another tab has it. */
export function claim(id: string): Promise<boolean> {
  if (claimed.has(id) || !('locks' in navigator)) return Promise.resolve(true);
  const end = new Promise<void>((free) => {
    claimed.set(id, free);
  });
  return new Promise((settle) => {
    void navigator.locks.request(`${NAME}:${id}`, { ifAvailable: true }, (lock) => {
      if (!lock) {
        claimed.delete(id);
        void awaitFree(id); // a page loaded anew may even come before its own predecessor has gone
      }
      settle(!!lock);
      return lock ? end : undefined;
    });
  });
}

/** What all tabs hold. The browser tells it, also of a tab that sleeps and answers nobody. */
const locksHeld = async (): Promise<(string | undefined)[]> => {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return held.map(({ name }) => name);
};

/** Whether another tab sees to anything. */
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

/** A closing tab releases its rows one by one: a tab that claimed only the last of them would send it first. */
const CLOSING_MS = 100;

/** Claims the rows that `read` finds, and gives those that no other tab has. `first`: what it has found already. */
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
  return (await read()).filter(({ id }) => ours.has(id)); // its last tab may have been done with one just now
}

const accounts = new BroadcastChannel('kelvor-account');

try {
  // Earlier builds delete everything that doesn't match this note, which browsers write too late.
  localStorage.removeItem('account');
} catch {
  // there is no note without storage
}

/** Tells the other tabs who is signed in from now on. */
export const nameAccount = (id: string | null): void => accounts.postMessage(id);

/** For a tab that has learnt that the device belongs to somebody else now. */
export const beginAnew = (): void => window.location.reload();

/** Begins anew when another tab has signed out, or somebody in. `current`: undefined while nobody knows. */
export function followAccount(current: () => string | null | undefined): void {
  accounts.onmessage = ({ data }) => {
    const held = current();
    if (held !== undefined && held !== data) beginAnew();
  };
}

const settings = new BroadcastChannel('kelvor-settings');

/** Tells the other tabs what a setting is from now on. `was`: what this tab has forgotten. */
export const tellSetting = (key: string, value: unknown, was?: unknown): void =>
  settings.postMessage({ key, value, was });

export function followSettings(
  listener: (key: string, value: unknown, was?: unknown) => void,
): void {
  settings.onmessage = ({ data }: MessageEvent<{ key: string; value: unknown; was?: unknown }>) =>
    listener(data.key, data.value, data.was);
}

/** Has the browser ask before it closes the tab, while something would be lost. */
export function askBeforeClosing(isNeeded: () => boolean): void {
  window.addEventListener('beforeunload', (event) => {
    if (isNeeded()) event.preventDefault();
  });
}
