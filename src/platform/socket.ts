/** Browsers can't send custom headers when they open a socket. */
export const openSocket = (url: string, _headers: Record<string, string>): WebSocket =>
  new WebSocket(url);
