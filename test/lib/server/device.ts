import { WebSocket } from 'ws';
import type { LocalServer } from '../../../server';

type Frame = { type: string; [field: string]: any };

/** A signed-in phone that speaks to the server without the app. */
export class Device {
  readonly token: string;
  constructor(
    private readonly server: LocalServer,
    name: string,
    /** An account has one session per kind of device: a second phone signs the first one out. */
    platform?: string,
  ) {
    this.token = server.signIn(name, platform);
  }

  /** The answer's JSON, null without one; a refusal gives `{ status, error, detail }`. */
  async call(method: string, path: string, body?: unknown, headers: Record<string, string> = {}) {
    const answer = await fetch(this.server.api + path, {
      method,
      headers: {
        authorization: `Bearer ${this.token}`,
        'x-lang': 'ar',
        'x-app-cap': 'support, private',
        ...(body !== undefined && { 'content-type': 'application/json' }),
        ...headers,
      },
      body: body instanceof Buffer ? new Uint8Array(body) : JSON.stringify(body),
    });
    const json: any = JSON.parse((await answer.text()) || 'null');
    return answer.ok ? json : { status: answer.status, ...json };
  }

  get = (path: string) => this.call('GET', path);
  post = (path: string, body?: unknown) => this.call('POST', path, body);

  write(chat: string, id: string, text: string, more: object = {}) {
    const body = { id, kind: 'text', text, media: null, reply_to: null, ...more };
    return this.post(`/chats/${chat}/messages`, body);
  }

  /** Opens a socket and gathers its frames; `path` is '/ws' or '/chats/{id}/ws'. */
  async listen(path = '/ws') {
    const frames: Frame[] = [];
    const socket = new WebSocket(
      `${this.server.api.replace('http', 'ws')}${path}?token=${this.token}`,
    );
    const closed = new Promise<number>((done) => socket.on('close', done));
    socket.on('message', (data) => frames.push(JSON.parse((data as Buffer).toString())));
    await new Promise((done) => socket.on('open', done));
    // A frame sent now arrives after everything that was on its way before.
    const settle = () => new Promise((done) => socket.once('pong', done).ping());
    return { frames, closed, socket, settle };
  }
}
