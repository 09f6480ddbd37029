import { useEffect, useLayoutEffect, useRef } from 'react';
import type { ViewProps } from 'react-native';
import { type TapRecognizer, tapRecognizer } from './tap-recognizer';
import { readTouch, type Touch, touchProps } from './touch-events';
import { CONTROL, isLike, NEUTRAL, NO_TOUCH, noteTouch, type TouchedPart } from './touch-record';

const TAP_MS = 200;
const SLOP = 10;

interface TapActions {
  /** Of the message that is shown now: a row may be used again for another one. */
  id: string;
  /** One tap on the message itself. */
  onTap?: () => void;
  onDoubleTap?: () => void;
}

export interface BubbleTaps {
  /** For the view that holds the whole bubble. */
  column: ViewProps;
  /** For everything with a press of its own. */
  control: ViewProps;
  /** The press-in of links. */
  onLinkPressIn: (event?: unknown) => void;
  /** A picture opens by one tap and is liked by two. */
  onMediaTouch: (touch: Touch, open: () => void) => void;
  /** Forgets the taps so far: the touch became a swipe or a long press. */
  lose: () => void;
}

export function useBubbleTaps(actions: TapActions): BubbleTaps {
  const { id } = actions;
  const latest = useRef(actions);
  const record = useRef(NO_TOUCH);
  const recognizer = useRef<TapRecognizer<{ id: string; part: TouchedPart }>>(null);

  useLayoutEffect(() => {
    latest.current = actions;
  });
  useEffect(() => () => recognizer.current?.lose(), [id]);

  const taps = () =>
    (recognizer.current ??= tapRecognizer({
      window: TAP_MS,
      slop: SLOP,
      single({ id: tapped, part }) {
        if (tapped !== latest.current.id) return;
        if (part.kind === 'media') part.open();
        if (part.kind === 'neutral') latest.current.onTap?.();
      },
      double() {
        if (isLike(record.current, latest.current.id, TAP_MS)) latest.current.onDoubleTap?.();
      },
    }));

  const note = (part: TouchedPart, { time, x, y, touches }: Touch) => {
    taps().begin(time, x, y, touches);
    record.current = noteTouch(record.current, latest.current.id, part, time);
  };

  return {
    column: touchProps({
      start: (touch) => note(NEUTRAL, touch),
      move: ({ x, y, touches }) => taps().move(x, y, touches),
      end: ({ time }) => taps().end(time, { id: record.current.id, part: record.current.current }),
      cancel: () => taps().cancel(),
    }),
    control: touchProps({ start: (touch) => note(CONTROL, touch) }),
    onLinkPressIn: (event) => note(CONTROL, readTouch(event)),
    onMediaTouch: (touch, open) => note({ kind: 'media', open }, touch),
    lose: () => recognizer.current?.lose(),
  };
}
