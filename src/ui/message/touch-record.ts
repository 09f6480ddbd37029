/**
 * What a finger landed on: the bubble itself, something with a press of its own, or a picture that
 * can be opened.
 */
export type TouchedPart =
  | { kind: 'neutral' }
  | { kind: 'control' }
  | { kind: 'media'; open: () => void };

export const NEUTRAL: TouchedPart = { kind: 'neutral' };
export const CONTROL: TouchedPart = { kind: 'control' };

/** The last two touches of a bubble. */
export interface TouchRecord {
  /** Of the message that was touched. */
  id: string;
  current: TouchedPart;
  time: number;
  previous: TouchedPart;
  previousTime: number;
}

export const NO_TOUCH: TouchRecord = {
  id: '',
  current: NEUTRAL,
  time: 0,
  previous: NEUTRAL,
  previousTime: 0,
};

/** Several views may report one touch. An element inside the bubble takes precedence. */
export function noteTouch(
  last: TouchRecord,
  id: string,
  part: TouchedPart,
  time: number,
): TouchRecord {
  if (last.id === id && last.time === time) {
    return part.kind === 'neutral' ? last : { ...last, current: part };
  }
  return {
    id,
    current: part,
    time,
    previous: last.id === id ? last.current : NEUTRAL,
    previousTime: last.time,
  };
}

/** Whether a double tap was meant for the message: its first tap may have opened a link. */
export const isLike = (
  { id, current, time, previous, previousTime }: TouchRecord,
  shownId: string,
  window: number,
): boolean =>
  id === shownId &&
  current.kind !== 'control' &&
  (previous.kind !== 'control' || time - previousTime > window);
