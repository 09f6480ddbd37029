/*
 * Runs the real API client against a small HTTP server on a free local port, and checks what
 * callers get for good, broken, slow and missing answers. The path of a request tells the server
 * how to behave, so each test picks its answer by the address it calls. The client is loaded once,
 * after BRAND.api has been pointed at the server, and the tests share it together with its token.
 * The last tests need no server: they cover the stored token and the cleaning of parsed answers.
 */
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import type { ApiError } from '@/lib/api-error';
import { BRAND } from '@/lib/brand';
import { endLongWaits } from './short-pauses';

/**
 * Only a type, so the client isn't loaded before the server's address is known.
 */
type Api = typeof import('@/lib/api');

/** Answers `/STATUS/CODE` with that status and error code. */
const server = http.createServer({ keepAliveTimeout: 0 }, (request, response) => {
  // '/403/not_member' gives the status 403 and the code 'not_member'. In '/lessons/drip/heartbeat'
  // the code is 'drip' and the status is no number, so that branch sets its own.
  const [, status, code] = (request.url ?? '').split('/');
  response.statusCode = Number(status);
  if (code === 'silence') return;
  if (code === 'drip') {
    response.statusCode = 200;
    // Eight spaces with 50 ms between them, about 350 ms in all. JSON allows leading spaces, so
    // the complete answer can still be parsed.
    let left = 8;
    const next = () => {
      left -= 1;
      response.write(' ');
      if (left > 0) setTimeout(next, 50);
      else response.end('{"done":true}');
    };
    next();
    return;
  }
  if (code === 'cut') {
    // Promises 100 bytes and closes the connection after 8, so the status arrives but the body
    // never becomes complete.
    response.setHeader('content-length', 100);
    response.write('{"user":', () => request.socket.destroy());
  } else if (code === 'page') response.end('<html>Bad gateway</html>');
  else response.end(code ? JSON.stringify({ error: code, detail: 5 }) : undefined);
});

let client: Api;

beforeAll(async () => {
  await new Promise<void>((done) => server.listen(0, done));
  BRAND.api = `http://localhost:${(server.address() as AddressInfo).port}`;
  client = require('@/lib/api') as Api;
});
afterAll(() => {
  // Ends the connections that are still open, which close() alone would wait for.
  server.closeAllConnections();
  server.close();
});

// An array stands for a rejection with status, code and detail. A body that breaks off counts as
// offline whatever status came before it, and an error page that isn't JSON becomes server_error.
test.each([
  ['/204', null],
  ['/403/not_member', [403, 'not_member', 5]],
  ['/502/page', [502, 'server_error', undefined]],
  ['/200/cut', [0, 'offline', undefined]],
  ['/400/cut', [0, 'offline', undefined]],
])('api() reads the answer to %s', async (path, expected) => {
  const outcome = await client
    .api('GET', path)
    .catch(({ status, code, detail }: ApiError) => [status, code, detail]);
  expect(outcome).toEqual(expected);
});

test('a call without an answer fails as offline after 30 seconds and closes its connection', async () => {
  const { ask } = require('@/lib/ask') as typeof import('@/lib/ask');
  endLongWaits();
  // Listens before the call is made. The server never answers, so the socket closes only when the
  // client gives up.
  const calledOff = new Promise((settle) => {
    server.once('request', (request: http.IncomingMessage) => request.socket.once('close', settle));
  });
  await expect(ask('GET /lessons/:id/play', { id: 'silence' })).rejects.toMatchObject({
    status: 0,
    code: 'offline',
  });
  await calledOff;
  jest.restoreAllMocks();
});

test('a slow answer doesn’t time out while data keeps arriving', async () => {
  const { ask, inTime } = require('@/lib/ask') as typeof import('@/lib/ask');
  endLongWaits();
  const answer = ask('PUT /lessons/:id/heartbeat', { id: 'drip', body: { playing: true } });
  await expect(inTime(answer)).resolves.toBeUndefined();
  jest.restoreAllMocks();
});

test('the session ends once, and only on a session error for its own token', async () => {
  const onEnd = jest.fn();
  client.setUnauthorizedHandler(onEnd);
  // Rejections are swallowed, as only the calls of the handler count here.
  const call = (code: string) => client.api('GET', `/401/${code}`).catch(() => undefined);

  await client.setToken(null);
  // Nobody is signed in, so no session can end. The 401 for wrong_code below concerns the code
  // that was entered, not the session.
  await call('unauthorized');
  await client.setToken('first');
  await call('wrong_code');
  // Sent with the first token and answered after the second is set: the answer must not end the
  // new session.
  const late = call('session_revoked');
  await client.setToken('second');
  await late;
  expect(onEnd).not.toHaveBeenCalled();

  await Promise.all([call('session_expired'), call('session_expired'), call('unauthorized')]);
  expect(onEnd).toHaveBeenCalledTimes(1);
});

test('signing out also removes a token that is still being stored', async () => {
  const secrets = require('expo-secure-store');
  // Will let the held write go on. Until then, the token is on its way to the secure store.
  let store = () => {};
  const write = secrets.setItemAsync;
  jest.spyOn(secrets, 'setItemAsync').mockImplementationOnce(async (...entry) => {
    await new Promise<void>((resolve) => {
      store = resolve;
    });
    await write(...entry);
  });
  const signingIn = client.setToken('short-lived');
  await Promise.resolve();
  const signingOut = client.setToken(null);
  // Lets signing out get as far as it can while the write is still held. If it removed the token
  // now, the write would put it back afterwards.
  await new Promise(setImmediate);
  store();
  await Promise.all([signingIn, signingOut]);
  expect(client.getToken()).toBeNull();
  expect(await client.loadToken()).toBeNull();
});

test('text-direction marks are removed from received names, but not from messages', () => {
  // U+202E turns the direction of the text after it, so this name would look like 'scanexe.pdf' on
  // the screen.
  const answer = { message: { text: 'a\u202eb', media: { name: 'scan\u202efdp.exe' } } };
  const clean = { message: { text: 'a\u202eb', media: { name: 'scanfdp.exe' } } };
  const json = JSON.stringify(answer);
  expect(client.parseAnswer(json)).toEqual(clean);
  // JSON may also contain the mark as an escape, in either case, so looking for the character
  // itself isn't enough.
  expect(client.parseAnswer(json.replaceAll('\u202e', '\\u202E'))).toEqual(clean);
});

test('line breaks are removed from received names, but not from messages and bios', () => {
  const answer = (name: string) => ({ text: 'a\nb', sender: { name }, bio: 'c\nd' });
  // The indentation puts line breaks between the fields too. They aren't part of a name, and the
  // escaped quotes must not end the name early.
  const json = JSON.stringify(answer('A "tall"\n\n\nname'), null, 1);
  expect(client.parseAnswer(json)).toEqual(answer('A "tall" name'));
});
