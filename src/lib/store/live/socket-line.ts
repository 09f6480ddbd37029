import { getToken, parseAnswer } from '../../api';
import { openApiSocket } from '../../media';

/** A WebSocket to the server that reconnects by itself. */
export interface SocketLine {
  /** Does nothing while the socket is connecting or open for the current session. */
  connect(): void;
  isOpen(): boolean;
  /** Sends the frame if the socket is open, and drops it otherwise. */
  send(frame: { type: string }): void;
  /** Closes the socket without a reconnect. Frames that still arrive are ignored. */
  close(code?: number, reason?: string): void;
}

export interface SocketFrame {
  type: string;
  [field: string]: unknown;
}

interface LineOwner {
  /** `again`: this line has been connected before. */
  onOpen(again: boolean): void;
  onFrame(frame: SocketFrame): void;
  onClose(code: number): void;
  /** The close code after which it doesn't reconnect. */
  finalCode: number;
  /** Whether to reconnect, checked after a loss and again after the delay. Missing means yes. */
  isWanted?(): boolean;
}

let isOn = false;

/** Turns reconnecting on at sign-in and off at sign-out. */
export const switchSockets = (on: boolean): void => {
  isOn = on;
};
export const areSocketsOn = (): boolean => isOn;

const FIRST_WAIT_MS = 600;
const LONGEST_WAIT_MS = 15_000;

export const reconnectDelay = (failures: number): number =>
  Math.min(LONGEST_WAIT_MS, FIRST_WAIT_MS * 2 ** failures);

function readFrame(text: unknown): SocketFrame | null {
  const frame = parseAnswer(String(text)) as SocketFrame | null;
  return typeof frame?.type === 'string' ? frame : null;
}

export function socketLine(path: string, owner: LineOwner): SocketLine {
  let socket: WebSocket | undefined;
  let token: string | null = null;
  let failures = 0;
  let connectedBefore = false;
  let retry: ReturnType<typeof setTimeout> | undefined;

  const isWanted = () => isOn && (owner.isWanted?.() ?? true);
  const isLive = () => socket?.readyState === WebSocket.CONNECTING || isOpen();
  const isOpen = () => socket?.readyState === WebSocket.OPEN;

  function close(code?: number, reason?: string) {
    clearTimeout(retry);
    const old = socket;
    socket = undefined;
    try {
      old?.close(code, reason);
    } catch {
      // it is gone either way
    }
  }

  function connect() {
    clearTimeout(retry);
    if (isLive() && token === getToken()) return;
    close();
    const again = connectedBefore;
    connectedBefore = true;
    token = getToken();
    const current = openApiSocket(path);
    socket = current;
    const isCurrent = () => socket === current && getToken() === token;

    current.onopen = () => {
      if (!isCurrent()) return;
      failures = 0;
      owner.onOpen(again);
    };
    current.onmessage = ({ data }) => {
      const frame = isCurrent() && readFrame(data);
      if (frame) owner.onFrame(frame);
    };
    current.onerror = () => undefined; // `onclose` follows
    current.onclose = ({ code }) => {
      if (!isCurrent()) return;
      owner.onClose(code);
      if (code === owner.finalCode || !isCurrent() || !isWanted()) return;
      retry = setTimeout(() => {
        if (isCurrent() && isWanted()) connect();
      }, reconnectDelay(failures));
      failures += 1;
    };
  }

  return {
    connect,
    isOpen,
    send: (frame) => {
      if (isOpen()) socket?.send(JSON.stringify(frame));
    },
    close,
  };
}
