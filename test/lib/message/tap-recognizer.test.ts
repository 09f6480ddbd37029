/*
 * Checks when touches become a tap, a double tap or a like. The first half plays written steps
 * into tapRecognizer with a clock and a timer of its own, so no real time passes, and compares
 * what was heard with the expected lines. The second half needs no clock: it folds a list of
 * touches into one record with noteTouch and asks isLike about the result.
 */
import { tapRecognizer } from '@/ui/message/tap-recognizer';
import {
  CONTROL,
  isLike,
  NEUTRAL,
  NO_TOUCH,
  noteTouch,
  type TouchedPart,
} from '@/ui/message/touch-record';

/** Plays steps like "down 0, up 50, down 150 12 0": a name, its time, and where the finger is. */
function play(steps: string): string {
  const heard: string[] = [];
  let now = 0;
  // Holds one timer at most: scheduling replaces the one before, and cancelling clears it.
  let timer: { at: number; action: () => void } | undefined;
  const taps = tapRecognizer<number>({
    window: 200,
    slop: 10,
    single: (target) => heard.push(`single of ${target} at ${now}`),
    double: () => heard.push(`double at ${now}`),
    schedule: (action, delay) => (timer = { at: now + delay, action }),
    cancel: () => (timer = undefined),
  });
  // The added "rest" matches none of the names below. It only moves the clock on, so that a tap
  // still waiting for a second one is heard.
  for (const step of [...steps.split(', '), 'rest 5000']) {
    const [name, time, x = '0', fingers = '1'] = step.split(' ');
    const until = Number(time);
    // A timer due before this step goes first, with the clock set to its own time: after "up 50"
    // it is due at 250, so "down 251" comes after the single tap. One due at exactly the time of
    // the step waits behind it. It is cleared before its action runs, so that the action may
    // schedule another.
    if (timer && timer.at < until) {
      const { at, action } = timer;
      timer = undefined;
      now = at;
      action();
    }
    now = until;
    if (name === 'down') taps.begin(now, Number(x), 0, Number(fingers));
    if (name === 'move') taps.move(Number(x), 0, Number(fingers));
    // The time of the lift also serves as the target, which is why the expected lines name a tap
    // by it: "single of 50 at 250" is the tap that ended at 50, heard 200 ms later.
    if (name === 'up') taps.end(now, now);
    if (name === 'cancel') taps.cancel();
    if (name === 'lose') taps.lose();
  }
  return heard.join(', ');
}

// Several cases lie just beyond a limit: a touch of 201 ms with a window of 200, a second touch
// 201 ms after the first ended, and a movement of 11 with a slop of 10, where 10 is still allowed.
test.each([
  ['a tap acts when no second one comes', 'down 0, up 50', 'single of 50 at 250'],
  ['two taps are one double tap', 'down 0, up 50, down 150, up 200', 'double at 200'],
  [
    'a third tap starts a new count',
    'down 0, up 50, down 100, up 150, down 200, up 250',
    'double at 150, single of 250 at 450',
  ],
  [
    'a late second touch is a tap of its own',
    'down 0, up 50, down 251, up 300',
    'single of 50 at 250, single of 300 at 500',
  ],
  ['a long touch is no tap', 'down 0, up 201', ''],
  ['a touch that moves is no tap', 'down 0, move 20 11, up 50', ''],
  ['a little movement is allowed', 'down 0, move 20 10, up 50', 'single of 50 at 250'],
  ['two fingers are no tap', 'down 0 0 2, up 50', ''],
  ['a second finger ends a tap', 'down 0, move 20 0 2, up 50', ''],
  ['a scroll ends a tap', 'down 0, cancel 20, up 50', ''],
  [
    'when the second touch is no tap, the first one counts',
    'down 0, up 50, down 100, move 120 40, up 150',
    'single of 50 at 120',
  ],
  [
    'when the second touch lasts, the first one counts at its end',
    'down 0, up 50, down 100, up 400',
    'single of 50 at 400',
  ],
  ['one touch may be reported twice', 'down 0, down 0, up 50', 'single of 50 at 250'],
  ['a lost touch drops the tap before it', 'down 0, up 50, lose 100', ''],
  ['a lost touch is no tap', 'down 0, lose 20, up 50', ''],
])('%s', (_, steps, heard) => {
  expect(play(steps)).toBe(heard);
});

const MEDIA: TouchedPart = { kind: 'media', open: () => undefined };

// A control touched within the window rules out a like, while one touched 201 ms before no longer
// counts. When a link and the message around it report the same touch, the link decides, whichever
// of them reports first.
test.each<[string, [TouchedPart, number][], boolean]>([
  [
    'two on the message',
    [
      [NEUTRAL, 0],
      [NEUTRAL, 150],
    ],
    true,
  ],
  [
    'two on a picture',
    [
      [MEDIA, 0],
      [MEDIA, 150],
    ],
    true,
  ],
  [
    'the first on a link',
    [
      [CONTROL, 0],
      [NEUTRAL, 150],
    ],
    false,
  ],
  [
    'the second on a link',
    [
      [NEUTRAL, 0],
      [CONTROL, 150],
    ],
    false,
  ],
  [
    'a link long before',
    [
      [CONTROL, 0],
      [NEUTRAL, 201],
    ],
    true,
  ],
  [
    'a link inside the message, when both report the touch',
    [
      [CONTROL, 0],
      [NEUTRAL, 0],
      [NEUTRAL, 150],
    ],
    false,
  ],
  [
    'the message first, then the link inside it',
    [
      [NEUTRAL, 0],
      [CONTROL, 0],
      [NEUTRAL, 150],
    ],
    false,
  ],
])('taps like a message: %s', (_, touches, likes) => {
  // The record is passed from touch to touch, so each result depends on the order of the list as
  // well as on the times.
  const record = touches.reduce(
    (last, [part, time]) => noteTouch(last, 'm1', part, 1000 + time),
    NO_TOUCH,
  );
  expect(isLike(record, 'm1', 200)).toBe(likes);
  // The touches were noted for m1, so they never make a like of another message.
  expect(isLike(record, 'm2', 200)).toBe(false);
});
