/**
 * Opens a socket with custom headers through React Native's third constructor argument, which the
 * DOM typings lack.
 */
type SocketWithHeaders = new (
  url: string,
  protocols: undefined,
  options: { headers: Record<string, string> },
) => WebSocket;

export const openSocket = (url: string, headers: Record<string, string>): WebSocket =>
  new (WebSocket as unknown as SocketWithHeaders)(url, undefined, { headers });
