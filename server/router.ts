import type { IncomingMessage } from 'node:http';
import type { AnswerOf, CallName, Calls, Done, NamesIn, Travelling } from '../src/lib/records';
import { type Fields, type Read, record, Wrong } from './checks';
import type { Account, Session, World } from './world';

/** An error answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly detail?: string | number,
    /** The call breaks the contract, so the app has a bug. */
    readonly mistake = false,
  ) {
    super(code);
  }
}

export const refuse = (status: number, code: string, detail?: string | number): never => {
  throw new Refusal(status, code, detail);
};

export const mistake = (why: string): never => {
  throw new Refusal(400, 'bad_request', why, true);
};

export interface Call<Path extends string = string, Query = object, Body = object> {
  world: World;
  request: IncomingMessage;
  /** The unparsed body, for calls with `raw`. */
  bytes: Buffer;
  /** The decoded parts of the path. */
  at: Record<NamesIn<Path>, string>;
  query: Query;
  body: Body;
  /** The id of the signed-in account; "" only on calls that are open to everybody. */
  me: string;
  session: Session | null;
}

export interface Rules<Query extends Fields, Body extends Fields> {
  query?: Query;
  /** Without this, the call has no body. */
  body?: Body;
  /** The body may have fields that the contract doesn't name. They are ignored. */
  loose?: boolean;
  /** Needs no session. */
  open?: boolean;
  /** The body is a file, not JSON. */
  raw?: boolean;
  /** Sent without the headers of other calls. */
  plain?: boolean;
}

export interface Route {
  method: string;
  path: string;
  pattern: RegExp;
  rules: Rules<Fields, Fields>;
  answer: (call: Call<never, never, never>) => unknown;
}

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
type PathsOf<M extends Method> = CallName extends infer Name
  ? Name extends `${M} ${infer Path}`
    ? Path
    : never
  : never;
type NameOf<M extends Method, Path extends string> = `${M} ${Path}` & CallName;

/** A route must accept everything that the app may send, or it doesn't compile. */
type Reads<Name extends CallName, Part extends 'query' | 'body', Fields> =
  Calls[Name] extends Record<Part, infer Sent>
    ? [Sent] extends [Part extends 'query' ? AsText<Fields> : Loose<Fields>]
      ? unknown
      : { [Key in Part]: `not the ${Part} that the contract names` }
    : unknown;
/** Query values are text: the app may pass numbers, and the route parses them. */
type AsText<Fields> = { [Key in keyof Fields]?: string | number };
/** The same fields, with any value. The route's checks test the values at run time. */
type Loose<Value> = Value extends string | number | boolean
  ? string | number | boolean
  : Value extends readonly (infer Item)[]
    ? readonly Loose<Item>[]
    : string extends keyof Value
      ? Value
      : Value extends object
        ? {
            [Key in keyof Value as undefined extends Value[Key] ? never : Key]: Loose<Value[Key]>;
          } & {
            [Key in keyof Value as undefined extends Value[Key] ? Key : never]?: Loose<Value[Key]>;
          }
        : Value;

/** A route returns nothing if the answer is `Done`. (`void` alone would allow any value.) */
type Told<Name extends CallName> = [AnswerOf<Name>] extends [Done]
  ? void | undefined
  : Travelling<AnswerOf<Name>>;

type KeyIn<Named> = Named extends unknown ? keyof Named : never;
type ValueIn<Named, Key> = Named extends { [Field in Key & PropertyKey]?: infer Value }
  ? NonNullable<Value>
  : never;

/** The fields of an answer that the contract doesn't name, at any depth. */
type Surplus<Given, Named> = Given extends string | number
  ? never
  : Given extends readonly (infer Item)[]
    ? Named extends readonly (infer NamedItem)[]
      ? Surplus<Item, NamedItem>
      : never
    : Given extends object
      ? string extends keyof Named
        ? never
        : | Exclude<keyof Given, KeyIn<Named>>
          | { [Key in keyof Given]-?: Surplus<Given[Key], ValueIn<Named, Key>> }[keyof Given]
      : never;

/** A route with surplus fields doesn't compile: the app might read fields that only exist here. */
type NoMore<Given, Named> = [Surplus<Given, Named>] extends [never]
  ? unknown
  : { 'not in the contract': Surplus<Given, Named> };

/** Defines a call of the API. `answer` returns its JSON, whose type stands in src/lib/records. */
export function route<
  const M extends Method,
  const Path extends PathsOf<M>,
  Query extends Fields = Record<never, never>,
  Body extends Fields = Record<never, never>,
  Given extends Told<NameOf<M, Path>> = Told<NameOf<M, Path>>,
>(
  method: M,
  path: Path,
  rules: Rules<Query, Body> &
    Reads<NameOf<M, Path>, 'query', Read<Query>> &
    Reads<NameOf<M, Path>, 'body', Read<Body>>,
  answer: (
    call: Call<Path, Read<Query>, Read<Body>>,
  ) => Given & NoMore<Given, Told<NameOf<M, Path>>>,
): Route {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`);
  return { method, path, pattern, rules, answer: answer as Route['answer'] };
}

export function findRoute(routes: Route[], method: string, path: string) {
  let known = false;
  for (const found of routes) {
    const match = found.pattern.exec(path);
    if (!match) continue;
    known = true;
    if (found.method !== method) continue;
    const at = Object.entries(match.groups ?? {}).map(([k, v]) => [k, decodeURIComponent(v)]);
    return { route: found, at: Object.fromEntries(at) as Record<string, string> };
  }
  throw new Refusal(known ? 405 : 404, 'not_found', `no call ${method} ${path}`, true);
}

export function readFields<F extends Fields>(
  fields: F,
  given: unknown,
  where: string,
  loose = false,
): Read<F> {
  const known = loose && Object.entries(Object(given)).filter(([name]) => name in fields);
  try {
    return record(fields)(known ? Object.fromEntries(known) : given);
  } catch (error) {
    if (error instanceof Wrong) return mistake(`${where}: expected ${error.message}`);
    throw error;
  }
}

/** The signed-in account of a call. */
export const caller = (call: { world: World; me: string }): Account =>
  call.world.accounts.get(call.me) ?? refuse(401, 'unauthorized');
