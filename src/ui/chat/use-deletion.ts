import { useEffect, useState } from 'react';
import type { MessageRecord } from '@/lib/records';
import { subscribeMessageUpdates } from '@/lib/store';

/** What is left of a message that was deleted while the user had it in hand; null as long as it is there. */
export function useDeletion(chatId: string, message: MessageRecord | null): MessageRecord | null {
  const [deleted, setDeleted] = useState<MessageRecord | null>(null);
  const id = message?.id;
  useEffect(() => {
    if (!id) return undefined;
    return subscribeMessageUpdates(
      chatId,
      (one) => {
        if (one.id === id && one.kind === 'deleted') setDeleted(one);
      },
      () => undefined,
    );
  }, [chatId, id]);
  return deleted?.id === id ? deleted : null;
}
