import { type RefObject, useEffect, useRef, useState } from 'react';
import { type LongListRef, useReducedMotion } from '../kit';

/** Distance from its end within which a list follows new rows, as a share of the visible height. */
export const NEAR_NEWEST = 0.08;

interface Pull {
  isOn: () => boolean;
  tell: (isPulled: boolean) => void;
}

/**
 * Keeps the list still while a message is swiped. If the list was at its end, it returns there
 * afterwards. `hold` stops it from following meanwhile.
 */
export function usePull(
  list: RefObject<LongListRef | null>,
  follows: boolean,
  hold: (isHeld: boolean) => void,
): Pull {
  const isReduced = useReducedMotion();
  const latest = useRef({ follows, isReduced });
  useEffect(() => {
    latest.current = { follows, isReduced };
  });
  const [pull] = useState((): Pull => {
    let isOn = false;
    let wasAtEnd = false;
    const catchUp = () => {
      if (!isOn) void list.current?.scrollToEnd({ animated: !latest.current.isReduced });
    };
    return {
      isOn: () => isOn,
      tell(isPulled) {
        isOn = isPulled;
        hold(isPulled);
        if (isPulled) {
          const { distanceFromEnd, scrollLength } = list.current!.getState();
          wasAtEnd = latest.current.follows && distanceFromEnd <= NEAR_NEWEST * scrollLength;
        } else if (wasAtEnd) {
          // Two frames later the reply bar above the composer has taken its room.
          requestAnimationFrame(() => requestAnimationFrame(catchUp));
        }
      },
    };
  });
  return pull;
}
