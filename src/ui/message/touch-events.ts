import { type GestureResponderEvent, Platform, type ViewProps } from 'react-native';

export interface Touch {
  time: number;
  x: number;
  y: number;
  /** Fingers on the screen. */
  touches: number;
}

interface TouchHandlers {
  start?: (touch: Touch) => void;
  move?: (touch: Touch) => void;
  end?: (touch: Touch) => void;
  cancel?: () => void;
}

/** In the page a mouse taps as well. */
const isPage = Platform.OS === 'web';

/** Also reads the event of a text's press-in, which belongs to the same touch as the start before it. */
export function readTouch(event: unknown): Touch {
  const { nativeEvent } = event as {
    nativeEvent: GestureResponderEvent['nativeEvent'] & { timeStamp: number; isPrimary: boolean };
  };
  const { pageX: x, pageY: y } = nativeEvent;
  return isPage
    ? { time: nativeEvent.timeStamp, x, y, touches: nativeEvent.isPrimary ? 1 : 2 }
    : { time: nativeEvent.timestamp, x, y, touches: nativeEvent.touches.length };
}

const isOtherButton = (event: unknown): boolean =>
  ((event as { nativeEvent: { button?: number } }).nativeEvent.button ?? 0) > 0;

/** What a view needs to tell of its touches, without taking them from anybody. */
export function touchProps({ start, move, end, cancel }: TouchHandlers): ViewProps {
  const read = (handler?: (touch: Touch) => void) =>
    handler && ((event: unknown) => handler(readTouch(event)));
  if (!isPage) {
    return {
      onTouchStart: read(start),
      onTouchMove: read(move),
      onTouchEnd: read(end),
      onTouchCancel: cancel,
    };
  }
  return {
    onPointerDown: start && ((event) => !isOtherButton(event) && start(readTouch(event))),
    onPointerMove: read(move),
    onPointerUp: read(end),
    onPointerCancel: cancel,
  };
}

/** Makes a view that isn't a button of the kit answer to keys and to screen readers in the page. */
export const pressedByKeys = (press: () => void): object =>
  isPage
    ? {
        tabIndex: 0,
        onKeyDown: (event: KeyboardEvent) => {
          if (event.key !== 'Enter' && event.key !== ' ') return;
          event.preventDefault();
          press();
        },
        // A screen reader clicks without a pointer.
        onClick: ({ nativeEvent }: { nativeEvent: { detail?: number } }) => {
          if (nativeEvent.detail === 0) press();
        },
      }
    : {};

const stop = (event: Event) => {
  event.preventDefault();
  event.stopPropagation();
};

/** In the page a click follows every touch: after a swipe it must not press what lies under the finger. */
export function swallowClick(): void {
  if (!isPage) return;
  const done = () => setTimeout(() => window.removeEventListener('click', stop, true));
  window.addEventListener('click', stop, true);
  window.addEventListener('pointerup', done, { capture: true, once: true });
}
