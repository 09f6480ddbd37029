/**
 * The order of sending. A chat's messages go through two queues ("counters"): "upload" for those
 * with a file, then "post" for all. Each handles one message at a time, in the order written. Only
 * one case allows overtaking: a new text may pass a file that is uploaded for the first time.
 * Messages that have waited keep their order.
 */
export type Counter = 'upload' | 'post';

export interface Place {
  readonly chatId: string;
  readonly writtenAt: number;
  readonly hasFile: boolean;
  /** It comes from the outbox, so it has waited before. */
  readonly hasWaited: boolean;
  counter: Counter;
  /** "coming": it keeps its place, but is not ready to be served. */
  state: 'coming' | 'waiting' | 'served';
  serve: () => void;
  sendAway: (reason: unknown) => void;
}

/** Of all chats, in the order written. */
let line: readonly Place[] = [];

const nobody = () => undefined;

function enter(place: Place): void {
  const before = line.filter(({ writtenAt }) => writtenAt <= place.writtenAt);
  line = [...before, place, ...line.slice(before.length)];
}

export function takePlace(
  chatId: string,
  writtenAt: number,
  { hasFile = false, hasWaited = false } = {},
): Place {
  const place: Place = {
    chatId,
    writtenAt,
    hasFile,
    hasWaited,
    counter: hasFile ? 'upload' : 'post',
    state: 'coming',
    serve: nobody,
    sendAway: nobody,
  };
  enter(place);
  return place;
}

const mayPass = (place: Place, earlier: Place): boolean =>
  earlier.counter === 'upload' && !earlier.hasWaited && !place.hasWaited && !place.hasFile;

const nextAt = (counter: Counter, queue: readonly Place[]): Place | undefined =>
  counter === 'upload'
    ? queue.find((place) => place.counter === 'upload')
    : queue.find(
        (place, at) =>
          place.counter === 'post' && queue.slice(0, at).every((other) => mayPass(place, other)),
      );

function callNext(chatId: string): void {
  const queue = line.filter((place) => place.chatId === chatId);
  for (const counter of ['upload', 'post'] as const) {
    const next = nextAt(counter, queue);
    const isBusy = queue.some((place) => place.counter === counter && place.state === 'served');
    if (isBusy || next?.state !== 'waiting') continue;
    next.state = 'served';
    next.serve();
  }
}

/** Resolves when it is the message's turn; rejects if an earlier one fails and holds it up. */
export function turnAt(counter: Counter, place: Place): Promise<void> {
  return new Promise((serve, sendAway) => {
    if (!isInLine(place)) enter(place);
    Object.assign(place, { counter, state: 'waiting', serve, sendAway });
    callNext(place.chatId);
  });
}

export const isInLine = (place: Place): boolean => line.includes(place);

function remove(chatId: string, places: readonly Place[]): void {
  line = line.filter((place) => !places.includes(place));
  callNext(chatId);
}

export const leaveLine = (place: Place): void => remove(place.chatId, [place]);

/** Leaves the queue after a failure. Messages that waited behind it are rejected too. */
export function holdUpLine(place: Place, reason: unknown): void {
  const waiting = line
    .slice(line.indexOf(place) + 1)
    .filter(
      (other) =>
        other.chatId === place.chatId && other.state === 'waiting' && !mayPass(other, place),
    );
  remove(place.chatId, [place, ...waiting]);
  for (const other of waiting) other.sendAway(reason);
}
