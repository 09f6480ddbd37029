import { WebSocket } from 'ws';
import type { LocalServer } from '../../../../server';
import { allIsQuiet, type Clockwork } from './clockwork';

const realFetch = globalThis.fetch;

const HEADERS = { 'x-lang': 'en', 'x-app-cap': 'support, private', connection: 'close' };

/** A call of the app, with its outcome. */
export interface Call {
  method: string;
  path: string;
  body: unknown;
  /** 0 if the app got no answer. */
  status: number;
  answer: unknown;
}

/**
 * The phone's connection: real requests and sockets, which wait for their turn in the clockwork.
 */
export class Network {
  /** The delays of the next calls, in ms each way. */
  delays: number[] = [];
  /** Called with every answer, as the app gets it. */
  onAnswer: (call: Call) => void = () => {};
  isLost = false;
  /** Counts lost connections: answers on their way are lost with them. */
  #losses = 0;
  readonly #lines = new Map<WebSocket, object | undefined>();
  /** Requests that have left the app, but not reached the server. */
  readonly #underway = new Map<() => Promise<unknown>, object | undefined>();

  constructor(
    private readonly world: Clockwork,
    private readonly server: LocalServer,
    private readonly token: () => string | null,
  ) {}

  /** Gives the app this network. */
  rule() {
    const { world } = this;
    const connect = (url: string, options?: object) => this.#connect(url, options);
    Object.assign(globalThis, {
      fetch: (url: string, init?: RequestInit) => this.#fetch(url, init),
      WebSocket: class extends PhoneSocket {
        constructor(url: string, _protocols?: undefined, options?: object) {
          super(world, () => connect(url, options));
        }
      },
    });
  }

  async #fetch(url: string, init: RequestInit = {}): Promise<Response> {
    const path = url.slice(this.server.api.length);
    const call = { method: init.method ?? 'GET', path, body: read(init.body) };
    const delay = this.delays.shift() ?? 0;
    // No endless delay for uploads, which the system ends itself, nor for a sign-in, whose user
    // waits.
    const wait = /^.(media|auth)/.test(path) ? Math.min(delay, 50_000) : delay;
    const lane = this.world.newLane(`${call.method} ${path}`);
    let given: Promise<{ status: number; text: string }> | undefined;
    const give = () => (given ??= this.#ask(url, init));
    this.#underway.set(give, this.world.owner);
    await this.world.later(lane, () => give().catch(() => undefined), wait);
    this.#underway.delete(give);
    const losses = this.#losses;
    return this.world.later(
      lane,
      async () => {
        try {
          const { status, text } = await give();
          if (losses !== this.#losses) throw new TypeError('connection lost');
          this.onAnswer({ ...call, status, answer: read(text) });
          return new Response(text, { status });
        } catch (error) {
          this.onAnswer({ ...call, status: 0, answer: null });
          throw error;
        }
      },
      wait,
    );
  }

  async #ask(url: string, { method, headers, body }: RequestInit) {
    this.world.aMoment();
    try {
      // A new connection each time, so that no dead one is reused.
      const response = await realFetch(url, {
        method,
        headers: { ...(headers as Record<string, string>), connection: 'close' },
        body,
      });
      return { status: response.status, text: await response.text() };
    } finally {
      await this.settle();
    }
  }

  #connect(url: string, options?: object): WebSocket {
    const line = new WebSocket(url, options);
    this.#lines.set(line, this.world.owner);
    line.on('close', () => this.#lines.delete(line));
    line.on('error', () => undefined);
    return line;
  }

  lose() {
    this.isLost = true;
    this.#losses += 1;
    this.server.disconnect();
  }

  find() {
    this.isLost = false;
    this.server.reconnect();
  }

  /** Waits until everything that the server has sent so far has arrived. */
  async settle() {
    await Promise.all([...this.#lines.keys()].map(everythingSaid));
    await allIsQuiet();
  }

  /** Requests what the server would answer now, unnoticed by the app. */
  async see(path: string): Promise<unknown> {
    const headers = { authorization: `Bearer ${this.token()}`, ...HEADERS };
    const response = await realFetch(this.server.api + path, { headers });
    if (!response.ok) throw new Error(`${path}: ${await response.text()}`);
    return response.json();
  }

  /** Ends the connections of the app or of one tab. Sent requests may still reach the server. */
  async die(arrives: () => boolean, owner?: object) {
    const isGone = ([, whose]: [unknown, object | undefined]) => !owner || whose === owner;
    for (const [give] of [...this.#underway].filter(isGone)) {
      this.#underway.delete(give);
      if (arrives()) await give().catch(() => undefined);
    }
    for (const [line] of [...this.#lines].filter(isGone)) line.terminate();
    await this.settle();
  }
}

const read = (text: unknown): unknown => {
  try {
    return JSON.parse(text as string);
  } catch {
    return null;
  }
};

const either = (line: WebSocket, ...events: ('open' | 'pong' | 'close')[]) =>
  new Promise<void>((resolve) => {
    const done = () => {
      for (const event of events) line.off(event, done);
      resolve();
    };
    for (const event of events) line.on(event, done);
  });

/** Resolves when everything sent before has arrived: the answer to a ping comes last. */
async function everythingSaid(line: WebSocket) {
  if (line.readyState === WebSocket.CLOSED) return;
  if (line.readyState === WebSocket.OPEN) line.ping(undefined, undefined, () => undefined);
  await either(line, 'pong', 'close');
}

class PhoneSocket {
  static readonly CONNECTING = 0;
  static readonly OPEN = 1;
  static readonly CLOSING = 2;
  static readonly CLOSED = 3;
  readyState: number = PhoneSocket.CONNECTING;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: (event: { code: number }) => void;
  onerror?: () => void;
  #line?: WebSocket;

  constructor(world: Clockwork, connect: () => WebSocket) {
    const lane = world.newLane('socket');
    void world.later(lane, async () => {
      if (this.readyState === PhoneSocket.CLOSING) return this.#end(1006);
      const line = connect();
      this.#line = line;
      line.on('message', (data) => {
        void world.later(lane, () => {
          if (this.readyState === PhoneSocket.OPEN)
            this.onmessage?.({ data: (data as Buffer).toString() });
        });
      });
      line.on('close', (code) => void world.later(lane, () => this.#end(code)));
      let isOpen = false;
      line.once('open', () => (isOpen = true));
      await either(line, 'open', 'close');
      await everythingSaid(line);
      if (!isOpen || this.readyState !== PhoneSocket.CONNECTING) return;
      this.readyState = PhoneSocket.OPEN;
      this.onopen?.();
    });
  }

  #end(code: number) {
    this.readyState = PhoneSocket.CLOSED;
    this.onclose?.({ code });
  }

  send(frame: string) {
    if (this.#line?.readyState === WebSocket.OPEN) this.#line.send(frame);
  }

  close(code?: number, reason?: string) {
    if (this.readyState >= PhoneSocket.CLOSING) return;
    this.readyState = PhoneSocket.CLOSING;
    this.#line?.close(code, reason);
  }
}
