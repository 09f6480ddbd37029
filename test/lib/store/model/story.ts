import type { MessageRecord } from '@/lib/records';
import { type LocalServer, type ServerOptions, startServer } from '../../../../server';
import type { Member } from '../../../../server/world';
import { Clockwork } from './clockwork';
import type { Call } from './network';
import { type App, Phone } from './phone';

export type Person = 'bob' | 'cat';

/** A message that the user has written. */
export interface Written {
  id: string;
  chat: string;
  by: Person;
  /** Where it was written: another tab doesn't show it before it is sent. */
  app: App;
  text: string;
  hasFile: boolean;
  /** Failed calls with it; a server error counts as three. From three on, others may pass it. */
  setbacks: number;
  /** Whether the server had it when it was discarded. */
  wasAccepted?: boolean;
  /** The number of written messages when this one was first seen waiting. */
  waitsSince?: number;
  /** Why it need not arrive: the user let it go, or left the chat. */
  excuse?: string;
  /** Why the server refused it. It stays on the device, for a retry. */
  refusal?: string;
}

/** An edit of a sent message. */
export interface Edited {
  chat: string;
  seq: number;
  by: Person;
  app: App;
  text: string;
  /** Why the server need not have it. */
  excuse?: string;
}

/** An excuse that holds only if the message doesn't stay at the server either. */
export const DISCARDED = 'thrown away';

/** The members of each chat. Some chats belong to one account alone, to find its traces. */
export const MEMBERS: Record<string, Person[]> = {
  lobby: ['bob', 'cat'],
  hall: ['bob', 'cat'],
  den: ['bob'],
  attic: ['cat'],
};

export interface Setting extends ServerOptions {
  /** The app may be open in several tabs. */
  inBrowser?: boolean;
}

/** A phone, its user, and everybody else, from the first sign-in on. */
export class Story {
  readonly world = new Clockwork();
  readonly written: Written[] = [];
  readonly edits: Edited[] = [];
  /** Ended memberships: a user who comes back finds their history as it was. */
  readonly left = new Map<string, Member>();
  /** What has happened, in words. */
  readonly log: string[] = [];
  /** Faults, noted as they happen. */
  readonly faults: string[] = [];
  /** Called on each change that the screens show. */
  onScreen: () => void = () => {};
  phone!: Phone;
  server!: LocalServer;
  /** The account that uses the phone, or used it last. */
  person: Person = 'bob';
  /** The apps with a sign-in or sign-out under way. */
  readonly #busy = new Set<App>();
  #count = 0;

  /** `closely`: the log also names every call. */
  static async begin({ inBrowser, ...options }: Setting = {}, closely = false): Promise<Story> {
    const story = new Story();
    const { world } = story;
    world.rule();
    const server = await startServer({ now: () => world.now, ...options });
    story.server = server;
    server.fill('lobby', ['ann', 'bob', 'cat'], 130);
    server.fill('hall', ['ann', 'bob', 'cat'], 6);
    server.chat('den', { privateMsg: true });
    server.fill('den', ['ann', 'bob'], 50, (seq) => ({ text: `den ${seq}` }));
    server.fill('attic', ['ann', 'cat'], 60, (seq) => ({ text: `attic ${seq}` }));
    for (const [chat, people] of Object.entries(MEMBERS)) {
      server.join(chat, 'ann', { role: 'owner' });
      for (const person of people) server.readBy(chat, person);
    }
    story.phone = new Phone(world, server, inBrowser ? (tab) => void story.reload(tab) : undefined);
    story.phone.network.onAnswer = (call) => {
      if (closely) story.log.push(`    ${inShort(call)}`);
      story.#hear(call);
    };
    story.start();
    await world.pass(100);
    story.signIn('bob');
    await world.pass(2_000);
    return story;
  }

  async end() {
    await this.phone.kill();
    await this.server.close();
    this.phone.throwAway();
  }

  get app(): App {
    return this.phone.app!;
  }

  get state() {
    return this.app.useStore.getState();
  }

  /** Whether the user waits for a sign-in or sign-out. */
  get isBusy(): boolean {
    return this.phone.tabs.some(({ app }) => this.#busy.has(app));
  }

  #wait(what: string, work: () => Promise<unknown>) {
    const { app } = this;
    this.#busy.add(app);
    this.ask(what, work, () => this.#busy.delete(app));
  }

  get isSignedIn(): boolean {
    return this.state.authed && this.app.getToken() !== null;
  }

  /** The chats that the user may write to. */
  get chats(): string[] {
    const { chats } = this.state;
    return Object.keys(chats).filter((id) => chats[id]?.role);
  }

  /** Does something as the user. It may fail only by a failed call or a full disk. */
  ask(what: string, work: () => unknown, done?: () => void) {
    const app = this.app;
    const failed = (error: unknown) => {
      if (this.phone.app !== app || (error as Error).name === 'ApiError') return;
      if ((error as Error).message.includes('disk is full')) return;
      this.faults.push(`${what} failed: ${(error as Error).stack}`);
    };
    try {
      Promise.resolve(this.phone.does(work)).catch(failed).finally(done);
    } catch (error) {
      failed(error);
    }
  }

  signIn(person: Person) {
    this.person = person;
    const id_token = `test:${person}@kelvor.test`;
    this.#wait('signing in', () => this.app.loginWith('/auth/google', { id_token }));
  }

  signOut() {
    this.excuse('signed out', () => true);
    this.excuseEdits('signed out', () => true);
    this.#wait('signing out', () => this.app.logout());
  }

  start() {
    const app = this.phone.open();
    app.useStore.subscribe(() => {
      if (this.phone.app === app) this.onScreen();
    });
    const { db, bootstrap } = app;
    this.ask('starting', () => db.prepareStorage().then(bootstrap, bootstrap));
  }

  /** Closes the tab in front, or another one. The user is then in a remaining tab. */
  async close(tab = this.phone.tab!) {
    await this.phone.close(tab);
    const isUnsaid = this.#wasNotSaid();
    this.excuse(
      'its tab was closed before it was on disk',
      (message) => message.app === tab.app && isUnsaid(message),
    );
    this.#excuseUnsavedEdits((edit) => edit.app === tab.app);
  }

  #excuseUnsavedEdits(test: (edit: Edited) => boolean) {
    const noted = this.phone.kept('edits');
    const isNoted = ({ text }: Edited) => noted.includes(JSON.stringify(text));
    this.excuseEdits('not on disk', (edit) => test(edit) && !isNoted(edit));
  }

  /** For an app that has ended: whether the disk misses what the user wanted with a message. */
  #wasNotSaid(): (message: Written) => boolean {
    const kept = this.phone.unsentIds();
    const noted = this.phone.kept('discards');
    return ({ id, excuse, wasAccepted }) =>
      kept.includes(id) === (excuse === DISCARDED) || (!!wasAccepted && !noted.includes(id));
  }

  /** Reloads a tab, as the app does by itself. */
  async reload(tab: object) {
    const found = this.phone.tabs.find((one) => one === tab);
    if (!found) return;
    const isInFront = found === this.phone.tab;
    await this.close(found);
    this.start();
    if (!isInFront) this.phone.turn();
  }

  /** `isDamaged`: a page of the database is destroyed as well. */
  async kill(isDamaged = false) {
    await this.phone.kill();
    this.noteWaiting(() => true);
    if (isDamaged) this.phone.damage(this.world.chance);
    const isUnsaid = this.#wasNotSaid();
    this.excuse(
      'killed before it was safe on disk',
      (message) => isUnsaid(message) || (message.excuse === DISCARDED && this.phone.wasFull),
    );
    this.#excuseUnsavedEdits(() => true);
    if (this.phone.wasFull || isDamaged) this.excuseEdits('the disk has suffered', () => true);
    // Offline, the next start can't show what the server has and the disk doesn't.
    for (const message of this.phone.wasFull || isDamaged ? this.written : []) {
      if (this.isAccepted(message)) message.excuse ??= 'sent, and not kept';
    }
  }

  /** Writes a text or a caption in a way that shows it at once. */
  write(chat: string, send: (app: App, text: string) => unknown, hasFile = false): string {
    this.#count += 1;
    const text = `${this.person} ${this.#count}`;
    this.ask('sending', () => send(this.app, text));
    const shown = this.state.msgs[chat]?.at(-1);
    if (shown?.text === text) {
      const { id } = shown;
      const excuse = this.isLockedOut(chat) ? 'locked out' : undefined;
      this.written.push({
        id,
        chat,
        by: this.person,
        app: this.app,
        text,
        hasFile,
        setbacks: 0,
        excuse,
      });
    } else this.faults.push(`${text} is not shown`);
    return text;
  }

  /** Notes messages that wait for a connection: they arrive in the order written, with files. */
  noteWaiting(test: (message: Written) => boolean) {
    for (const message of this.written) {
      if (message.waitsSince !== undefined || this.isAccepted(message) || !test(message)) continue;
      message.waitsSince = this.written.length;
    }
  }

  edit(chat: string, { seq, text: before }: MessageRecord): string {
    const text = `${before}!`;
    const edit: Edited = { chat, seq: seq ?? 0, by: this.person, app: this.app, text };
    this.excuseEdits('newer words', (one) => one.chat === chat && one.seq === seq);
    if (this.isLockedOut(chat)) edit.excuse = 'locked out';
    this.edits.push(edit);
    const message = this.state.msgs[chat]!.find((one) => one.seq === seq)!;
    this.ask('editing', () =>
      this.app.editMessage(chat, message, text).catch((error: unknown) => {
        edit.excuse ??= 'its writer was told';
        throw error;
      }),
    );
    return text;
  }

  excuseEdits(reason: string, test: (edit: Edited) => boolean) {
    for (const edit of this.edits) if (test(edit)) edit.excuse ??= reason;
  }

  /** Discards a message. In the end nobody else may have it, even if it was already being sent. */
  discard(chat: string, message: MessageRecord) {
    const written = this.written.find(({ id }) => id === message.id);
    if (written) {
      written.excuse ??= DISCARDED;
      written.wasAccepted = message.status === undefined;
    }
    const keep = (error: unknown) => {
      if (written?.excuse === DISCARDED) written.excuse = undefined;
      throw error;
    };
    this.ask('throwing away', () => this.app.discardPending(chat, message).catch(keep));
  }

  /** The server has ended the session or the membership, and the app may not know it yet. */
  isLockedOut(chat: string): boolean {
    const { sessions, chats } = this.server.world;
    const session = sessions.get(this.app.getToken() ?? '');
    return !session || !!session.ended || !chats.get(chat)?.members.has(session.account);
  }

  /** Excuses these messages from arriving, unless the server has them. */
  excuse(reason: string, test: (message: Written) => boolean) {
    for (const message of this.written) {
      const isOwed = !message.excuse && !this.isAccepted(message);
      if ((isOwed || message.excuse === DISCARDED) && test(message)) message.excuse = reason;
    }
  }

  isAccepted({ chat, by, id }: Written): boolean {
    return !!this.server.world.chats.get(chat)?.byClientId.has(`u_${by}/${id}`);
  }

  #hear({ method, path, body, status, answer }: Call) {
    if (method !== 'POST') return;
    const posted = /^\/chats\/[^/]+\/messages$/.test(path) && (body as { id: string }).id;
    const uploaded = /upload_id=([^&]+)%3Abody/.exec(path)?.[1];
    const message = this.written.find(({ id }) => id === posted || id === uploaded);
    if (!message) return;
    const { error, message: accepted, key } = (answer ?? {}) as Record<string, string | undefined>;
    if (accepted || key) return;
    if (error === 'slow_mode') return;
    if (error === 'muted_by_admin') message.refusal = error;
    else if (status >= 400 && status < 500 && error && error !== 'server_error') {
      message.excuse ??= `refused: ${error}`;
    } else message.setbacks += status === 500 ? 3 : 1;
  }
}

const inShort = ({ method, path, body, status }: Call) => {
  const { text = '' } = (body ?? {}) as { text?: string };
  return `${method} ${path} ${text && `"${text}" `}-> ${status || 'nothing'}`;
};
