/*
 * Opens real WebSocket connections with ws and reports what happens on them through the emit
 * callback, as websocketOpen, websocketMessage, websocketClosed and websocketFailed events. Each
 * event carries the id that the caller chose in connect, and the same id later picks the socket
 * for send and close. An unknown id is ignored there.
 */
import { type ClientOptions, WebSocket } from 'ws';

/** WebSocketModule over real sockets. */
export class Sockets {
  readonly #open = new Map<number, WebSocket>();

  constructor(private readonly emit: (event: string, payload: object) => void) {}

  connect(url: string, _protocols: unknown, options: ClientOptions, id: number) {
    const socket = new WebSocket(url, options);
    this.#open.set(id, socket);
    socket.on('open', () => this.emit('websocketOpen', { id, protocol: '' }));
    socket.on('message', (data: Buffer) =>
      this.emit('websocketMessage', { id, type: 'text', data: data.toString() }),
    );
    socket.on('close', (code) => this.emit('websocketClosed', { id, code, reason: '' }));
    socket.on('error', ({ message }) => this.emit('websocketFailed', { id, message }));
  }

  send(message: string, id: number) {
    this.#open.get(id)?.send(message);
  }

  close(code: number, _reason: string, id: number) {
    this.#open.get(id)?.close(code);
  }

  /** Lets the network drop the sockets: nothing arrives any more, and no close event follows. */
  starve() {
    // An EventEmitter throws an 'error' event that nobody listens to, so an empty listener goes
    // back on.
    for (const socket of this.#open.values()) socket.removeAllListeners().on('error', () => {});
  }
}
