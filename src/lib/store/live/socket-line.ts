import { getToken, parseAnswer } from '../../api';
import { openApiSocket } from '../../media';

/** A WebSocket of the server that comes back by itself after a loss. */
export interface SocketLine {
  /** Does nothing while the socket is connecting or open for the current session. */
  connect(): void;
  isOpen(): boolean;
  /** Sends the frame when the socket is open; nothing waits for it to open. */
  send(frame: { type: string }): void;
  /** Ends the line: whatever still arrives on it goes unheard, and it doesn't come back. */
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
  /** The close code with which the server asks the client to stay away. */
  finalCode: number;
  /** Whether a lost line should still come back; asked as it is lost and as the wait is over. Always, unless it says no. */
  isWanted?(): boolean;
}

let isOn = false;

/** From sign-in to sign-out, lost lines come back. */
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
    current.onerror = () => undefined; // the close that follows does the work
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
