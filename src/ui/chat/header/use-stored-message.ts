import { useEffect, useState } from 'react';
import { loadAfter } from '@/lib/db';
import type { MessageRecord } from '@/lib/records';

/** Loads a message from the device, in case the window doesn't have it. `seq`: 0 for none. */
export function useStoredMessage(chatId: string, seq: number): MessageRecord | undefined {
  const [found, setFound] = useState<MessageRecord>();
  useEffect(() => {
    if (seq === 0) return undefined;
    let isWanted = true;
    loadAfter(chatId, seq - 1, 1).then(
      ([message]) => isWanted && setFound(message),
      () => undefined, // the bar is shown without its text
    );
    return () => {
      isWanted = false;
    };
  }, [chatId, seq]);
  return found?.seq === seq && found.kind !== 'deleted' ? found : undefined;
}
