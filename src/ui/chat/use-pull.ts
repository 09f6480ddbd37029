import { type RefObject, useEffect, useRef, useState } from 'react';
import { type LongListRef, useReducedMotion } from '../kit';

/** In shares of the visible height: so near to its end, a list follows what is added. */
export const NEAR_NEWEST = 0.08;

interface Pull {
  isOn: () => boolean;
  tell: (isPulled: boolean) => void;
}

/**
 * While a message is pulled aside nothing moves under the finger. A list that was at its end catches up afterwards.
 * `hold` keeps it from following meanwhile.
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
          // The strip with the answered message comes first, and takes its room.
          requestAnimationFrame(() => requestAnimationFrame(catchUp));
        }
      },
    };
  });
  return pull;
}
