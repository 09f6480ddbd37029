/** Rules for touching a full-screen photo, shared by phones and the page. */
import {
  cancelAnimation,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { WindowPlace } from '../common/open-viewer';
import { CALM, CALM_DUR, useReducedMotion } from '../kit';

/** Where a photo is: its centre from the centre of the page, in points, and its scale. */
export interface Place {
  x: number;
  y: number;
  scale: number;
}

export interface PageSize {
  width: number;
  height: number;
}

export const AT_REST: Place = { x: 0, y: 0, scale: 1 };

/** Vertical distance from which a finger drags the photo away. Sideways it turns the page. */
export const DRAG_FROM = 14;
/** Distance from which a finger moves a zoomed photo. */
export const PAN_FROM = 6;
/** The longest tap, and the longest pause between the two of a pair. */
export const TAP_MS = 250;

const LARGEST = 5;
const ENLARGED = 2.5;
/** Below this scale, a photo doesn't count as zoomed. */
const LEAST_ZOOM = 1.01;
const CLOSES_FROM = 130;
/** In points a second. */
const CLOSING_SPEED = 1100;
const AWAY = 900;
const DIMMEST = 0.15;
const DIMMEST_AT = 300;
const CHROME_GONE_AT = 60;

const clamp = (value: number, least: number, most: number) => {
  'worklet';
  return Math.min(Math.max(value, least), most);
};

/** Moves a zoomed photo no further than to its edges. */
export const heldInside = ({ x, y, scale }: Place, { width, height }: PageSize): Place => {
  'worklet';
  const farthestX = (width * (scale - 1)) / 2;
  const farthestY = (height * (scale - 1)) / 2;
  return { x: clamp(x, -farthestX, farthestX), y: clamp(y, -farthestY, farthestY), scale };
};

/** The photo during a pinch. `factor`: the fingers' distance relative to that at the start. */
export const pinched = (place: Place, scaleBefore: number, factor: number, page: PageSize) => {
  'worklet';
  return heldInside({ ...place, scale: clamp(scaleBefore * factor, 1, LARGEST) }, page);
};

export const isZoomed = (scale: number): boolean => {
  'worklet';
  return scale > LEAST_ZOOM;
};

/** How far a photo flies when it is let go at `y`: 0 if it returns. */
export const flightOf = (y: number, speed: number): number => {
  'worklet';
  if (Math.abs(y) <= CLOSES_FROM && Math.abs(speed) <= CLOSING_SPEED) return 0;
  return (y || speed) < 0 ? -AWAY : AWAY;
};

/** Opacity of the black background while a photo is dragged. */
export const backdropOpacity = (y: number): number => {
  'worklet';
  return Math.max(0, 1 - ((1 - DIMMEST) * Math.abs(y)) / DIMMEST_AT);
};

/** Interpolates between two places. */
export const along = (from: Place, to: Place, part: number): Place => {
  'worklet';
  const between = (a: number, b: number) => a + (b - a) * part;
  return {
    x: between(from.x, to.x),
    y: between(from.y, to.y),
    scale: between(from.scale, to.scale),
  };
};

/** Opacity of header, caption and controls: 0 before the screen below becomes readable. */
export const chromeOpacity = (y: number): number => {
  'worklet';
  return Math.max(0, 1 - Math.abs(y) / CHROME_GONE_AT);
};

/** Where a photo exactly covers its smaller picture in the window, which may be cropped. */
export function placeOver(
  picture: WindowPlace,
  photo: { w?: number; h?: number },
  page: PageSize,
): Place {
  const { w = picture.width, h = picture.height } = photo;
  const fitted = Math.min(page.width / w, page.height / h);
  const covering = Math.max(picture.width / w, picture.height / h);
  return {
    x: picture.x + (picture.width - page.width) / 2,
    y: picture.y + (picture.height - page.height) / 2,
    scale: covering / fitted,
  };
}

interface HandOptions {
  page: PageSize;
  /** How far the photo in front is dragged up or down. The background follows this value. */
  dragged: SharedValue<number>;
  onClose: () => void;
  /** True while the photo is zoomed or under two fingers: the page can't be turned then. */
  onHeld: (isHeld: boolean) => void;
}

/** Applies the rules to one photo. Its functions are worklets, to run where the gestures do. */
export function usePhotoHand({ page, dragged, onClose, onHeld }: HandOptions) {
  const isStill = useReducedMotion(false);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const scale = useSharedValue(1);
  /** The photo's place when the gesture began. */
  const before = useSharedValue(AT_REST);
  const pinchEndedAt = useSharedValue(0);

  const lay = (place: Place) => {
    'worklet';
    x.set(place.x);
    y.set(place.y);
    scale.set(place.scale);
  };
  const glide = (place: Place) => {
    'worklet';
    if (isStill) return lay(place);
    x.set(withTiming(place.x, CALM));
    y.set(withTiming(place.y, CALM));
    scale.set(withTiming(place.scale, CALM));
  };
  const begin = () => {
    'worklet';
    for (const value of [x, y, scale]) cancelAnimation(value);
    before.set({ x: x.get(), y: y.get(), scale: scale.get() });
  };

  return {
    x,
    y,
    scale,
    beginPinch() {
      'worklet';
      begin();
      scheduleOnRN(onHeld, true);
    },
    pinch(factor: number) {
      'worklet';
      lay(pinched({ x: x.get(), y: y.get(), scale: 1 }, before.get().scale, factor, page));
    },
    endPinch() {
      'worklet';
      pinchEndedAt.set(performance.now());
      const zoomed = isZoomed(scale.get());
      if (!zoomed) lay(AT_REST);
      scheduleOnRN(onHeld, zoomed);
    },
    /** False right after a pinch, when fingers lifted one by one look like a tap. */
    isTap(): boolean {
      'worklet';
      return performance.now() - pinchEndedAt.get() > TAP_MS;
    },
    beginPan: begin,
    pan(dx: number, dy: number) {
      'worklet';
      const start = before.get();
      lay(heldInside({ x: start.x + dx, y: start.y + dy, scale: start.scale }, page));
    },
    doubleTap() {
      'worklet';
      const enlarges = !isZoomed(scale.get());
      glide({ x: 0, y: 0, scale: enlarges ? ENLARGED : 1 });
      scheduleOnRN(onHeld, enlarges);
    },
    drag(dy: number) {
      'worklet';
      dragged.set(dy);
    },
    endDrag(speed: number, isWhole = true) {
      'worklet';
      const flight = isWhole ? flightOf(dragged.get(), speed) : 0;
      if (isStill && flight !== 0) return scheduleOnRN(onClose);
      if (flight === 0) {
        dragged.set(isStill ? 0 : withTiming(0, CALM));
        return undefined;
      }
      dragged.set(
        withTiming(flight, { duration: CALM_DUR }, (hasArrived) => {
          if (hasArrived) scheduleOnRN(onClose);
        }),
      );
      return undefined;
    },
    /** Called when the photo is gone: undoes zoom and movement. */
    reset() {
      'worklet';
      for (const value of [x, y, scale]) cancelAnimation(value);
      lay(AT_REST);
      scheduleOnRN(onHeld, false);
    },
  };
}

export type PhotoHand = ReturnType<typeof usePhotoHand>;
