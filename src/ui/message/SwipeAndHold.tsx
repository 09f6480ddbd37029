import { use, useEffect, useRef, useState } from 'react';
import { View, type ViewStyle } from 'react-native';
import { CALM_DUR, Icon, useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';
import { replyHint } from './reply-hint';
import {
  FARTHEST,
  HINT_FROM,
  HINT_LEAST_SIZE,
  HINT_TO,
  HOLD_MS,
  PullContext,
  READING,
  REPLIES,
  STRAY,
  SWIPE_START,
  type SwipeAndHoldProps,
} from './swipe-rules';
import { swallowClick } from './touch-events';

const elementOf = (view: View | null) => view as unknown as HTMLElement | null;

/**
 * Content that can be swiped to reply, and held to open its menu. A long list has one for each
 * message, so it only listens for the start of a touch, and moves its element without rendering.
 */
export function SwipeAndHold({
  id,
  canSwipe,
  canHold,
  onSwipeStart,
  onReply,
  onHold,
  style,
  children,
  ...rest
}: SwipeAndHoldProps) {
  const isReduced = useReducedMotion(false);
  const tellPull = use(PullContext);
  const column = useRef<View>(null);
  const hint = useRef<View>(null);
  const letGo = useRef<() => void>(undefined);
  const isFinger = useRef(false);
  const [swiped, setSwiped] = useState('');
  useEffect(() => () => letGo.current?.(), [id]);

  const pull = (distance: number, isGoingBack: boolean) => {
    const transition = isGoingBack && !isReduced ? `${CALM_DUR}ms ease-out` : '';
    const shown = Math.min(Math.max((distance - HINT_FROM) / (HINT_TO - HINT_FROM), 0), 1);
    const bubble = elementOf(column.current);
    if (bubble) {
      bubble.style.transition = transition && `transform ${transition}`;
      bubble.style.transform = distance === 0 ? '' : `translateX(${distance * READING}px)`;
    }
    const square = elementOf(hint.current);
    if (square) {
      square.style.transition = transition && `all ${transition}`;
      square.style.opacity = String(shown);
      square.style.transform = `scale(${HINT_LEAST_SIZE + (1 - HINT_LEAST_SIZE) * shown})`;
    }
  };

  const touch = (down: PointerEvent) => {
    letGo.current?.(); // a second finger ends the gesture
    isFinger.current = down.pointerType === 'touch';
    if (down.button > 0 || !down.isPrimary || !(canSwipe || canHold)) return;
    let isSwipe = false;
    let maySwipe = canSwipe && down.pointerType !== 'mouse'; // a mouse selects words
    let distance = 0;

    /**
     * Hides small vertical movements from the list: it would take them for scrolling, and stop
     * following its end.
     */
    const keep = (event: Event) => {
      if (isSwipe || maySwipe) event.stopPropagation();
    };
    const bubble = elementOf(column.current);

    const end = () => {
      clearTimeout(timer);
      letGo.current = undefined;
      bubble?.removeEventListener('touchmove', keep);
      window.removeEventListener('pointermove', move);
      window.removeEventListener('pointerup', up);
      window.removeEventListener('pointercancel', end);
      if (!isSwipe) return;
      pull(0, true);
      tellPull?.(false);
    };
    const move = (event: PointerEvent) => {
      if (event.pointerId !== down.pointerId) return;
      const x = (event.clientX - down.clientX) * READING;
      const y = Math.abs(event.clientY - down.clientY);
      if (isSwipe) {
        distance = Math.min(Math.max(x, 0), FARTHEST);
        pull(distance, false);
        return;
      }
      if (Math.hypot(x, y) > STRAY) clearTimeout(timer);
      if (y > STRAY) maySwipe = false;
      if (!maySwipe || x < SWIPE_START) return;
      isSwipe = true;
      tellPull?.(true);
      swallowClick();
      setSwiped(id);
      onSwipeStart();
    };
    const up = (event: PointerEvent) => {
      if (event.pointerId !== down.pointerId) return;
      end();
      if (isSwipe && distance > REPLIES) onReply(id);
    };
    const hold = () => {
      end();
      swallowClick();
      onHold(id, down.clientY);
    };
    const timer = canHold ? setTimeout(hold, HOLD_MS) : undefined;
    letGo.current = end;
    bubble?.addEventListener('touchmove', keep, { passive: true });
    window.addEventListener('pointermove', move);
    window.addEventListener('pointerup', up);
    window.addEventListener('pointercancel', end);
  };

  const mouseProps = {
    // Touching a message leaves the focus in the field, or a phone's keyboard would close.
    onMouseDown: (event: MouseEvent) => isFinger.current && event.preventDefault(),
    /** For right clicks and the menu key. Browsers also send it after a hold or double tap. */
    onContextMenu: (event: MouseEvent) => {
      if (!canHold) return;
      event.preventDefault();
      if (!isFinger.current) onHold(id, event.clientY);
    },
  };

  return (
    <>
      {canSwipe && swiped === id && <ReplyHint ref={hint} />}
      <View
        {...rest}
        ref={column}
        onPointerDown={(event) => {
          rest.onPointerDown?.(event);
          touch(event.nativeEvent as unknown as PointerEvent);
        }}
        {...mouseProps}
        style={[style, PANS]}
      >
        {children}
      </View>
    </>
  );
}

/** The browser scrolls vertically. Other movements are for the bubble. */
const PANS = { touchAction: 'pan-y' } as ViewStyle;

function ReplyHint({ ref }: { ref: React.Ref<View> }) {
  const { surface2, accent } = useTheme();
  return (
    <View
      ref={ref}
      aria-hidden
      style={[replyHint.place, { backgroundColor: surface2, pointerEvents: 'none', opacity: 0 }]}
    >
      <Icon name="reply" size={18} color={accent} />
    </View>
  );
}
