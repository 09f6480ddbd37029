import type { View } from 'react-native';
import { isRTL } from '@/i18n';

/** Such a pause ends a turn of the wheel. */
const PAUSE_MS = 300;

/** The least that a notch of a wheel moves. Fingers on a trackpad begin with less, and can move a strip sideways. */
const NOTCH = 25;

/**
 * The turn that is going on, and where it began if a wheel makes it. One that moves the page leaves the strips alone that
 * come by under the mouse.
 */
const turn = { at: -Infinity, begunOn: null as Node | null };

function notice({ timeStamp, target, deltaY }: WheelEvent): void {
  if (timeStamp - turn.at > PAUSE_MS) {
    turn.begunOn = Math.abs(deltaY) < NOTCH ? null : (target as Node);
  }
  turn.at = timeStamp;
}

/** Where strips are on their way to. */
const goals = new WeakMap<Element, number>();

/** In each frame, a strip goes such a share of its way: a notch of the wheel is no leap. */
const PACE = 0.3;

function glide(strip: Element): void {
  const before = strip.scrollLeft;
  const way = (goals.get(strip) ?? before) - before;
  // A browser may round to whole points.
  strip.scrollLeft += Math.abs(way * PACE) < 1 ? way : way * PACE;
  if (strip.scrollLeft === before) goals.delete(strip);
  else requestAnimationFrame(() => glide(strip));
}

function moveStrip(event: WheelEvent): void {
  const frame = event.currentTarget as Element;
  const strip = frame.firstElementChild;
  // What goes sideways moves the strip by itself. What can't be kept already moves the page.
  if (!strip || event.deltaX !== 0 || event.ctrlKey || !event.cancelable) return;
  if (!frame.contains(turn.begunOn)) return;
  const reading = isRTL ? -1 : 1; // the browser counts from where reading starts, to the left in negative numbers
  const room = strip.scrollWidth - strip.clientWidth;
  const from = goals.get(strip) ?? strip.scrollLeft;
  const to = reading * Math.min(room, Math.max(0, reading * from + event.deltaY));
  if (Math.abs(to - from) < 1) return;
  event.preventDefault();
  const isGliding = goals.has(strip);
  goals.set(strip, to);
  if (!isGliding) glide(strip);
}

/** For the frame of a strip: the one wheel of a mouse moves the strip as far as it goes, and only then the page. */
export function turnedByWheel(frame: View | null): void {
  document.addEventListener('wheel', notice, { capture: true, passive: true });
  (frame as HTMLElement | null)?.addEventListener('wheel', moveStrip, { passive: false });
}
