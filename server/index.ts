import http from 'node:http';
import https from 'node:https';
import type { AddressInfo, Socket } from 'node:net';
import { clearInterval, setInterval } from 'node:timers';
import { routesFor } from './api';
import { Mailbox } from './api/sign-in';
import { testCertificate } from './certificate';
import { Door, type RefusedCall, type SeenCall } from './door';
import { callMatcher, type CallPattern, Faults } from './faults';
import { Hub } from './sockets';
import { Verbs } from './testing';
import { tick } from './time';
import { World } from './world';

export type { RefusedCall, SeenCall } from './door';

export interface ServerOptions {
  /** 0, the default, takes any free port. */
  port?: number;
  /** Tests fill the empty world; the lively one has people, communities and long histories. */
  world?: 'empty' | 'lively';
  /** Folder of the built page to serve beside the API. */
  pages?: string;
  /** Over https, with a certificate that a test has to accept. */
  https?: boolean;
  /** Members of the lively world write, answer, react and type by themselves. */
  actors?: boolean;
  /** The server's clock; `later` moves it on. */
  now?: () => number;
  /** false: a server without a change feed, which sends changes by `changed_since`. */
  feed?: boolean;
  /** Changes kept for one chat; an older cursor gets `change_reset`. */
  feedLength?: number;
  /** Changes in one answer. */
  feedPage?: number;
  /** How long a sent video is "processing" before it is "ready"; 0, the default, skips that. */
  videoMs?: number;
  /** Called with every sign-in code. */
  onCode?: (email: string, code: string) => void;
  /** Called with every refused call. */
  onRefused?: (call: RefusedCall) => void;
}

/** The sign-in code of all addresses at kelvor.test. */
export const FIXED_CODE = '123456';

/** Starts a server with its own world, log and faults. */
export async function startServer(options: ServerOptions = {}): Promise<LocalServer> {
  const server = new LocalServer(options);
  await server.listen();
  return server;
}

export class LocalServer extends Verbs {
  /** The address of the page, "http://localhost:8090". */
  url = '';
  /** The address of the API: `url` + "/api". */
  api = '';
  /** The latest 1000 calls, refused ones included. */
  readonly calls: SeenCall[];
  /** Every refused call. */
  readonly log: RefusedCall[];

  readonly #faults = new Faults();
  readonly #mailbox: Mailbox;
  readonly #http: http.Server;
  readonly #lines = new Set<Socket>();
  #reachable = true;
  #clock?: NodeJS.Timeout;
  #stopActors = () => {};

  constructor(private readonly options: ServerOptions) {
    const { feed = true, feedLength = 1000, feedPage = 100, videoMs = 0 } = options;
    super(new World({ feed, feedLength, feedPage, videoMs }, new Hub(), options.now ?? Date.now));
    this.#mailbox = new Mailbox(
      (email) => (email.endsWith('@kelvor.test') ? FIXED_CODE : undefined),
      options.onCode ?? (() => {}),
    );
    const { pages, onRefused } = options;
    const routes = routesFor(this.#mailbox);
    const door = new Door(this.world, routes, this.#faults, {
      pages,
      onRefused,
      onTyping: (chat, account) => this.typing(chat, account),
    });
    this.calls = door.calls;
    this.log = door.log;
    const answer: http.RequestListener = (...call) => void door.answer(...call);
    this.#http = options.https
      ? https.createServer(testCertificate(), answer)
      : http.createServer(answer);
    this.#http.keepAliveTimeout = 0; // closing as the app reuses it would look like a fault
    this.#http.on('connection', (line: Socket) => {
      if (!this.#reachable) line.destroy();
      this.#lines.add(line);
      line.on('close', () => this.#lines.delete(line));
    });
    this.#http.on('upgrade', door.openSocket);
  }

  async listen() {
    await new Promise<void>((done, fail) => {
      this.#http.once('error', fail).listen(this.options.port ?? 0, done);
    });
    const { port } = this.#http.address() as AddressInfo;
    this.url = `${this.options.https ? 'https' : 'http'}://localhost:${port}`;
    this.api = `${this.url}/api`;
    this.world.api = this.api;
    if (this.options.world === 'lively') {
      const { settle } = await import('./lively');
      settle(this.world);
      this.delay('POST /admin/storage/purge', 900); // deleting many files takes a while
    }
    if (this.options.actors) {
      const { startActors } = await import('./lively/actors');
      this.#stopActors = startActors(this.world);
    }
    this.#clock = setInterval(() => tick(this.world), 250) as unknown as NodeJS.Timeout;
    this.#clock.unref();
  }

  async close() {
    clearInterval(this.#clock);
    this.#stopActors();
    this.disconnect();
    await new Promise<void>((done) => this.#http.close(() => done()));
  }

  // What has arrived

  /** The calls that match, oldest first: `server.seen('POST /chats/:id/read')`. */
  seen(pattern: CallPattern): SeenCall[] {
    const matches = callMatcher(pattern);
    return this.calls.filter((call) => matches(call.method, call.path));
  }

  /** Calls that broke the contract, one line each. Empty unless the app has a bug. */
  get mistakes(): string[] {
    return this.log
      .filter((call) => call.mistake)
      .map((call) => `${call.method} ${call.path}: ${call.detail ?? call.code}`);
  }

  /** The sign-in code sent to an address. */
  codeFor(email: string): string | undefined {
    return this.#mailbox.codeOf(email);
  }

  // Faults. Each affects the next `times` matching calls; the result removes it early.

  /** The call is carried out, but its answer is lost. */
  loseAnswer(pattern: CallPattern, times = 1) {
    return this.#faults.add(pattern, times, { kind: 'lose answer' });
  }

  /** The call never arrives. */
  loseRequest(pattern: CallPattern, times = 1) {
    return this.#faults.add(pattern, times, { kind: 'lose request' });
  }

  /** `server.refuse('POST /chats/lobby/messages', 500, 'server_error')` */
  refuse(
    pattern: CallPattern,
    status: number,
    code: string,
    { detail, times = 1 }: { detail?: string | number; times?: number } = {},
  ) {
    return this.#faults.add(pattern, times, { kind: 'refuse', status, code, detail });
  }

  /** Another page answers, such as the sign-in page of a hotel's network. */
  answerPage(
    pattern: CallPattern,
    { status = 200, type = 'text/html', body = '', times = 1 } = {},
  ) {
    const page = body || '<!doctype html><title>Welcome</title><p>Please accept our terms.</p>';
    return this.#faults.add(pattern, times, { kind: 'page', status, type, body: page });
  }

  delay(pattern: CallPattern, ms: number, times = Infinity) {
    return this.#faults.add(pattern, times, { kind: 'delay', ms });
  }

  /** Holds the next matching call: `await held.arrived`, do something, `held.release()`. */
  hold(pattern: CallPattern): { arrived: Promise<void>; release: () => void } {
    let release = () => {};
    let arrive = () => {};
    const until = new Promise<void>((done) => (release = done));
    const arrived = new Promise<void>((done) => (arrive = done));
    this.#faults.add(pattern, 1, { kind: 'hold', until, arrived: arrive });
    return { arrived, release };
  }

  /** Ends all faults but `disconnect`. */
  liftFaults() {
    this.#faults.clear();
  }

  /** Closes open sockets: all, or those of one account. */
  cutSockets(code = 1012, account?: string) {
    const id = account === undefined ? undefined : this.user(account).id;
    this.world.hub.cut(code, (line) => id === undefined || line.account === id);
  }

  /** Makes the server unreachable: open sockets die, new calls fail. */
  disconnect() {
    this.#reachable = false;
    this.world.hub.drop();
    for (const line of this.#lines) line.destroy();
  }

  reconnect() {
    this.#reachable = true;
  }
}
