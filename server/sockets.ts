import type { WebSocket } from 'ws';
import type { ChatFrame, HubFrame } from '../src/lib/records';

interface Line {
  socket: WebSocket;
  token: string;
  account: string;
  /** Null on an account socket. */
  chat: string | null;
}

/** The open sockets. Frames go out at once, in the order in which things happened. */
export class Hub {
  lines = new Set<Line>();

  add(line: Line) {
    this.lines.add(line);
    line.socket.on('close', () => this.lines.delete(line));
    line.socket.on('error', () => this.lines.delete(line));
  }

  /** Sends to every device of the account. */
  toAccount(account: string, frame: HubFrame) {
    for (const line of this.lines)
      if (line.chat === null && line.account === account) line.socket.send(JSON.stringify(frame));
  }

  /** Sends to everybody who has the chat open, unless `frameFor` returns null for them. */
  inChat(chat: string, frameFor: (account: string) => ChatFrame | null) {
    for (const line of this.lines) {
      if (line.chat !== chat) continue;
      const frame = frameFor(line.account);
      if (frame) line.socket.send(JSON.stringify(frame));
    }
  }

  isOpen(account: string, chat: string | null = null): boolean {
    return [...this.lines].some((line) => line.account === account && line.chat === chat);
  }

  /** Closes the sockets that match; without `match`, all. */
  cut(code: number, match: (line: Line) => boolean = () => true, reason = '') {
    for (const line of this.lines) if (match(line)) line.socket.close(code, reason);
  }

  /** Cuts all sockets without a closing frame, as when a phone loses its network. */
  drop() {
    for (const line of this.lines) line.socket.terminate();
    this.lines.clear();
  }
}
