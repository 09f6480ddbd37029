import { LocalServer, type ServerOptions } from '../server';

/**
 * A server for the tests of one file. After each of them its faults are lifted, and no call may have been one that it
 * doesn't know.
 */
export function serverForAll(options: ServerOptions = {}): LocalServer {
  const server = new LocalServer(options);
  beforeAll(() => server.listen());
  afterAll(() => server.close());
  afterEach(() => {
    server.liftFaults();
    expect(server.mistakes).toEqual([]);
  });
  return server;
}
