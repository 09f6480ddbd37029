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

/** Also reads a text's press-in event, which has the time of the touch that it belongs to. */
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

/** Props that report a view's touches without taking them from other views. */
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

/** Makes a view that isn't a `Press` react to keys and screen readers in the page. */
export const pressedByKeys = (press: () => void): object =>
  isPage
    ? {
        tabIndex: 0,
        onKeyDown: (event: KeyboardEvent) => {
          if (event.key !== 'Enter' && event.key !== ' ') return;
          event.preventDefault();
          press();
        },
        // Screen readers click without a pointer.
        onClick: ({ nativeEvent }: { nativeEvent: { detail?: number } }) => {
          if (nativeEvent.detail === 0) press();
        },
      }
    : {};

const stop = (event: Event) => {
  event.preventDefault();
  event.stopPropagation();
};

/** Blocks the click that follows a swipe in the page. It would press what is under the finger. */
export function swallowClick(): void {
  if (!isPage) return;
  const done = () => setTimeout(() => window.removeEventListener('click', stop, true));
  window.addEventListener('click', stop, true);
  window.addEventListener('pointerup', done, { capture: true, once: true });
}
