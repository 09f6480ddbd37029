import { createContext, use, useEffect, useState } from 'react';
import { watchWriting } from '@/platform/keyboard';

/** Whether the chat's messages are in view, so that the user may be reading them. */
export const IsReadContext = createContext(false);

/**
 * Delays changes of a bar while the user reads, since a bar that comes or goes moves the messages.
 * `isStill`: the bar appears without animation.
 */
export function useSteadyBar<Value>(
  latest: Value,
  isRead: boolean,
): [shown: Value, isStill: boolean] {
  const [shown, setShown] = useState(latest);
  if (!isRead && shown !== latest) setShown(latest);
  return [isRead ? shown : latest, !isRead];
}

/** Like `useSteadyBar`, but the bar may also change while the user writes. */
export function useSteadyBarUntilWriting<Value>(latest: Value): [shown: Value, isStill: boolean] {
  const isRead = use(IsReadContext);
  const [isWriting, setWriting] = useState(false);
  useEffect(() => watchWriting((covered) => setWriting(covered !== null)), []);
  const [shown] = useSteadyBar(latest, isRead && !isWriting);
  return [shown, !isRead];
}
