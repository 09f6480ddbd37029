/**
 * Shares the page's storage between the tabs of a browser. SQLite can be open in only one tab, the
 * host, which also does the work of the others. When the host is closed, the next tab takes over.
 */
import { locksHeld } from './tab-claims';
import { dateNow } from './time';

/** The host's lock, and the channel to it. */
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

/** Whether another tab has the storage open. */
export const isStorageElsewhere = async (): Promise<boolean> =>
  !isHost && (await locksHeld()).includes(NAME);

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
