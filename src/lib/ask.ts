import { api } from './api';
import { ApiError } from './api-error';
import type { AnswerOf, CallName, DoubtfulCall, Given, PressedCall } from './records';
import { readAnswer } from './records/answers';

export const LONGEST_SILENCE_MS = 30_000;

type Listener = () => void;

/** Whoever waits for several calls at once: each part of any answer tells them that the line works. */
const listeners = new Set<Listener>();

/**
 * What waits for the server fails as it does without a connection when no answer comes. On a connection that died
 * silently none ever would, and much waits for the call before it. Only silence counts: on a weak line a long answer may
 * take its time. A single call hears its own answer arrive, other work anything that comes from the server.
 */
export async function inTime<Answer>(
  work: Promise<Answer> | ((arrives: Listener) => Promise<Answer>),
  longestSilence = LONGEST_SILENCE_MS,
  giveUp?: () => void,
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let listen: Listener = () => undefined;
  const silence = new Promise<never>((_, reject) => {
    listen = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        reject(new ApiError(0, 'offline'));
        giveUp?.();
      }, longestSilence);
    };
  });
  listeners.add(listen);
  listen();
  try {
    if (typeof work !== 'function') return await Promise.race([work, silence]);
    listeners.delete(listen);
    let isOver = false;
    const arrives = () => {
      if (!isOver) listen();
      listeners.forEach((other) => other());
    };
    return await Promise.race([work(arrives), silence]).finally(() => {
      isOver = true;
    });
  } finally {
    listeners.delete(listen);
    clearTimeout(timer);
  }
}

interface AskOptions {
  /** For names that go back to the server letter by letter: whoever draws them cleans them there. */
  names?: 'exact';
  /** For what the server works on for long before it says a word. */
  longestSilence?: number;
}

const queryOf = (fields: object | undefined): string =>
  Object.entries(fields ?? {})
    .flatMap(([name, value]) =>
      value === undefined ? [] : `${name}=${encodeURIComponent(String(value))}`,
    )
    .join('&');

/** Sends any call; those that need a look before they may be sent again go through `once`. */
export async function send<Name extends CallName>(
  name: Name,
  given?: Given<Name>,
  { names, longestSilence }: AskOptions = {},
): Promise<AnswerOf<Name>> {
  const values = (given ?? {}) as { query?: object; body?: object } & Record<string, unknown>;
  const [method, pattern] = name.split(' ') as ['GET' | 'POST', string];
  const path = pattern.replace(/:(\w+)/g, (_, key: string) =>
    encodeURIComponent(String(values[key])),
  );
  const query = queryOf(values.query);
  const call = new AbortController();
  // One that took too long is called off: a phone has five connections to a server, and as many calls without an answer
  // would keep all others waiting for good.
  const answer = await inTime(
    (arrives) =>
      api(method, path + (query && `?${query}`), values.body, names, call.signal, arrives),
    longestSilence,
    () => call.abort(),
  );
  return readAnswer(name, answer);
}

type Args<Name extends CallName> =
  object extends Given<Name>
    ? [given?: Given<Name>, options?: AskOptions]
    : [given: Given<Name>, options?: AskOptions];

/** Asks the server: `ask('GET /chats/:id/filters', { id })`. What a call carries and answers stands in `Calls`. */
export const ask = <Name extends Exclude<CallName, DoubtfulCall | PressedCall>>(
  name: Name,
  ...[given, options]: Args<Name>
): Promise<AnswerOf<Name>> => send(name, given, options);
