/**
 * The order of sending. A chat's messages pass two counters: those with a file "upload", then all of them
 * "post". A counter serves one message at a time, in the order they were written. Only one thing may be overtaken:
 * a file on its way up, by a message without one.
 */
export type Counter = 'upload' | 'post';

export interface Place {
  readonly chatId: string;
  readonly writtenAt: number;
  readonly hasFile: boolean;
  counter: Counter;
  /** "coming": it keeps its place, but is not ready to be served. */
  state: 'coming' | 'waiting' | 'served';
  serve: () => void;
  sendAway: (reason: unknown) => void;
}

/** Of all chats, in the order written. */
let line: readonly Place[] = [];

const nobody = () => undefined;

export function takePlace(chatId: string, writtenAt: number, hasFile: boolean): Place {
  const place: Place = {
    chatId,
    writtenAt,
    hasFile,
    counter: hasFile ? 'upload' : 'post',
    state: 'coming',
    serve: nobody,
    sendAway: nobody,
  };
  const before = line.filter((other) => other.writtenAt <= writtenAt);
  line = [...before, place, ...line.slice(before.length)];
  return place;
}

function nextAt(counter: Counter, queue: readonly Place[]): Place | undefined {
  let uploadBefore = false;
  for (const place of queue) {
    const mustWait = counter === 'post' && place.hasFile && uploadBefore;
    if (place.counter === counter && !mustWait) return place;
    uploadBefore ||= place.counter === 'upload';
  }
  return undefined;
}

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

/** Settles when it is the message's turn; fails when one before it failed while it waited. */
export function turnAt(counter: Counter, place: Place): Promise<void> {
  return new Promise((serve, sendAway) => {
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

/** Leaves after a failure and sends away who was waiting for it. */
export function holdUpLine(place: Place, reason: unknown): void {
  const waiting = line
    .slice(line.indexOf(place) + 1)
    .filter(
      ({ chatId, state, hasFile }) =>
        chatId === place.chatId && state === 'waiting' && (place.counter === 'post' || hasFile),
    );
  remove(place.chatId, [place, ...waiting]);
  for (const other of waiting) other.sendAway(reason);
}
