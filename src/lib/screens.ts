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
