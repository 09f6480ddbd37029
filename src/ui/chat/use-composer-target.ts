import { useCallback, useState } from 'react';
import { hasPrivateVisibility } from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { useDeletion } from './use-deletion';

interface Target {
  kind: 'reply' | 'edit';
  message: MessageRecord;
}

/** The message being answered or edited: one at most, and only while the user may see it. */
export function useComposerTarget(chat: ChatRecord, myId: string) {
  const [target, setTarget] = useState<Target | null>(null);
  const deleted = useDeletion(chat.id, target?.message ?? null);
  const isVisible = !!target && hasPrivateVisibility(chat, target.message, myId);
  const held = isVisible ? target : null;
  return {
    /** After the message is deleted the reply can still be sent, but without quoting its text. */
    reply: held?.kind === 'reply' ? (deleted ?? held.message) : null,
    editing: held?.kind === 'edit' && !deleted ? held.message : null,
    onReply: (message: MessageRecord) => setTarget({ kind: 'reply', message }),
    onEdit: (message: MessageRecord) => setTarget({ kind: 'edit', message }),
    clear: useCallback(() => setTarget(null), []),
  };
}
