import type { Href } from 'expo-router';

type Pathname = Extract<Href, { pathname: string }>['pathname'];
type After<Path, Name extends 'plain' | 'owned'> = Path extends `/(${string})${string}`
  ? never
  : Path extends `/${infer Owned}/[${string}]`
    ? { plain: never; owned: Owned }[Name]
    : Path extends `/${infer Plain}`
      ? { plain: Plain; owned: never }[Name]
      : never;

/** Paths of the screens without an id. */
export type PlainScreen = After<Pathname, 'plain'>;
/** Paths of the screens that need the id of a chat, a user, a lesson and so on. */
export type OwnedScreen = After<Pathname, 'owned'>;

type Params = Record<string, string>;

const withParams = (path: string, params: Params = {}): Href => {
  const query = new URLSearchParams(params).toString();
  return `${path}${query && `?${query}`}` as Href;
};

export const plainScreen = (name: PlainScreen, params?: Params): Href =>
  withParams(`/${name}`, params);

export const screenOf = (name: OwnedScreen, id: string, params?: Params): Href =>
  withParams(`/${name}/${encodeURIComponent(id)}`, params);

/** Matches paths that need no decoding. */
const PLAIN = /^\/([\w./-]+\/)?([\w.-]+)(?:\?([^#]*))?$/;

/**
 * Finds the screen at a path, by its name in the stack whose screens are `names`. Undefined if only
 * the router can tell. Faster than the router, which builds and sorts the patterns of all screens
 * for each path.
 */
export function screenAt(path: string, names: readonly string[]) {
  const [, folder = '', id, query] = PLAIN.exec(path) ?? [];
  if (id === undefined) return undefined;
  const params = Object.fromEntries(new URLSearchParams(query));
  if (names.includes(folder + id)) return { name: folder + id, params };
  const isOwned = (name: string) =>
    name.startsWith(`${folder}[`) && !name.includes('/', folder.length);
  const name = names.find(isOwned);
  return name && { name, params: { ...params, [name.slice(folder.length + 1, -1)]: id } };
}
