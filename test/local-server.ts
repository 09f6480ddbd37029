import { LocalServer, type ServerOptions } from '../server';

/**
 * A server for the tests of one file. After each test it lifts its faults, and expects that no call
 * broke the contract.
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
