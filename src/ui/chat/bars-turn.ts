import { createContext, use, useEffect, useEffectEvent, useState } from 'react';
import { watchWriting } from '@/platform/keyboard';

/** Whether somebody may be reading the messages that the bars of a chat stand around. */
export const IsReadContext = createContext(false);

/**
 * What a bar shows, and whether it stands at once. Room that it took or gave back late would move what is read, so news
 * wait until there is nothing to read, or the reader is elsewhere.
 */
export function useInTurn<Value>(
  latest: Value,
  /** Its turn also comes when the reader turns to writing. */
  isForWriting = false,
): [shown: Value, isStill: boolean] {
  const isRead = use(IsReadContext);
  const [shown, setShown] = useState(latest);
  const look = useEffectEvent((covered: number | null) => {
    if (covered !== null) setShown(latest);
  });
  useEffect(
    () => (isForWriting ? watchWriting((covered) => look(covered)) : undefined),
    [isForWriting],
  );
  if (!isRead && shown !== latest) setShown(latest);
  return [isRead ? shown : latest, !isRead];
}
