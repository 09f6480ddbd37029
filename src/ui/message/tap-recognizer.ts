interface TapOptions<Target> {
  /** The longest tap, and the longest pause between the two of a pair, in milliseconds. */
  window: number;
  /** How far a finger may stray, in points. */
  slop: number;
  /** A tap that no second one followed. */
  single: (target: Target) => void;
  double: () => void;
  schedule?: (action: () => void, delay: number) => unknown;
  /** Stops what was scheduled. */
  cancel?: (handle: never) => void;
}

export interface TapRecognizer<Target> {
  begin: (time: number, x: number, y: number, touches: number) => void;
  move: (x: number, y: number, touches: number) => void;
  end: (time: number, target: Target) => void;
  /** The touch turned out to be something else. */
  cancel: () => void;
  /** Forgets everything, including a tap that waits for a second one. */
  lose: () => void;
}

/** Tells single taps from double ones. A single tap acts after `window` without a second one. */
export function tapRecognizer<Target>({
  window,
  slop,
  single,
  double,
  schedule = setTimeout,
  cancel: unschedule = clearTimeout,
}: TapOptions<Target>): TapRecognizer<Target> {
  let touch: { time: number; x: number; y: number } | undefined;
  let mayBeSecond = false;
  let first: { target: Target; end: number } | undefined;
  let timer: unknown;

  const stopTimer = () => {
    if (timer !== undefined) unschedule(timer as never);
    timer = undefined;
  };
  const fireFirst = () => {
    stopTimer();
    const fired = first;
    first = undefined;
    if (fired) single(fired.target);
  };
  const fail = () => {
    touch = undefined;
    const wasSecond = mayBeSecond;
    mayBeSecond = false;
    if (wasSecond) fireFirst();
  };

  return {
    begin(time, x, y, touches) {
      if (touch?.time === time) return; // the same touch, reported twice
      mayBeSecond = first !== undefined && time - first.end <= window;
      if (!mayBeSecond) fireFirst();
      stopTimer();
      touch = { time, x, y };
      if (touches > 1) fail();
    },
    move(x, y, touches) {
      if (touch && (touches > 1 || Math.hypot(x - touch.x, y - touch.y) > slop)) fail();
    },
    end(time, target) {
      if (!touch) return;
      if (time - touch.time > window) return fail();
      touch = undefined;
      if (mayBeSecond) {
        mayBeSecond = false;
        first = undefined;
        return double();
      }
      first = { target, end: time };
      timer = schedule(fireFirst, window);
    },
    cancel() {
      if (touch) fail();
    },
    lose() {
      stopTimer();
      touch = undefined;
      mayBeSecond = false;
      first = undefined;
    },
  };
}
