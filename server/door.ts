/*
 * Takes each HTTP request through one path: pages are split from the API, a fault set by a test is
 * applied, and the rest goes to streams, media or a matching route. Whatever is thrown on the way
 * ends in `answer`, which turns it into a logged refusal and a JSON error unless the connection is
 * gone. WebSockets come in through `openSocket`, which either seats them in a meeting or checks
 * the session and adds them to the hub. Both ways record refusals in `log`, and HTTP calls are
 * also kept in `calls`.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout } from 'node:timers';
import { type WebSocket, WebSocketServer } from 'ws';
import { sendStream } from './api/lesson-stream';
import { sendMedia } from './api/media';
import type { Fault, Faults } from './faults';
import { takeSeat } from './meetings';
import { isElsewhere, sendElsewhere, sendPage } from './pages';
import { findRoute, readFields, Refusal, type Route } from './router';
import type { Session, World } from './world';

export interface SeenCall {
  method: string;
  /** Without "/api" and without the query. */
  path: string;
  /**
   * Of a repeated parameter, the last value is kept.
   */
  query: Record<string, string>;
  body: unknown;
  /** Who called; "" without a session. */
  account: string;
}

export interface RefusedCall {
  method: string;
  path: string;
  /**
   * 0 for a bad socket frame, which has no HTTP status.
   */
  status: number;
  code: string;
  detail?: string | number;
  /** The call broke the contract, so the app has a bug. */
  mistake: boolean;
}

/**
 * A browser blocks a cross-origin call that sends a custom header not named here, so a new one has
 * to be added.
 */
const HEADERS = 'authorization, content-type, x-lang, x-app-cap, cache-control, range';
const LANGS = ['ar', 'en', 'fr', 'es'];
const JSON_HEADERS = { 'content-type': 'application/json', 'cache-control': 'no-store' };

/** Receives calls and socket frames, refuses those that break the contract, and logs them. */
export class Door {
  readonly calls: SeenCall[] = [];
  readonly log: RefusedCall[] = [];
  readonly #sockets = new WebSocketServer({ noServer: true });

  constructor(
    private readonly world: World,
    private readonly routes: Route[],
    private readonly faults: Faults,
    private readonly options: {
      pages?: string;
      onRefused?: (call: RefusedCall) => void;
      onTyping: (chat: string, account: string) => void;
    },
  ) {}

  answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const method = request.method ?? 'GET';
    const [target = '/', query = ''] = (request.url ?? '/').split('?');
    // "/api/calls" becomes "/calls", while "/apis" stays as it is. An unchanged path is how the
    // code below recognises a page.
    const path = target.replace(/^\/api(?=\/)/, '');
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-expose-headers', 'content-length, content-range');
    try {
      if (isElsewhere(path)) sendElsewhere(response);
      else if (path === target) this.#sendPage(path, request, response);
      else if (method === 'OPTIONS') allow(response);
      else await this.#undergo(method, path, new URLSearchParams(query), request, response);
    } catch (error) {
      const refusal = error instanceof Refusal ? error : new Refusal(500, 'server_error');
      // Returns before the logging, so a call that a fault cut off isn't listed as refused.
      if (request.socket.destroyed) return; // the caller has gone, or was cut off on purpose
      if (error !== refusal) console.error(`${method} ${path}`, error);
      const { status, code, detail } = refusal;
      this.#refused({ method, path, status, code, detail, mistake: refusal.mistake });
      // The status can't be changed once the headers are out, so breaking the connection is what
      // tells the caller of the failure.
      if (response.headersSent) return void response.destroy();
      const body = { error: code, ...(detail !== undefined && { detail }) };
      response.writeHead(status, JSON_HEADERS).end(JSON.stringify(body));
    }
  };

  #sendPage(path: string, request: IncomingMessage, response: ServerResponse) {
    if (this.options.pages === undefined) response.writeHead(404).end();
    else sendPage(this.options.pages, path, request, response);
  }

  #refused(call: RefusedCall) {
    this.log.push(call);
    this.options.onRefused?.(call);
  }

  /** Carries a call out, with its fault if one is set. */
  async #undergo(
    method: string,
    path: string,
    search: URLSearchParams,
    request: IncomingMessage,
    response: ServerResponse,
  ) {
    const bytes = await readAll(request); // an aborted call doesn't use up a fault
    const fault = this.faults.next(method, path);
    // Leaves before the call is recorded, so it doesn't appear in `calls`.
    if (fault?.kind === 'lose request') return void request.socket.destroy();
    const isJson = request.headers['content-type']?.startsWith('application/json');
    const session = this.#sessionOf(request);
    const call = {
      method,
      path,
      query: Object.fromEntries(search),
      body: isJson ? parse(bytes) : undefined,
      account: session?.account ?? '',
    };
    // Recorded before the fault takes effect, so a test can already see a call that is held or
    // about to be refused.
    this.calls.push(call);
    // Shortens the array in place, because `LocalServer` exposes this same array.
    if (this.calls.length > 1000) this.calls.shift();
    await happen(fault);
    if (fault?.kind === 'refuse') throw new Refusal(fault.status, fault.code, fault.detail);
    if (fault?.kind === 'page') {
      response.writeHead(fault.status, { 'content-type': fault.type }).end(fault.body);
      return;
    }
    // An ended session reads as nobody here, although the recorded call still names its account.
    const reader = session?.ended ? null : (session?.account ?? null);
    if (path.startsWith('/stream/')) {
      // "/stream/a/b" gives a and b.
      const place = path.split('/').slice(2);
      return sendStream(this.world, place, reader, request.headers.range, response);
    }
    if (path.startsWith('/m/')) {
      const key = decodeURIComponent(path.slice('/m/'.length));
      return sendMedia(this.world, key, reader, request, response);
    }
    const result = this.#carryOut(call, bytes, session, request);
    // The work is done and its effects stay; only the answer is missing, unlike with a lost
    // request.
    if (fault?.kind === 'lose answer') return void request.socket.destroy();
    // Browsers cache the pictures they show, so sign-out clears that cache.
    if (path === '/auth/logout') response.setHeader('clear-site-data', '"cache"');
    // Calls whose answer is `Done` get an empty body.
    response.writeHead(200, JSON_HEADERS).end(result === undefined ? '' : JSON.stringify(result));
  }

  /**
   * Returns ended sessions too, so that `#carryOut` can say why the session ended.
   */
  #sessionOf(request: IncomingMessage): Session | null {
    const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
    return (token !== undefined && this.world.sessions.get(token)) || null;
  }

  #carryOut(call: SeenCall, bytes: Buffer, session: Session | null, request: IncomingMessage) {
    const { route, at } = findRoute(this.routes, call.method, call.path);
    const { rules } = route;
    // Precedes the session check, so wrong headers give 400 even to a caller who isn't signed in.
    if (!rules.plain) checkHeaders(request);
    if (!rules.open) {
      if (!session) throw new Refusal(401, 'unauthorized');
      // `ended` holds the reason, which is sent as the error code.
      if (session.ended) throw new Refusal(401, session.ended);
      session.lastSeen = this.world.now();
    }
    // Refuses a body on a route that has no rules for one, and a body not sent as JSON on a route
    // that has. Raw routes read `bytes` themselves.
    if (bytes.length > 0 && !rules.raw && (!rules.body || call.body === undefined))
      throw new Refusal(400, 'bad_request', 'a body that this call does not have', true);
    return route.answer({
      world: this.world,
      request,
      bytes,
      at: at as never,
      query: readFields(rules.query ?? {}, call.query, 'query') as never,
      body: readFields(rules.body ?? {}, call.body ?? {}, 'body', rules.loose) as never,
      me: session && !session.ended ? session.account : '',
      session,
    });
  }

  /**
   * An arrow function, because it is handed over as a bare listener and would otherwise lose
   * `this`.
   */
  openSocket = (request: IncomingMessage, line: Duplex, head: Buffer): void => {
    const [path = '', query] = (request.url ?? '').split('?');
    const seat = /^\/meeting\/([^/]+)$/.exec(path)?.[1];
    if (seat !== undefined) {
      const sit = (socket: WebSocket) => takeSeat(this.world, seat, socket);
      return this.#sockets.handleUpgrade(request, line, head, sit);
    }
    // "/api/ws" is a socket for the whole account, "/api/chats/lobby/ws" one for the chat "lobby".
    const place = /^\/api(?:\/chats\/([^/]+))?\/ws$/.exec(path);
    if (!place) return void line.destroy();
    this.#sockets.handleUpgrade(request, line, head, (socket) => {
      // The token comes in the query because a browser can't set headers on a WebSocket.
      const session = this.world.sessions.get(new URLSearchParams(query).get('token') ?? '');
      const chat = place[1] === undefined ? null : decodeURIComponent(place[1]);
      // Refuses after the upgrade, since a browser can read a close code but not the status of a
      // failed handshake.
      if (!session || session.ended) return socket.close(4001, 'unauthorized');
      if (chat !== null && !this.world.chats.get(chat)?.members.has(session.account))
        return socket.close(4003, 'not_member');
      const { token, account } = session;
      this.world.hub.add({ socket, token, account, chat });
      this.#listen(socket, path, account, chat);
    });
  };

  /**
   * Frames are compared as exact text, so an extra space makes one unknown. A ping is accepted
   * without a reply.
   */
  #listen(socket: WebSocket, path: string, account: string, chat: string | null) {
    socket.on('message', (data) => {
      const frame = (data as Buffer).toString();
      if (chat === null && frame === '{"type":"ping"}') return;
      if (chat !== null && frame === '{"type":"typing"}')
        return this.options.onTyping(chat, account);
      const detail = `unknown frame ${frame.slice(0, 200)}`;
      this.#refused({
        method: 'SOCKET',
        path,
        status: 0,
        code: 'bad_frame',
        detail,
        mistake: true,
      });
    });
  }
}

/** During development, the page may have another origin. */
function allow(response: ServerResponse) {
  response
    .writeHead(204, {
      'access-control-allow-headers': HEADERS,
      'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
      'access-control-max-age': '600',
    })
    .end();
}

async function happen(fault: Fault | undefined) {
  if (fault?.kind === 'delay') await new Promise((done) => setTimeout(done, fault.ms));
  if (fault?.kind === 'hold') {
    // Reports the arrival before waiting; the other way round, a test that awaits `arrived` before
    // it releases the call would wait forever.
    fault.arrived();
    await fault.until;
  }
}

/**
 * Throws when the caller aborts, which ends the call before a fault is picked.
 */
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
  // A missing header becomes the text "undefined", which isn't in the list, so it is refused too.
  if (!LANGS.includes(String(headers['x-lang'])))
    throw new Refusal(400, 'bad_request', 'header x-lang: expected ar, en, fr or es', true);
  if (headers['x-app-cap'] !== 'support, private')
    throw new Refusal(400, 'bad_request', 'header x-app-cap: expected "support, private"', true);
}
