import type { MessageRecord } from '@/lib/records';

export interface ShownPin {
  seq: number;
  /** Absent while the message isn't loaded. */
  message: MessageRecord | undefined;
  /** From 0. */
  place: number;
  count: number;
}

/** The pin to show after this many taps: each tap moves on to the next one. */
export function shownPin(
  pins: readonly number[],
  messages: readonly MessageRecord[],
  taps: number,
): ShownPin | null {
  const loaded = new Map(messages.map((message) => [message.seq, message]));
  const left = pins.filter((seq) => loaded.get(seq)?.kind !== 'deleted');
  const place = taps % left.length;
  const seq = left[place];
  return seq === undefined ? null : { seq, message: loaded.get(seq), place, count: left.length };
}
