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
 * What can be pulled aside to reply, and held for its menu. There is one for each message of a long list, so it
 * listens to nothing but the start of a touch, and moves its element by itself.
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
    letGo.current?.(); // a second finger means something else
    isFinger.current = down.pointerType === 'touch';
    if (down.button > 0 || !down.isPrimary || !(canSwipe || canHold)) return;
    let isSwipe = false;
    let maySwipe = canSwipe && down.pointerType !== 'mouse'; // a mouse selects words
    let distance = 0;

    /** Fingers drift up and down a little: the list would take that for scrolling, and no longer keep to its end. */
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
    // A finger on a message leaves the focus in the field, or a phone's keyboard would go.
    onMouseDown: (event: MouseEvent) => isFinger.current && event.preventDefault(),
    /** The right button and the menu key. Of a finger the browser tells the same, when it holds or taps twice. */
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

/** The browser scrolls up and down; the rest is left to the bubble. */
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
