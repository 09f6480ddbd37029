/**
 * The order of sending. A chat's messages pass two counters: those with a file "upload", then all of them
 * "post". A counter serves one message at a time, in the order they were written. So nothing overtakes at a
 * counter, and a text never waits for the upload of a file.
 */
export type Counter = 'upload' | 'post';

export interface Place {
  readonly chatId: string;
  readonly writtenAt: number;
  counter: Counter;
  /** "coming": it keeps its place, but is not ready to be served. */
  state: 'coming' | 'waiting' | 'served';
  serve: () => void;
  sendAway: (reason: unknown) => void;
  /** A message before this one failed; this one must not arrive first. */
  heldUpBy?: { reason: unknown };
}

/** Of all chats, in the order written. */
const line: Place[] = [];

const nobody = () => undefined;

export function takePlace(chatId: string, writtenAt: number, counter: Counter): Place {
  const place: Place = {
    chatId,
    writtenAt,
    counter,
    state: 'coming',
    serve: nobody,
    sendAway: nobody,
  };
  const behind = line.findIndex((other) => other.writtenAt > writtenAt);
  line.splice(behind < 0 ? line.length : behind, 0, place);
  return place;
}

function callNext(chatId: string): void {
  for (const counter of ['upload', 'post'] as const) {
    const queue = line.filter((place) => place.chatId === chatId && place.counter === counter);
    const [first] = queue;
    if (first?.state !== 'waiting' || queue.some((place) => place.state === 'served')) continue;
    first.state = 'served';
    first.serve();
  }
}

/** Settles when it is the message's turn; fails when a message before it failed. */
export function turnAt(counter: Counter, place: Place): Promise<void> {
  return new Promise((serve, sendAway) => {
    if (place.heldUpBy) return sendAway(place.heldUpBy.reason);
    Object.assign(place, { counter, state: 'waiting', serve, sendAway });
    callNext(place.chatId);
  });
}

export function leaveLine(place: Place): void {
  const at = line.indexOf(place);
  if (at < 0) return;
  line.splice(at, 1);
  callNext(place.chatId);
}

/** Leaves, and lets nobody pass who stood behind at the same counter, or at the one before. */
export function holdUpLine(place: Place, reason: unknown): void {
  const at = line.indexOf(place);
  if (at < 0) return;
  for (const other of line.slice(at + 1)) {
    if (other.chatId !== place.chatId) continue;
    if (place.counter === 'upload' && other.counter === 'post') continue;
    other.heldUpBy = { reason };
    if (other.state !== 'waiting') continue;
    other.state = 'coming'; // it leaves by itself
    other.sendAway(reason);
  }
  leaveLine(place);
}

/** For a message still on its way up, when the one that held it up is tried again. */
export const keepGoing = (place: Place): void => {
  place.heldUpBy = undefined;
};
