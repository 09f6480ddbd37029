import { createContext, use, useEffect, useState } from 'react';
import { watchWriting } from '@/platform/keyboard';

/** Whether somebody may be reading the messages that the bars of a chat stand around. */
export const IsReadContext = createContext(false);

/**
 * What a bar shows, and whether it stands at once. Room that it took or gave back late would move what is read, so news
 * wait until there is nothing to read, or the reader is elsewhere.
 */
export function useInTurn<Value>(latest: Value, isRead: boolean): [shown: Value, isStill: boolean] {
  const [shown, setShown] = useState(latest);
  if (!isRead && shown !== latest) setShown(latest);
  return [isRead ? shown : latest, !isRead];
}

/** For a bar whose turn also comes while the reader writes. */
export function useInWritersTurn<Value>(latest: Value): [shown: Value, isStill: boolean] {
  const isRead = use(IsReadContext);
  const [isWriting, setWriting] = useState(false);
  useEffect(() => watchWriting((covered) => setWriting(covered !== null)), []);
  const [shown] = useInTurn(latest, isRead && !isWriting);
  return [shown, !isRead];
}
