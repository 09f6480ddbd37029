import http, { type IncomingMessage, type ServerResponse } from 'node:http';
import https from 'node:https';
import type { AddressInfo, Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { clearInterval, setInterval, setTimeout } from 'node:timers';
import { type WebSocket, WebSocketServer } from 'ws';
import { Mailbox } from './auth';
import { testCertificate } from './certificate';
import { callMatcher, type CallPattern, type Fault, Faults } from './faults';
import { sendMedia } from './media';
import { sendPage } from './pages';
import { findRoute, readFields, Refusal, type Route } from './router';
import { routesFor } from './routes';
import { Hub } from './sockets';
import { Verbs } from './testing';
import { tick } from './time';
import { type Session, World } from './world';

export interface ServerOptions {
  /** 0, the default, takes any free port. */
  port?: number;
  /** A test fills an empty world itself; the lively one has people, communities and long histories. */
  world?: 'empty' | 'lively';
  /** Folder of the built page to serve beside the API. */
  pages?: string;
  /** Over https, with a certificate that a test has to accept. */
  https?: boolean;
  /** Members of the lively world write, answer, react and type by themselves. */
  actors?: boolean;
  /** The server's clock; `later` moves it on. */
  now?: () => number;
  /** false: a server without a change feed, which tells changes by `changed_since`. */
  feed?: boolean;
  /** Changes kept for one chat; an older cursor gets `change_reset`. */
  feedLength?: number;
  /** Changes told in one answer. */
  feedPage?: number;
  /** Told of every sign-in code that leaves. */
  onCode?: (email: string, code: string) => void;
  /** Told of every refused call. */
  onRefused?: (call: RefusedCall) => void;
}

export interface SeenCall {
  method: string;
  /** Without "/api" and without the query. */
  path: string;
  query: Record<string, string>;
  body: unknown;
  account: string;
}

export interface RefusedCall {
  method: string;
  path: string;
  status: number;
  code: string;
  detail?: string | number;
  /** The call broke the contract: the app's own fault, whatever the user did. */
  mistake: boolean;
}

/** Addresses of the made-up world always get this sign-in code. */
export const FIXED_CODE = '123456';

const HEADERS = 'authorization, content-type, x-lang, x-app-cap, cache-control, range';
const LANGS = ['ar', 'en', 'fr', 'es'];

/** Starts a server of its own: its world, its log and its faults are shared with nobody. */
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
  readonly calls: SeenCall[] = [];
  /** Every refused call. */
  readonly log: RefusedCall[] = [];

  readonly #faults = new Faults();
  readonly #mailbox: Mailbox;
  readonly #routes: Route[];
  readonly #http: http.Server;
  readonly #sockets = new WebSocketServer({ noServer: true });
  readonly #lines = new Set<Socket>();
  #reachable = true;
  #clock?: NodeJS.Timeout;
  #stopActors = () => {};

  constructor(private readonly options: ServerOptions) {
    const { feed = true, feedLength = 1000, feedPage = 100 } = options;
    super(new World({ feed, feedLength, feedPage }, new Hub(), options.now ?? Date.now));
    this.#mailbox = new Mailbox(
      (email) => (email.endsWith('@kelvor.test') ? FIXED_CODE : undefined),
      options.onCode ?? (() => {}),
    );
    this.#routes = routesFor(this.#mailbox);
    const answer = (request: IncomingMessage, response: ServerResponse) =>
      void this.#answer(request, response);
    this.#http = options.https
      ? https.createServer(testCertificate(), answer)
      : http.createServer(answer);
    this.#http.on('connection', (line: Socket) => {
      if (!this.#reachable) line.destroy();
      this.#lines.add(line);
      line.on('close', () => this.#lines.delete(line));
    });
    this.#http.on('upgrade', (request, line, head) => this.#openSocket(request, line, head));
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
    }
    if (this.options.actors) {
      const { startActors } = await import('./actors');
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

  /** Calls that broke the contract, a line each. An app without faults leaves this empty. */
  get mistakes(): string[] {
    return this.log
      .filter((call) => call.mistake)
      .map((call) => `${call.method} ${call.path}: ${call.detail ?? call.code}`);
  }

  /** The sign-in code on its way to an address. */
  codeFor(email: string): string | undefined {
    return this.#mailbox.codeOf(email);
  }

  // Faults on purpose. Each meets the next `times` calls that match; what it returns lifts it early.

  /** The work is done, but the answer is lost on the way. */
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

  /** Somebody else answers, as a hotel's network does with its sign-in page. */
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

  /** Keeps the next call that matches waiting: `await held.arrived`, do something, `held.release()`. */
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

  /** Nobody reaches the server any more: sockets go dead, new calls fail. */
  disconnect() {
    this.#reachable = false;
    this.world.hub.drop();
    for (const line of this.#lines) line.destroy();
  }

  reconnect() {
    this.#reachable = true;
  }

  // Answering

  async #answer(request: IncomingMessage, response: ServerResponse) {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://server');
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-expose-headers', 'content-length, content-range');
    if (!pathname.startsWith('/api/')) {
      if (this.options.pages !== undefined)
        sendPage(this.options.pages, pathname, request, response);
      else response.writeHead(404).end();
      return;
    }
    if (request.method === 'OPTIONS') {
      response
        .writeHead(204, {
          'access-control-allow-headers': HEADERS,
          'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
          'access-control-max-age': '600',
        })
        .end();
      return;
    }
    const method = request.method ?? 'GET';
    const path = pathname.slice('/api'.length);
    const fault = this.#faults.next(method, path);
    if (fault?.kind === 'lose request') return void request.socket.destroy();
    try {
      const bytes = await readAll(request);
      await this.#undergo(fault);
      if (fault?.kind === 'page') {
        response.writeHead(fault.status, { 'content-type': fault.type }).end(fault.body);
        return;
      }
      const session = this.#sessionOf(request);
      if (path.startsWith('/m/')) {
        const key = decodeURIComponent(path.slice('/m/'.length));
        this.#note({ method, path, query: {}, body: null, account: session?.account ?? '' });
        if (fault?.kind === 'refuse') throw new Refusal(fault.status, fault.code, fault.detail);
        const me = session && !session.ended ? session.account : null;
        sendMedia(this.world, key, me, request, response);
        return;
      }
      const query = Object.fromEntries(searchParams);
      const json = request.headers['content-type']?.startsWith('application/json');
      const body = json ? parse(bytes) : undefined;
      this.#note({ method, path, query, body, account: session?.account ?? '' });
      if (fault?.kind === 'refuse') throw new Refusal(fault.status, fault.code, fault.detail);
      const result = this.#carryOut(request, { method, path, query, body, bytes, session });
      if (fault?.kind === 'lose answer') return void request.socket.destroy();
      response
        .writeHead(200, { 'content-type': 'application/json', 'cache-control': 'no-store' })
        .end(JSON.stringify(result ?? {}));
    } catch (error) {
      if (request.destroyed && !request.complete) return;
      this.#refused(response, method, path, error);
    }
  }

  async #undergo(fault: Fault | undefined) {
    if (fault?.kind === 'delay') await new Promise((done) => setTimeout(done, fault.ms));
    if (fault?.kind === 'hold') {
      fault.arrived();
      await fault.until;
    }
  }

  #note(call: SeenCall) {
    this.calls.push(call);
    if (this.calls.length > 1000) this.calls.shift();
  }

  #sessionOf(request: IncomingMessage): Session | null {
    const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
    return (token !== undefined && this.world.sessions.get(token)) || null;
  }

  #carryOut(
    request: IncomingMessage,
    call: SeenCallParts & { bytes: Buffer; session: Session | null },
  ): unknown {
    const { method, path, query, body, bytes, session } = call;
    const { route, at } = findRoute(this.#routes, method, path);
    const { rules } = route;
    if (!rules.plain) checkHeaders(request);
    if (!rules.open) {
      if (!session) throw new Refusal(401, 'unauthorized');
      if (session.ended) throw new Refusal(401, session.ended);
      session.lastSeen = this.world.now();
    }
    if (bytes.length > 0 && !rules.raw && (!rules.body || body === undefined))
      throw new Refusal(400, 'bad_request', 'a body that this call does not have', true);
    return route.answer({
      world: this.world,
      request,
      bytes,
      at: at as never,
      query: readFields(rules.query ?? {}, query, 'query') as never,
      body: readFields(rules.body ?? {}, body ?? {}, 'body') as never,
      me: session && !session.ended ? session.account : '',
      session,
    });
  }

  #refused(response: ServerResponse, method: string, path: string, error: unknown) {
    const refusal = error instanceof Refusal ? error : new Refusal(500, 'server_error');
    if (!(error instanceof Refusal)) console.error(`${method} ${path}`, error);
    const { status, code, detail, mistake } = refusal;
    const entry = { method, path, status, code, detail, mistake };
    this.log.push(entry);
    this.options.onRefused?.(entry);
    if (response.headersSent) return void response.destroy();
    response
      .writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' })
      .end(JSON.stringify({ error: code, ...(detail !== undefined && { detail }) }));
  }

  // Sockets

  #openSocket(request: IncomingMessage, line: Duplex, head: Buffer) {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://server');
    const place = /^\/api(?:\/chats\/([^/]+))?\/ws$/.exec(pathname);
    if (!place) return void line.destroy();
    this.#sockets.handleUpgrade(request, line, head, (socket) => {
      const session = this.world.sessions.get(searchParams.get('token') ?? '');
      const chat = place[1] === undefined ? null : decodeURIComponent(place[1]);
      if (!session || session.ended) return socket.close(4001, 'unauthorized');
      if (chat !== null && !this.world.chats.get(chat)?.members.has(session.account))
        return socket.close(4003, 'not_member');
      const { token, account } = session;
      this.world.hub.add({ socket, token, account, chat });
      this.#listen(socket, pathname, account, chat);
    });
  }

  #listen(socket: WebSocket, path: string, account: string, chat: string | null) {
    socket.on('message', (data) => {
      const frame = String(data);
      if (chat === null && frame === '{"type":"ping"}') return;
      if (chat !== null && frame === '{"type":"typing"}') return this.typing(chat, account);
      const detail = `unknown frame ${frame.slice(0, 200)}`;
      const entry = { method: 'SOCKET', path, status: 0, code: 'bad_frame', detail, mistake: true };
      this.log.push(entry);
      this.options.onRefused?.(entry);
    });
  }
}

type SeenCallParts = Omit<SeenCall, 'account'>;

async function readAll(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  return Buffer.concat(parts);
}

function parse(bytes: Buffer): unknown {
  try {
    return JSON.parse(bytes.toString());
  } catch {
    throw new Refusal(400, 'bad_request', 'a body that is not JSON', true);
  }
}

function checkHeaders({ headers }: IncomingMessage) {
  if (!LANGS.includes(String(headers['x-lang'])))
    throw new Refusal(400, 'bad_request', 'header x-lang: expected ar, en, fr or es', true);
  if (headers['x-app-cap'] !== 'support, private')
    throw new Refusal(400, 'bad_request', 'header x-app-cap: expected "support, private"', true);
}
