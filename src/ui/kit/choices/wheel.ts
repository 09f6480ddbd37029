import type { View } from 'react-native';
import { isRTL } from '@/i18n';

/** A pause of this length ends a turn of the wheel. */
const PAUSE_MS = 300;

/** A mouse wheel's smallest notch. A trackpad begins with less, and scrolls sideways itself. */
const NOTCH = 25;

/**
 * The current turn, and the element on which a mouse wheel began it. A turn that scrolls the page
 * doesn't move the strips that pass under the mouse.
 */
const turn = { at: -Infinity, begunOn: null as Node | null };

function notice({ timeStamp, target, deltaY }: WheelEvent): void {
  if (timeStamp - turn.at > PAUSE_MS) {
    turn.begunOn = Math.abs(deltaY) < NOTCH ? null : (target as Node);
  }
  turn.at = timeStamp;
}

/** The positions to which strips are gliding. */
const goals = new WeakMap<Element, number>();

/** In each frame, a strip moves by this part of the remaining way, so that a notch isn't a jump. */
const PACE = 0.3;

function glide(strip: Element): void {
  const before = strip.scrollLeft;
  const way = (goals.get(strip) ?? before) - before;
  // Goes the last bit in one step, since browsers may round to whole points.
  strip.scrollLeft += Math.abs(way * PACE) < 1 ? way : way * PACE;
  if (strip.scrollLeft === before) goals.delete(strip);
  else requestAnimationFrame(() => glide(strip));
}

function moveStrip(event: WheelEvent): void {
  const frame = event.currentTarget as Element;
  const strip = frame.firstElementChild;
  // A sideways turn scrolls the strip anyway. One that can't be cancelled already scrolls the page.
  if (!strip || event.deltaX !== 0 || event.ctrlKey || !event.cancelable) return;
  if (!frame.contains(turn.begunOn)) return;
  const reading = isRTL ? -1 : 1; // from right to left, `scrollLeft` is negative
  const room = strip.scrollWidth - strip.clientWidth;
  const from = goals.get(strip) ?? strip.scrollLeft;
  const to = reading * Math.min(room, Math.max(0, reading * from + event.deltaY));
  if (Math.abs(to - from) < 1) return;
  event.preventDefault();
  const isGliding = goals.has(strip);
  goals.set(strip, to);
  if (!isGliding) glide(strip);
}

/** For the frame of a strip: the mouse wheel scrolls the strip to its end, then the page. */
export function turnedByWheel(frame: View | null): void {
  document.addEventListener('wheel', notice, { capture: true, passive: true });
  (frame as HTMLElement | null)?.addEventListener('wheel', moveStrip, { passive: false });
}
