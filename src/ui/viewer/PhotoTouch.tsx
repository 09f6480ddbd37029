/*
 * Turns pointer events on a photo into calls to `hand`. `PhotoTouch` adds its listeners once and
 * feeds them to one `Fingers` object, which keeps the fingers that are down and one current deed.
 * `begin` opens a gesture, `move` decides which kind it is and carries it on, and `end` closes it.
 * Props are read through `situation` at each event, so the listeners see the latest ones without
 * being added again.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import { tapRecognizer } from '../message/tap-recognizer';
import { DRAG_FROM, PAN_FROM, TAP_MS } from './photo-hand';
import type { PhotoTouchProps } from './photo-touch';

interface Point {
  x: number;
  y: number;
  time: number;
}

const pointOf = ({ clientX: x, clientY: y, timeStamp: time }: PointerEvent): Point => ({
  x,
  y,
  time,
});

/** After resting this long, a finger is let go without speed. */
const SPEED_MS = 80;

/** What the fingers on a photo are doing. */
type Deed = 'none' | 'undecided' | 'drag' | 'pan' | 'pinch';

type Situation = Omit<PhotoTouchProps, 'style' | 'children'>;

/** Recognises gestures by pointer events. The browser itself turns the page. */
class Fingers {
  /**
   * By pointer id, two at most. `end` has to remove them, or the next finger to land would count
   * as the second of a pinch.
   */
  #down = new Map<number, Point>();
  #deed: Deed = 'none';
  /** Where the gesture began, and recent positions of its finger. */
  #start: Point = { x: 0, y: 0, time: 0 };
  #trail: Point[] = [];
  #spread = 1;
  #taps = tapRecognizer<null>({
    window: TAP_MS,
    slop: PAN_FROM,
    single: () => this.now().onTap(),
    double: () => this.now().hand.doubleTap(),
  });

  constructor(private readonly now: () => Situation) {}

  /**
   * The gap between the two fingers. It is never below 1, because `move` divides by the gap at the
   * start of the pinch.
   */
  #distance(): number {
    const [one, other] = [...this.#down.values()];
    return one && other ? Math.max(1, Math.hypot(one.x - other.x, one.y - other.y)) : 1;
  }

  begin(event: PointerEvent): void {
    const { isActive, hasPhoto, hand } = this.now();
    // Ignores a third finger, and mouse buttons other than the main one.
    if (!isActive || event.button > 0 || this.#down.size === 2) return;
    const point = pointOf(event);
    this.#down.set(event.pointerId, point);
    if (this.#down.size === 1) {
      this.#deed = 'undecided';
      this.#start = point;
      this.#trail = [point];
      if (hasPhoto) this.#taps.begin(point.time, point.x, point.y, 1);
      return;
    }
    this.#taps.lose();
    // The second finger stops a drag under way, without speed and marked as not whole, before the
    // pinch takes over.
    if (this.#deed === 'drag') hand.endDrag(0, false);
    if (!hasPhoto) return;
    this.#deed = 'pinch';
    this.#spread = this.#distance();
    hand.beginPinch();
  }

  move(event: PointerEvent): void {
    if (!this.#down.has(event.pointerId)) return;
    const { hand, isHeld } = this.now();
    const point = pointOf(event);
    this.#down.set(event.pointerId, point);
    // Relative to the start of the pinch: fingers 100 apart that spread to 150 give 1.5.
    if (this.#deed === 'pinch') return hand.pinch(this.#distance() / this.#spread);
    this.#taps.move(point.x, point.y, 1);
    const dx = point.x - this.#start.x;
    const dy = point.y - this.#start.y;
    // Keeps only the latest positions, so the speed on release comes from the last movement and
    // not from the whole drag.
    this.#trail = [...this.#trail.filter(({ time }) => point.time - time < SPEED_MS), point];
    if (this.#deed === 'drag') return hand.drag(dy);
    if (this.#deed === 'pan') return hand.pan(dx, dy);
    if (this.#deed !== 'undecided') return undefined;
    // A held photo needs `PAN_FROM` in any direction; otherwise `DRAG_FROM` along one axis
    // decides.
    if (isHeld ? Math.hypot(dx, dy) < PAN_FROM : Math.max(Math.abs(dx), Math.abs(dy)) < DRAG_FROM)
      return undefined;
    // The movement counts from here, so that the photo doesn't jump.
    this.#start = point;
    // When the photo isn't held, the larger axis wins: 12 down and 3 across is a drag. The reverse
    // becomes `none`, which leaves the rest of the movement to the browser's scrolling.
    if (isHeld) {
      this.#deed = 'pan';
      hand.beginPan();
    } else this.#deed = Math.abs(dy) > Math.abs(dx) ? 'drag' : 'none';
    return undefined;
  }

  end(event: PointerEvent, isWhole: boolean): void {
    // The window reports every pointer, so those that didn't begin on this photo are dropped here.
    if (!this.#down.delete(event.pointerId)) return;
    const { hand, hasPhoto } = this.now();
    const deed = this.#deed;
    this.#deed = 'none';
    if (deed === 'pinch') {
      hand.endPinch();
      const [left] = this.#down.values();
      if (!left) return;
      // The remaining finger may move the zoomed photo.
      this.#deed = 'undecided';
      // Starts from where this finger is now, so its movement during the pinch doesn't count
      // towards a pan.
      this.#start = left;
      this.#trail = [left];
      return;
    }
    if (deed === 'drag') hand.endDrag(this.#speedAt(event.timeStamp), isWhole);
    if (!isWhole) this.#taps.cancel();
    else if (deed === 'undecided' && hasPhoto) this.#taps.end(event.timeStamp, null);
  }

  /** Vertical speed in points per second, positive downwards. */
  #speedAt(now: number): number {
    // Filtered again by the time of release, since a resting finger sends no moves that would
    // clear old positions from the trail.
    const recent = this.#trail.filter(({ time }) => now - time < SPEED_MS);
    const [first, last] = [recent[0], recent.at(-1)];
    // From y 100 to y 140 within 50 ms gives 1000 × 40 / 50 = 800. A single position, or two with
    // the same time, gives 0 and avoids a division by zero.
    return first && last && last.time > first.time
      ? (1000 * (last.y - first.y)) / (last.time - first.time)
      : 0;
  }

  readonly leave = (): void => this.#taps.lose();
}

/** Two fingers zoom the photo, so the browser must not turn the page. */
const keepFromScrolling = (event: TouchEvent) => {
  if (event.touches.length > 1 && event.cancelable) event.preventDefault();
};

/** Handles touches and the mouse on a photo. */
export function PhotoTouch({ isActive, isHeld, style, children, ...rest }: PhotoTouchProps) {
  const view = useRef<View>(null);
  const situation = useEffectEvent(() => ({ isActive, isHeld, ...rest }));
  useEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const fingers = new Fingers(() => situation());
    const begin = (event: PointerEvent) => fingers.begin(event);
    const move = (event: PointerEvent) => fingers.move(event);
    const up = (event: PointerEvent) => fingers.end(event, true);
    const cancel = (event: PointerEvent) => fingers.end(event, false);
    element.addEventListener('pointerdown', begin);
    // In a passive listener `preventDefault` would have no effect.
    element.addEventListener('touchstart', keepFromScrolling, { passive: false });
    // On the window, so that a gesture is followed to its end even when the pointer leaves the
    // photo.
    window.addEventListener('pointermove', move);
    window.addEventListener('pointerup', up);
    window.addEventListener('pointercancel', cancel);
    return () => {
      fingers.leave();
      element.removeEventListener('pointerdown', begin);
      element.removeEventListener('touchstart', keepFromScrolling);
      window.removeEventListener('pointermove', move);
      window.removeEventListener('pointerup', up);
      window.removeEventListener('pointercancel', cancel);
    };
  }, []);
  return (
    <View ref={view} style={[style, isHeld ? HELD : FREE]}>
      {children}
    </View>
  );
}

/** Only turning the page is left to the browser. */
const FREE = { touchAction: 'pan-x', userSelect: 'none' } as ViewStyle;
/**
 * While the photo is held, one finger pans it, so the browser may not scroll to another page.
 */
const HELD = { touchAction: 'none', userSelect: 'none' } as ViewStyle;
