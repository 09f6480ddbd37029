/** A browser opens sockets without headers of the caller's own. */
export const openSocket = (url: string, _headers: Record<string, string>): WebSocket =>
  new WebSocket(url);
