import type { Clockwork } from './clockwork';

/** A tab, as the owner of channels and locks. */
type Tab = object;

interface Wish {
  name: string;
  tab: Tab;
  grant: () => void;
}

/** What the tabs of one browser share beside its disk: channels and locks. */
export class Browser {
  readonly #channels = new Map<TabChannel, Tab>();
  readonly #locks = new Map<string, Tab>();
  /**
   * In the order of asking; the first wish for a name is served first.
   */
  #wishes: Wish[] = [];

  constructor(
    private readonly world: Clockwork,
    /** Reloads a tab. */
    private readonly reload: (tab: Tab) => void,
    /** Whether another tab than this one has the database open. */
    private readonly isElsewhere: (tab: Tab | undefined) => boolean,
  ) {}

  /** Installs them for the app that is loaded next. */
  rule() {
    const { world } = this;
    const channels = this.#channels;
    const request = (name: string, ...rest: unknown[]) => this.#request(name, ...rest);
    // Fails as long as another tab has the database open, which lets the app find out whether the
    // files are free.
    const createWritable = async () => {
      if (this.isElsewhere(world.owner)) {
        throw new DOMException('open in another tab', 'NoModificationAllowedError');
      }
      return { abort: async () => undefined };
    };
    // Returns itself for any name, so every path leads to the same single file.
    const folder = {
      getDirectoryHandle: async () => folder,
      async *values() {
        yield { kind: 'file', createWritable };
      },
    };
    Object.assign(globalThis, {
      Worker: class {},
      BroadcastChannel: class extends TabChannel {
        constructor(name: string) {
          super(world, name, channels);
        }
      },
      navigator: {
        product: 'ReactNative',
        locks: { request },
        storage: { getDirectory: async () => folder },
      },
      location: { reload: () => this.reload(world.owner!) },
      addEventListener: () => undefined,
    });
  }

  #request(name: string, ...rest: unknown[]): Promise<unknown> {
    // The work is the last argument, with or without options before it.
    const work = rest.pop() as (lock: object | null) => unknown;
    const { ifAvailable = false } = (rest[0] ?? {}) as { ifAvailable?: boolean };
    // Read now, because another tab may be the owner by the time the lock is granted.
    const tab = this.world.owner!;
    return new Promise((settle) => {
      const grant = () => {
        this.#locks.set(name, tab);
        const done = Promise.resolve(work({ name }));
        // The lock is held until the work is done, and is freed before the caller hears of it.
        void done.finally(() => this.#free(name)).then(settle);
      };
      void this.world.later('locks', () => {
        if (!this.#locks.has(name)) grant();
        else if (ifAvailable) settle(work(null));
        else this.#wishes.push({ name, tab, grant });
      });
    });
  }

  #free(name: string) {
    this.#locks.delete(name);
    const next = this.#wishes.find((wish) => wish.name === name);
    if (!next) return;
    this.#wishes = this.#wishes.filter((wish) => wish !== next);
    // Taken for the next tab at once, although its work starts later, so that no other request can
    // slip in between.
    this.#locks.set(name, next.tab);
    this.world.as(next.tab, () => void this.world.later('locks', next.grant));
  }

  /** Closes a tab: its locks go to others. */
  leave(tab: Tab) {
    for (const [channel, owner] of this.#channels)
      if (owner === tab) this.#channels.delete(channel);
    // The tab's wishes go first, or a lock freed below could be handed back to the tab that is
    // closing.
    this.#wishes = this.#wishes.filter((wish) => wish.tab !== tab);
    for (const [name, owner] of this.#locks) if (owner === tab) this.#free(name);
  }
}

class TabChannel {
  onmessage?: (event: { data: unknown }) => void;

  constructor(
    private readonly world: Clockwork,
    private readonly name: string,
    private readonly all: Map<TabChannel, Tab>,
  ) {
    all.set(this, world.owner!);
  }

  postMessage(data: unknown) {
    for (const [other, tab] of this.all) {
      // A channel doesn't hear itself, but another one of the same name does, even in the same
      // tab.
      if (other === this || other.name !== this.name) continue;
      const hear = () => other.onmessage?.({ data });
      this.world.as(tab, () => void this.world.later(`channel ${this.name}`, hear));
    }
  }
}
