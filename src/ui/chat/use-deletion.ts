import { useEffect, useState } from 'react';
import type { MessageRecord } from '@/lib/records';
import { subscribeMessageUpdates } from '@/lib/store';

/** Returns the deleted form of a message once it was deleted while in use, else null. */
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
