import { api } from './api';
import { ApiError } from './api-error';
import type { AnswerOf, CallName, DoubtfulCall, Given, PressedCall } from './records';
import { readAnswer } from './records/answers';

export const LONGEST_SILENCE_MS = 30_000;

type Listener = () => void;

/** Timers of work that waits for several calls: each chunk of any response restarts them. */
const listeners = new Set<Listener>();

/**
 * Fails as if offline when the server is silent for too long: on a dead connection no response
 * would ever come, and other work waits for this one. Only silence counts, since a long response
 * may take its time on a slow connection. For a function, only its own response counts; for a
 * promise, anything from the server.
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
  /** For names that are sent back to the server unchanged; the views that show them clean them. */
  names?: 'exact';
  /** For calls that the server works on for long before it responds. */
  longestSilence?: number;
}

const queryOf = (fields: object | undefined): string =>
  Object.entries(fields ?? {})
    .flatMap(([name, value]) =>
      value === undefined ? [] : `${name}=${encodeURIComponent(String(value))}`,
    )
    .join('&');

/** Sends any call. Calls that must not be repeated blindly go through `once`. */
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
  // Aborts a call that took too long: phones open five connections to a server, so five unanswered
  // calls would block all others.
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

/** Calls the server: `ask('GET /chats/:id/filters', { id })`. `Calls` has each call's types. */
export const ask = <Name extends Exclude<CallName, DoubtfulCall | PressedCall>>(
  name: Name,
  ...[given, options]: Args<Name>
): Promise<AnswerOf<Name>> => send(name, given, options);
