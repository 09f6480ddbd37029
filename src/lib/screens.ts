import type { Href } from 'expo-router';

type Pathname = Extract<Href, { pathname: string }>['pathname'];
type After<Path, Name extends 'plain' | 'owned'> = Path extends `/(${string})${string}`
  ? never
  : Path extends `/${infer Owned}/[${string}]`
    ? { plain: never; owned: Owned }[Name]
    : Path extends `/${infer Plain}`
      ? { plain: Plain; owned: never }[Name]
      : never;

/** The screens that there are, by their paths: those that stand for themselves... */
export type PlainScreen = After<Pathname, 'plain'>;
/** ...and those of a chat, a person, a lesson, by its id. */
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

/** Such a path needs no decoding. */
const PLAIN = /^\/([\w./-]+\/)?([\w.-]+)(?:\?([^#]*))?$/;

/**
 * The screen at a path, as the stack that holds the screens of these `names` calls it. Undefined: only the router can
 * tell. It matches a path against the patterns of all screens, which it makes and sorts anew each time.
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
