/** What a new call or screen needs elsewhere, where no type check asks for it. */
import { readdirSync, readFileSync } from 'node:fs';
import { routesFor } from '../../server/api';

/**
 * The names are relative to the folder, with those of its subfolders included.
 */
const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort();

test('the local server answers every call that the contract names', () => {
  const records = filesIn('src/lib/records').filter((file) => file.endsWith('.ts'));
  const code = records.map((file) => readFileSync(`src/lib/records/${file}`, 'utf8')).join('\n');
  // Finds the contract's entries by their layout: a key indented by two spaces, such as 'GET /me',
  // whose object begins with query, body or answer. An entry written in another way is not seen.
  const named = [...code.matchAll(/^ {2}'([A-Z]+ \/[^']*)': \{\s+?(?:query|body|answer)/gm)];
  // The routes are only listed, never run, so an empty object will do.
  const answered = routesFor({} as never).map(({ method, path }) => `${method} ${path}`);
  // If the pattern stopped matching, the list would be empty and the next check would pass for
  // nothing.
  expect(named.length).toBeGreaterThan(200);
  expect(named.map(([, call]) => call).filter((call) => !answered.includes(call!))).toEqual([]);
});

/** These need a signed-out user, a call, or something that was opened before. */
const OPENED_OTHERWISE =
  /^\/(\(auth\)\/.*|index|call|viewer|showroom.*|device-link\/\[id\]|link\/.*|private-requests)$/;

test('test/screens.mts lists every screen, so that the tests for phones and for accessibility open it', () => {
  const screens = readFileSync('test/screens.mts', 'utf8');
  const addresses = [...screens.matchAll(/['`](\/[^'`]*)['`]/g)].map(([, address]) => address!);
  // Names with an underscore or a plus sign are skipped, as the router gives those a special
  // meaning.
  const routes = filesIn('src/app')
    .filter((file) => /^[^_+]*\.tsx$/.test(file))
    .map((file) => `/${file.slice(0, -4)}`);
  // Groups in brackets and a final index are not part of an address, and a parameter stands for
  // one segment. So /chat/[id] is covered by /chat/lobby or /chat/lobby?x=1, but not by
  // /chat/lobby/more.
  const missing = routes.filter((route) => {
    const path = route.replace(/\/\([^)]*\)/g, '').replace(/\/index$/, '');
    const pattern = new RegExp(`^${path.replace(/\[\w+\]/g, '[^/]+')}(\\?|$)`);
    return !OPENED_OTHERWISE.test(route) && !addresses.some((address) => pattern.test(address));
  });
  // Guards against a filter that finds no screens, as above.
  expect(routes.length).toBeGreaterThan(90);
  expect(missing).toEqual([]);
});
