/*
 * Offers three actions for a chat's mentions, two of them passed in by the parent and the third
 * marking all mentions as read in the store.
 */
import { t } from '@/i18n';
import { markMentionsRead } from '@/lib/store';
import { closeThen, Sheet, SheetItem } from '../../kit';

interface MentionSheetProps {
  chatId: string;
  open: boolean;
  onClose: () => void;
  onPrevious: () => void;
  onAll: () => void;
}

/** What a long press on the mention button offers. */
export function MentionSheet({ chatId, open, onClose, onPrevious, onAll }: MentionSheetProps) {
  // Returns a handler instead of acting at once, so nothing runs during rendering; `closeThen`
  // receives both the closing and the action.
  const closing = (act: () => unknown) => () => closeThen(onClose, act);
  return (
    <Sheet open={open} onClose={onClose}>
      <SheetItem icon="history" title={t('chat.previousMention')} onPress={closing(onPrevious)} />
      <SheetItem icon="chats" title={t('chat.allMentions')} onPress={closing(onAll)} />
      <SheetItem
        icon="check"
        title={t('chat.readAllMentions')}
        onPress={closing(() => markMentionsRead(chatId, { all: true }))}
      />
    </Sheet>
  );
}
